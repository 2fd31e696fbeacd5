#include "grid.h"

#include <gtest/gtest.h>

#include "support/format.h"

namespace orve_xyz_impl {
namespace {

using orve_data::xyz_DE;
using orve_data::xyz_PL;
using orve_data::xyz_RO;

// Computed with PROJ; for Stereo 70 on the Krassowsky ellipsoid.
TEST(Grid, GivesTheSamePlacesAsProj) {
    struct Place {
        int srid;
        double E, N, lat, lon;
    };
    constexpr Place places[] = {
        {2176, 5432100.5, 5601234.25, 50.542820216470, 14.042038912446},
        {2177, 6504192.44, 5677262.16, 51.230218405377, 18.060025480724},
        {2177, 6620000, 5800000, 52.320337027829, 19.760078694594},
        {2178, 7501234.5, 5790000.75, 52.243578610245, 21.018074834190},
        {2179, 8398765.4, 5550000.1, 50.077515053884, 22.585587946529},
        {2180, 480000, 620000, 53.444640741384, 18.698790027297},
        {2180, 771234.5, 234567.8, 49.916777036039, 22.779729131263},
        {25832, 356000, 5645000, 50.938624841623, 6.950442304200},
        {25832, 691500.25, 5334750.5, 48.137165519369, 11.574106589496},
        {25833, 389000, 5820000, 52.518792561299, 13.364080195799},
        {3844, 587904.3249, 325824.3903, 44.427093007895, 26.103996670696},
        {3844, 205113.77, 479102.86, 45.748900022676, 21.208699993159},
    };
    std::size_t compared = 0;
    for (const auto* dane : {&xyz_PL, &xyz_DE, &xyz_RO})
        for (const auto& grid : dane->UKLADY)
            for (const auto& place : places) {
                if (place.srid != grid.srid) continue;
                const auto [lat, lon] = do_geo(place.E, place.N, grid);
                EXPECT_NEAR(lat / support::kDegree, place.lat, 1e-11) << grid.name;
                EXPECT_NEAR(lon / support::kDegree, place.lon, 1e-11) << grid.name;
                ++compared;
            }
    EXPECT_EQ(compared, std::size(places));
}

std::string found(const std::vector<Pair>& pary, const XyzData& dane) {
    std::string text;
    for (const auto& [grid, swap, frac] : wykryj_uklad(pary, dane))
        text += support::fill("%d%s %s ", grid->srid, swap ? " swapped" : "", frac);
    return text;
}

TEST(Grid, IsFoundFromTheNumbers) {
    const auto mixed = [](std::size_t good, std::size_t bad) {
        std::vector<Pair> pary(good, {6500000, 5800000});
        pary.resize(good + bad, {0, 0});
        return pary;
    };
    const auto swapped = [](std::vector<Pair> pary) {
        for (auto& [a, b] : pary) std::swap(a, b);
        return pary;
    };
    EXPECT_EQ(found({}, xyz_PL), "");
    EXPECT_EQ(found({{100, 200}}, xyz_PL), "");
    EXPECT_EQ(found({{1e12, 1e12}}, xyz_PL), "");
    EXPECT_EQ(found({{6500000, 5800000}}, xyz_PL), "2177 1.0 ");
    EXPECT_EQ(found({{5800000, 6500000}}, xyz_PL), "2177 swapped 1.0 ");
    EXPECT_EQ(found({{6620000, 5800000}}, xyz_PL), "");  // in the country, but too far from the meridian of the zone
    EXPECT_EQ(found({{5641000.1, 5551000.2}}, xyz_PL), "2176 swapped 1.0 ");  // Jelenia Góra
    EXPECT_EQ(found({{480000, 620000}}, xyz_PL), "2180 1.0 2180 swapped 1.0 ");
    EXPECT_EQ(found({{5645000, 356000}}, xyz_DE), "25832 swapped 1.0 25833 swapped 1.0 ");
    EXPECT_EQ(found({{5389265.6, 828973.4}}, xyz_DE), "25832 swapped 1.0 ");  // Passau
    EXPECT_EQ(found({{5948223.0, 262900.2}}, xyz_DE), "25833 swapped 1.0 ");  // Schwerin
    EXPECT_EQ(found({{325824, 587904}}, xyz_RO), "3844 1.0 3844 swapped 1.0 ");
    EXPECT_EQ(found(mixed(9, 1), xyz_PL), "2177 0.9 ");
    EXPECT_EQ(found(swapped(mixed(179, 21)), xyz_PL), "");
    EXPECT_EQ(found(mixed(200, 5000), xyz_PL), "2177 1.0 ");
}

}  // namespace
}  // namespace orve_xyz_impl
