#include "xyz_data.h"

namespace orve_data {
namespace {
// clang-format off

constexpr Grid UKLADY[] = {
    {2176, "PL-2000 str.5 (EPSG:2176)", TransverseMercator{15.0, 0.999923, 5500000.0, 0.0},        false},
    {2177, "PL-2000 str.6 (EPSG:2177)", TransverseMercator{18.0, 0.999923, 6500000.0, 0.0},        false},
    {2178, "PL-2000 str.7 (EPSG:2178)", TransverseMercator{21.0, 0.999923, 7500000.0, 0.0},        false},
    {2179, "PL-2000 str.8 (EPSG:2179)", TransverseMercator{24.0, 0.999923, 8500000.0, 0.0},        false},
    {2180, "PL-1992 (EPSG:2180)",       TransverseMercator{19.0, 0.9993,   500000.0,  -5300000.0}, true},
};

// clang-format on
}  // namespace

constexpr XyzData xyz_PL = {
    .RYNEK = Market::PL,
    .UKLADY = UKLADY,
    .KRAJ_LAT = {48.9, 55.0},
    .KRAJ_LON = {13.9, 24.3},
    .EASTING_HALF = 120000.0,
    .LON_HALF = 1.6,
};

}  // namespace orve_data

extern "C" int orve_xyz_data_PL_selftest() { return selftest(orve_data::xyz_PL).printLog(); }
