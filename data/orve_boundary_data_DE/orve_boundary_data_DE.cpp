/*
 * Maps the German headings to coordinates in drawing order: easting (0) comes first, then northing
 * (1).
 */
#include "boundary_data.h"

constexpr orve_data::BoundaryData orve_data::boundary_DE = {
    .RYNEK = Market::DE,
    .KOL_WSPOLRZEDNE = {{{"Rechtswert [m]", 0}, {"Hochwert [m]", 1}}},
    .PODSTAWA = "ETRS89/UTM — Reihenfolge Rechtswert (Ost), Hochwert (Nord); AdV/BKG",
};

extern "C" int orve_boundary_data_DE_selftest() { return selftest(orve_data::boundary_DE).printLog(); }
