#pragma once

#include "orve_geoportal_core.h"
#include "orve_mercator.h"

// Between a grid, by its code, and the earth; fails as `przelicz` does.
namespace orve_geoportal_core {

using orve_mercator::Geo;

Geo do_geo(GcGePoint2d point, int srid);
GcGePoint2d z_geo(Geo place, int srid);

}  // namespace orve_geoportal_core
