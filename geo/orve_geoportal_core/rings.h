#pragma once

#include "orve_geoportal_core.h"

// Outlines as the parcel service writes them: "SRID=2178;POLYGON((0 0,100 0,100 100,0 0),(10 10,20 10,20 20,10 10))".
// Oddities are passed over: what cannot be read is no ring.
namespace orve_geoportal_core {

std::vector<Ring> rings(std::string_view wkt);  // all of them, in their order

using Polygon = std::vector<Ring>;  // the outline, then the holes
std::vector<Polygon> rings_poly(std::string_view wkt);

double pole_netto(const std::vector<Polygon>& polygons);  // without the holes

}  // namespace orve_geoportal_core
