#pragma once

#include "support/selftest.h"
#include "tables.h"

// The plane grids in which the surveyors of a market give their points, and what tells a genuine point of a grid from
// one with swapped axes or of another zone: the box of the country alone does not. Lengths are in metres, angles in
// degrees.
namespace orve_data {

struct TransverseMercator {
    double lon0, k0;  // central meridian and the scale on it
    double FE, FN;    // false easting and northing
};

struct Grid {
    int srid;  // EPSG code
    std::string_view name;
    std::optional<TransverseMercator> tm;  // none: Stereo 70
    bool zone_exempt;                      // one zone covers the country, so that the box is enough
};

struct Range {
    double min, max;
};

struct XyzData {
    Market RYNEK;
    std::span<const Grid> UKLADY;  // in the order in which they are tried
    Range KRAJ_LAT, KRAJ_LON;
    std::optional<double> EASTING_HALF;  // farthest from the false easting
    std::optional<double> LON_HALF;      // farthest from the central meridian
};

extern const XyzData xyz_PL, xyz_DE, xyz_RO;
inline const XyzData& xyz(Market market) { return byMarket(market, xyz_PL, xyz_DE, xyz_RO); }

support::SelfTest selftest(const XyzData&);

}  // namespace orve_data
