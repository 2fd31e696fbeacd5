/*
 * Maps the Polish headings crosswise: X takes the northing (1) and Y the easting (0), unlike the
 * drawing's axes.
 */
#include "boundary_data.h"

constexpr orve_data::BoundaryData orve_data::boundary_PL = {
    .RYNEK = Market::PL,
    .KOL_WSPOLRZEDNE = {{{"X [m]", 1}, {"Y [m]", 0}}},
    .PODSTAWA = "rozp. 2020 poz. 1429 — układ PL-2000, do 0,01 m (X północ / Y wschód)",
};

extern "C" int orve_boundary_data_PL_selftest() { return selftest(orve_data::boundary_PL).printLog(); }
