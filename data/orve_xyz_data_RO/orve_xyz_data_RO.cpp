#include "xyz_data.h"

namespace orve_data {
namespace {
// clang-format off

constexpr Grid UKLADY[] = {
    {3844, "Stereo70 (EPSG:3844)", none, true},
};

// clang-format on
}  // namespace

constexpr XyzData xyz_RO = {
    .RYNEK = Market::RO,
    .UKLADY = UKLADY,
    .KRAJ_LAT = {43.5, 48.3},
    .KRAJ_LON = {20.2, 29.8},
    .EASTING_HALF = none,
    .LON_HALF = none,
};

}  // namespace orve_data

extern "C" int orve_xyz_data_RO_selftest() { return selftest(orve_data::xyz_RO).printLog(); }
