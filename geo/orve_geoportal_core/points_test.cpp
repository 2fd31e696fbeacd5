#include "orve_geoportal_core.h"

#include <gtest/gtest.h>

#include <cmath>

#include "grids.h"
#include "support/error.h"

namespace orve_geoportal_core {
namespace {

// Computed with PROJ, from the first grid to the second.
TEST(Grids, AgreeWithReferencePoints) {
    const struct {
        int from, to;
        GcGePoint2d point, expected;
    } rows[] = {
        {2180, 2178, {565000, 245000}, {7421865.786752, 5548632.211465}},
        {2178, 2180, {7428000, 5546000}, {571198.515452, 242534.452041}},
        {25833, 25832, {390000, 5820000}, {797044.015520, 5827780.011268}},
    };
    for (const auto& [from, to, point, expected] : rows) {
        const auto [E, N] = przelicz(point, from, to);
        EXPECT_NEAR(E, expected.x, 1e-5) << from << " to " << to;
        EXPECT_NEAR(N, expected.y, 1e-5) << from << " to " << to;
    }
}

TEST(Grids, RefuseWhatTheyCannotConvert) {
    EXPECT_EQ(przelicz({1, 2}, 3844, 3844), (GcGePoint2d{1, 2}));
    for (const auto& [from, to] : {std::pair(3844, 2180), std::pair(2180, 3844)}) try {
            przelicz({565000, 245000}, from, to);
            FAIL() << from;
        } catch (const support::Error& error) {
            EXPECT_EQ(error.kind() + error.what(), "KeyError3844");
        }
    EXPECT_THROW(przelicz({1e12, 245000}, 2180, 2178), support::ValueError);
    EXPECT_THROW(przelicz({NAN, 245000}, 2180, 2178), support::ValueError);
    EXPECT_THROW(z_geo({std::acos(0.0), 0}, 2180), support::ValueError);
}

// `grid` 0: none; `swapped` tells the two reasons apart.
TEST(Points, AreJudgedBeforeAServiceIsAsked) {
    const struct {
        GcGePoint2d point;
        int grid;
        bool swapped;
        std::vector<int> candidates;
    } rows[] = {
        {{6554830, 5702839}, 2177, false, {2177, 2180}},
        {{5702839, 6554830}, 0, true, {2176, 2180}},
        {{486000, 637000}, 2180, false, {2180}},  // makes sense in both orders
        {{5500000, 5450000}, 2176, false, {2176, 2180}},
        {{7610000, 5400000}, 2178, false, {2178, 2180}},  // on the edges of what is taken for the zone
        {{7610000.5, 5546000}, 0, false, {2178, 2180}},
        {{7500000, 5399999.9}, 0, false, {2178, 2180}},
        {{8999999.9, 5546000}, 0, false, {2179, 2180}},
        {{9000000, 5546000}, 0, false, {2180}},
        {{-1, 5546000}, 0, false, {2180}},
    };
    for (const auto& [point, grid, swapped, candidates] : rows) {
        SCOPED_TRACE(point.x);
        const auto [srid, reason] = ocen_punkt(point);
        EXPECT_EQ(srid.value_or(0), grid);
        EXPECT_EQ(reason.empty(), grid != 0);
        EXPECT_EQ(powod_zamiany_osi(point, "T").has_value(), swapped);
        EXPECT_EQ(bramka_punktu(point, "T").value_or(""), grid ? "" : "\n[T] " + reason);
        EXPECT_EQ(srid_candidates(point), candidates);
    }
    EXPECT_THROW(ocen_punkt({7500000, NAN}), support::ValueError);
    EXPECT_THROW(srid_candidates({INFINITY, 0}), support::ValueError);
}

TEST(Points, GetASentenceThatNamesTheirNumbers) {
    EXPECT_EQ(ocen_punkt({5702839, 6554830}).powod,
              "Współrzędne wyglądają na zamienione miejscami. W geoportalu X to PÓŁNOC, a Y to WSCHÓD — w rysunku "
              "pierwsza liczba to WSCHÓD. Punkt (5702839, 6554830) nie leży w Polsce, ale (6554830, 5702839) leży, w "
              "układzie PL-2000 str.6 (18E). Wstaw punkt z zamienioną kolejnością albo przesuń rysunek na właściwe "
              "współrzędne.");
    EXPECT_TRUE(ocen_punkt({99.6, -0.4}).powod.starts_with("Punkt (100, -0) nie leży w żadnym"));
}

}  // namespace
}  // namespace orve_geoportal_core
