#include <gtest/gtest.h>

#include "acoustics_data.h"
#include "boundary_data.h"
#include "levels_data.h"
#include "stairs_data.h"
#include "stdlayers_data.h"
#include "sun_data.h"
#include "support/text.h"
#include "xyz_data.h"

extern "C" {
int orve_stdlayers_data_PL_selftest(), orve_stdlayers_data_DE_selftest(), orve_stdlayers_data_RO_selftest();
int orve_stairs_data_PL_selftest(), orve_stairs_data_DE_selftest(), orve_stairs_data_RO_selftest();
int orve_levels_data_PL_selftest(), orve_levels_data_DE_selftest(), orve_levels_data_RO_selftest();
int orve_xyz_data_PL_selftest(), orve_xyz_data_DE_selftest(), orve_xyz_data_RO_selftest();
int orve_boundary_data_PL_selftest(), orve_boundary_data_DE_selftest(), orve_boundary_data_RO_selftest();
int orve_acoustics_data_PL_selftest(), orve_acoustics_data_DE_selftest(), orve_circuit_data_selftest();
}

namespace orve_data {
namespace {

std::string printed(int (*selftest)()) {
    testing::internal::CaptureStdout();
    const int status = selftest();
    return testing::internal::GetCapturedStdout() + (status ? "failed" : "");
}

TEST(Data, SelfTestsPass) {
    struct Run {
        int (*selftest)();
        std::string_view prints;
    };
    for (const auto& [selftest, prints] : {
             Run{orve_stdlayers_data_PL_selftest, "orve_stdlayers_data_PL self-test: 88/88 OK\n"},
             Run{orve_stdlayers_data_DE_selftest, "orve_stdlayers_data_DE self-test: 88/88 OK\n"},
             Run{orve_stdlayers_data_RO_selftest, "orve_stdlayers_data_RO self-test: 88/88 OK\n"},
             Run{orve_stairs_data_PL_selftest, "orve_stairs_data_PL self-test: 23/23 OK\n"},
             Run{orve_stairs_data_DE_selftest, "orve_stairs_data_DE self-test: 21/21 OK\n"},
             Run{orve_stairs_data_RO_selftest, "orve_stairs_data_RO self-test: 24/24 OK\n"},
             Run{orve_levels_data_PL_selftest, "orve_levels_data_PL self-test: 8/8 OK\n"},
             Run{orve_levels_data_DE_selftest, "orve_levels_data_DE self-test: 8/8 OK\n"},
             Run{orve_circuit_data_selftest, "orve_circuit_data selftest: 31 OK / 0 FAIL\n"},
             // These have nothing to say but failures.
             Run{orve_levels_data_RO_selftest, ""},
             Run{orve_xyz_data_PL_selftest, ""},
             Run{orve_xyz_data_DE_selftest, ""},
             Run{orve_xyz_data_RO_selftest, ""},
             Run{orve_boundary_data_PL_selftest, ""},
             Run{orve_boundary_data_DE_selftest, ""},
             Run{orve_boundary_data_RO_selftest, ""},
         })
        EXPECT_EQ(printed(selftest), prints);

    EXPECT_EQ(selftest(levels_RO).passed, 8);
    EXPECT_EQ(selftest(xyz_PL).passed, 10);
    EXPECT_EQ(selftest(xyz_DE).passed, 6);
    EXPECT_EQ(selftest(xyz_RO).passed, 6);
    for (Market market : orve_market::RYNKI) EXPECT_EQ(selftest(boundary(market)).passed, 3);

    // These name each check.
    const auto passed = [](const std::string& log) {
        return std::ranges::count_if(support::lines(log), [](auto line) { return line.starts_with("  OK  "); });
    };
    EXPECT_EQ(passed(printed(orve_acoustics_data_PL_selftest)), 26);
    EXPECT_EQ(passed(printed(orve_acoustics_data_DE_selftest)), 20);
}

TEST(Data, SelfTestsFindFaults) {
    const std::string_view names[] = {"X - a", "X - a"};
    const Trade trades[] = {
        {"", "", {}, true, 0.25, names}, {"K", "", {}, true, 0.25, {}}, {"K", "", {}, true, 0.25, names}};
    const std::string_view on[] = {"K", "Z"};
    const ColourRule<Rgb> signs[] = {{"znaki", {}}, {"znaki opisy", {}}, {"znaki", {}}};
    StdLayers layers = stdlayers_PL;
    layers.BRANZE = trades;
    layers.DEFAULT_ON = on;
    layers.SEMANTYKA_RGB = signs;
    const auto test = selftest(layers);
    EXPECT_EQ(support::join(test.log, "; "),
              "BRANZE klucz pusty; BRANZE K brak nazw; klucze branz nie sa unikalne; DEFAULT_ON Z spoza BRANZE; "
              "nazwy warstw VEV nie sa unikalne; "
              "SEMANTYKA_RGB kolejnosc: ogolny 'znaki' przed szczegolowym 'znaki opisy'");
    EXPECT_EQ(test.failed, 6);

    StairsData stairs = stairs_PL;
    stairs.BLONDEL = {.min = 60, .max = 65, .cel = 65};
    testing::internal::CaptureStdout();
    EXPECT_EQ(selftest(stairs, 7).printCounts("stairs"), 1);
    EXPECT_EQ(testing::internal::GetCapturedStdout(), "stairs self-test: 22/23 OK  [BLONDEL niespojny]\n");
}

// The layers that a table of fragments catches, by trade and position.
std::string caught(const StdLayers& data, const auto& catches) {
    std::string hits;
    for (const Trade& trade : data.BRANZE)
        for (std::size_t i = 0; i < trade.layers.size(); ++i)
            if (catches(support::lower(trade.layers[i])))
                hits.append(hits.empty() ? "" : " ").append(trade.key).append(std::to_string(i + 1));
    return hits;
}

TEST(Data, FragmentsCatchTheSameLayersInEveryMarket) {
    const auto any = [](std::span<const std::string_view> fragments) {
        return [=](const std::string& name) {
            return std::ranges::any_of(fragments, [&](auto fragment) { return name.find(fragment) != name.npos; });
        };
    };
    const auto colours = [](const auto& rules, auto colour) {
        return [=](const std::string& name) {
            const auto rule = std::ranges::find_if(rules, [&](auto& r) { return name.find(r.fragment) != name.npos; });
            return rule != rules.end() && rule->colour == colour;
        };
    };
    for (Market market : orve_market::RYNKI) {
        const StdLayers& data = stdlayers(market);
        SCOPED_TRACE(data.BRANZE[0].label);
        EXPECT_EQ(caught(data, any(data.THICK)), "A1 A2 A4 K1 K2 K3 K6 K7 K8 K12");
        EXPECT_EQ(caught(data, any(data.THIN)),
                  "A51 A52 A53 A54 A55 A56 A57 A58 A59 A60 A62 A63 A65 A66 A67 A68 K15 K16 K17 IE9 IW6 IK4 IS10 IC7 "
                  "IG2 IT7 P7 OCH2 OCH4 OCH6 OCH8 OCH10 Z16 Z17");
        EXPECT_EQ(caught(data, colours(data.SEMANTYKA_ACI, 5)), "IS1");
        EXPECT_EQ(caught(data, colours(data.SEMANTYKA_ACI, 1)),
                  market == Market::PL ? "A7 IS2 P1 P2 P3" : "IS2 P1 P2 P3");
        EXPECT_EQ(caught(data, colours(data.SEMANTYKA_ACI, 3)), "P4");
        EXPECT_EQ(caught(data, colours(data.SEMANTYKA_RGB, Rgb{255, 0, 0})), "OCH3 OCH9");   // the signs, and
        EXPECT_EQ(caught(data, colours(data.SEMANTYKA_RGB, Rgb{204, 0, 0})), "OCH4 OCH10");  // their descriptions
    }
}

TEST(Data, RoomsAreJudgedByTypeAndVolume) {
    struct Case {
        const AcousticsData& data;
        std::string_view typ;
        double V, cel;
        std::string_view cel_opis;
    };
    for (const auto& [data, typ, V, cel, cel_opis] : {
             Case{acoustics_PL, "Sala / hala sportowa", 5000, 1.5, "max T (V<=5000 m3)"},
             Case{acoustics_PL, "Sala / hala sportowa", 5000.5, 1.8, "max T (V>5000 m3)"},
             Case{acoustics_PL, "Zlobek / przedszkole", 1, 0.4, "max T"},
             Case{acoustics_PL, "Call center", 1, 1.3, "min A/S"},
             Case{acoustics_DE, "Vortrag / Hörsaal (A2)", 200, 0.71, "T_soll(V) DIN A2"},
             Case{acoustics_DE, "Vortrag / Hörsaal (A2)", 3000, 1.15, "T_soll(V) DIN A2"},
             Case{acoustics_DE, "Vortrag / Hörsaal (A2)", 0, -0.14, "T_soll(V) DIN A2"},
         }) {
        const auto prog = data.prog_dla(typ, V);
        ASSERT_TRUE(prog) << typ;
        EXPECT_EQ(prog->cel, cel) << typ;
        EXPECT_EQ(prog->cel_opis, cel_opis);
        EXPECT_EQ(prog->jednostka, prog->rodzaj == Measure::AS ? "-" : "s");
    }
    EXPECT_FALSE(acoustics_PL.prog_dla("call center", 1));
}

TEST(Data, UnknownStairsGetTheDefaultCategory) {
    for (Market market : orve_market::RYNKI) {
        const StairsData& data = stairs(market);
        for (std::string_view key : data.kategorie()) EXPECT_EQ(data.label_na_klucz(data.wt(key).label), key);
        EXPECT_EQ(data.wt("").key, data.WT_DOMYSLNA);
        EXPECT_EQ(data.label_na_klucz(""), data.WT_DOMYSLNA);
    }
}

TEST(Data, DefaultCityIsOnTheList) {
    for (Market market : orve_market::RYNKI)
        EXPECT_EQ(std::ranges::count(sun(market).MIASTA, sun(market).DOMYSLNE, &SunData::City::name), 1);
}

TEST(Data, GridsAgreeWithProj) {
    // Where PROJ 9.1 puts the point at 52° on a meridian, and its distance from the equator.
    constexpr double kDistance = 5763343.5499;
    struct Point {
        int srid;
        double lon, E, N;
    };
    constexpr Point kPoints[] = {
        {2176, 15, 5500000, 5762899.7724}, {2177, 18, 6500000, 5762899.7724}, {2178, 21, 7500000, 5762899.7724},
        {2179, 24, 8500000, 5762899.7724}, {2180, 19, 500000, 459309.2094},   {25832, 9, 500000, 5761038.2125},
        {25833, 15, 500000, 5761038.2125},
    };
    auto point = std::begin(kPoints);
    for (Market market : {Market::PL, Market::DE})
        for (const Grid& grid : xyz(market).UKLADY) {
            ASSERT_NE(point, std::end(kPoints));
            EXPECT_EQ(grid.srid, point->srid);
            EXPECT_EQ(grid.tm->lon0, point->lon) << grid.name;
            EXPECT_EQ(grid.tm->FE, point->E) << grid.name;
            EXPECT_NEAR(grid.tm->FN + grid.tm->k0 * kDistance, point->N, 0.001) << grid.name;
            ++point;
        }
    EXPECT_EQ(point, std::end(kPoints));
}

}  // namespace
}  // namespace orve_data
