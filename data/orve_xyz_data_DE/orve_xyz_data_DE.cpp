#include "xyz_data.h"

namespace orve_data {
namespace {
// clang-format off

constexpr Grid UKLADY[] = {
    {25832, "ETRS89/UTM 32N (EPSG:25832)", TransverseMercator{9.0,  0.9996, 500000.0, 0.0}, false},
    {25833, "ETRS89/UTM 33N (EPSG:25833)", TransverseMercator{15.0, 0.9996, 500000.0, 0.0}, false},
};

// clang-format on
}  // namespace

constexpr XyzData xyz_DE = {
    .RYNEK = Market::DE,
    .UKLADY = UKLADY,
    .KRAJ_LAT = {47.2, 55.1},
    .KRAJ_LON = {5.8, 15.1},
    .EASTING_HALF = 400000.0,
    .LON_HALF = 5.0,  // zone 32 serves as far east as Passau, 33 as far west as Schwerin
};

}  // namespace orve_data

extern "C" int orve_xyz_data_DE_selftest() { return selftest(orve_data::xyz_DE).printLog(); }
