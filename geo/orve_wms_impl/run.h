#pragma once

#include "choice.h"
#include "placing.h"

namespace orve_wms_impl {

// Asks each chosen service for the area and places its picture, overlays on top; answers how many there are. The user
// is told about each of them. The pictures take the place of the old basemaps.
int wykonaj(const Selection&, const Area&, int px, OldBasemaps old = {});

}  // namespace orve_wms_impl
