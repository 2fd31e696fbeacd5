#pragma once

#include <span>
#include <vector>

#include "support/geo.h"
#include "xyz_data.h"

// Tells from the numbers alone in which national grid a list of points is, and which column is the easting.
namespace orve_xyz_impl {

using orve_data::Grid;
using orve_data::XyzData;

support::Geo do_geo(double E, double N, const Grid&);  // not finite when the grid has no such place

struct Pair {
    double a, b;  // in the order of the file
};

struct Variant {
    const Grid* grid;
    bool swap;    // the first column is the northing, which surveyors call X
    double frac;  // share of the points that lie where this grid is used
};
// The grids of the market and the orders that fit at least nine of ten points, the best first. None: a local grid, or
// one that is not known. Only the first 200 points count.
std::vector<Variant> wykryj_uklad(std::span<const Pair> pary, const XyzData&);

}  // namespace orve_xyz_impl
