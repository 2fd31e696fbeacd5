#include "support/selftest.h"

#include "orve_stereo70.h"
#include "support/format.h"

namespace orve_stereo70 {
namespace {

using host::distance;
using support::fill;

struct Gold {
    std::string_view name;
    double lon, lat, E, N;  // degrees; metres
};

// Computed with PROJ: the projection alone, on the Krassowsky ellipsoid.
constexpr Gold GOLD_PROJ[] = {
    {"Origin", 25.0, 46.0, 500000.0, 500000.0},
    {"Bukareszt", 26.1025, 44.4268, 587785.6029, 325790.2053},
    {"Cluj", 23.6236, 46.7712, 394893.1514, 586621.1278},
    {"Iasi", 27.6014, 47.1585, 697220.5747, 632008.9261},
    {"Timisoara", 21.2087, 45.7489, 205113.7704, 479102.8575},
    {"Constanta", 28.6383, 44.1598, 790987.5036, 302067.5809},
    {"Suceava", 26.2556, 47.6514, 594324.3566, 684305.6578},
    {"Craiova", 23.7949, 44.3302, 403885.068, 315173.7865},
};
// From EPSG 4326 to EPSG 3844.
constexpr Gold GOLD_DS[] = {
    {"Origin", 25.0, 46.0, 500120.3667, 500031.3149},
    {"Bukareszt", 26.1025, 44.4268, 587904.3249, 325824.3903},
    {"Cluj", 23.6236, 46.7712, 395015.3558, 586651.1257},
    {"Constanta", 28.6383, 44.1598, 791102.7845, 302101.996},
};

host::GcGePoint2d projected(double lat, double lon) { return geo_do_stereo70(support::geoOfDegrees(lat, lon)); }

support::SelfTest selftest() {
    support::SelfTest test{.mark = "  FAIL ", .passMark = "  OK "};
    const auto near = [&](double d, double most, std::string_view what, std::string_view name) {
        test.check(d < most, fill(what, name, d));
    };
    for (const auto& [name, lon, lat, E, N] : GOLD_PROJ)
        near(distance(projected(lat, lon), {E, N}), 0.001, "S1 projekcja vs PROJ %s (<1mm) d=%.6fm", name);
    for (const auto& [name, lon, lat, E, N] : GOLD_PROJ) {
        near(distance(geo_do_stereo70(stereo70_do_geo(E, N)), {E, N}), 1e-6, "S2 round-trip %s (<1e-6m) d=%.9fm", name);
    }
    const double d = distance(projected(46, 25), {500000, 500000});
    test.check(d < 1e-6, fill("S3 origin -> (500000,500000) d=%.9f", d));
    for (const auto& [name, lon, lat, E, N] : GOLD_DS)
        near(distance(wgs84_do_stereo70(support::geoOfDegrees(lat, lon)), {E, N}), 0.001,
             "S4 datum-shift WGS84->3844 vs PROJ %s (<1mm) d=%.6fm", name);
    for (const auto& [name, lon, lat, E, N] : GOLD_DS) {
        near(distance(wgs84_do_stereo70(stereo70_do_wgs84(E, N)), {E, N}), 0.001,
             "S5 datum round-trip %s (<1mm) d=%.6fm", name);
    }
    const auto [lat, lon] = stereo70_do_wgs84(587904.3249, 325824.3903);
    const auto low = support::geoOfDegrees(44.3, 26.0), high = support::geoOfDegrees(44.55, 26.2);
    test.check(low.lat < lat && lat < high.lat && low.lon < lon && lon < high.lon,
               "S6 Bukareszt 3844->WGS84 ~44.43N,26.10E");
    return test;
}

}  // namespace
}  // namespace orve_stereo70

extern "C" int orve_stereo70_selftest() { return orve_stereo70::selftest().printTotal(); }
