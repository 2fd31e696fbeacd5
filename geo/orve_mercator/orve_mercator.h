#pragma once

#include "host/geometry.h"
#include "support/geo.h"
#include "xyz_data.h"

// Transverse Mercator grids on the ellipsoid GRS80, which is what Poland and Germany survey in, by Krüger's series. On
// the way to the grid the latitude becomes a conformal one, the sphere is projected, and a series takes the place from
// the sphere to the ellipsoid. On the way back two other series undo the last step and the first.
namespace orve_mercator {

using support::Geo;

// Exact to a micrometre within the grid's own zone and the next ones; not finite where there is no such place.
Geo do_geo(double E, double N, const orve_data::TransverseMercator& grid);
host::GcGePoint2d z_geo(Geo place, const orve_data::TransverseMercator& grid);  // the way back, as exact

}  // namespace orve_mercator
