#pragma once

#include <string>
#include <string_view>

#include "catalogue.h"
#include "orve_cad_core.h"
#include "orve_raster_core.h"

// What a service is asked for, and where its picture then lies. Grids go by their EPSG codes. A service that does not
// know the grid of the drawing is asked in another one; its picture then lies a little turned.
namespace orve_wms_impl {

using orve_cad_core::Area;
using orve_raster_core::Placement;

// Pictures are always square in pixels, whatever the area.
std::string getmap_url(const Wms&, int srid, const Area&, int px);

Area boxInGrid(const Area&, int z_srid, int na_srid);  // the box, in the other grid, that holds the whole area
Placement geo_dla_rysunku(const Area&, int srid_rys, int srid_zapytania);  // of the area that was asked for

std::string_view ext_for(std::string_view fmt);  // ".png" or ".jpg"

}  // namespace orve_wms_impl
