/*
 * Maps the Romanian headings crosswise: X reads the drawing's y (1), Y its x (0).
 */
#include "boundary_data.h"

constexpr orve_data::BoundaryData orve_data::boundary_RO = {
    .RYNEK = Market::RO,
    .KOL_WSPOLRZEDNE = {{{"X [m]", 1}, {"Y [m]", 0}}},
    .PODSTAWA = "Stereo70 (EPSG:3844) — X=Nord, Y=Est",
};

extern "C" int orve_boundary_data_RO_selftest() { return selftest(orve_data::boundary_RO).printLog(); }
