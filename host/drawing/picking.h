#pragma once

#include "host/drawing/store.h"

// What a pointer and a window meet, seen from above.
namespace host {

double distanceTo(Store&, const Object&, GcGePoint2d);
// Whether it draws anything in the window, and whether it draws all there; height does not matter.
bool touches(Store&, const Object&, const GcDbExtents& window);
bool isWithin(Store&, const Object&, const GcDbExtents& window);

}  // namespace host
