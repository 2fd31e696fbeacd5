#pragma once

#include <vector>

#include "fetching.h"

// Basemaps in the drawing. They are known by their layer.
namespace orve_wms_impl {

using OldBasemaps = std::vector<host::GcDbObjectId>;

// Earlier basemaps that the new one would cover, or touch.
OldBasemaps basemapsUnder(const Area&);

// Places a picture; when that succeeds, it takes the place of the old ones, which are erased then. The user is told
// what became of them, and why there is no new one.
bool osadz(const Basemap&, OldBasemaps& old);

}  // namespace orve_wms_impl
