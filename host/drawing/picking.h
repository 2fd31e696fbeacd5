#pragma once

#include "host/drawing/store.h"

// What a pointer and a window meet, seen from above.
namespace host {

// To what it draws. Who stands in a filled area, or that near to a centre or insertion point, is `inside` away at most;
// at the edge of the area as well, where the line that surrounds it is meant.
double distanceTo(Store&, const Object&, GcGePoint2d, double inside = 0);
// Whether it draws anything in the window, and whether it draws all there; height does not matter.
bool touches(Store&, const Object&, const GcDbExtents& window);
bool isWithin(Store&, const Object&, const GcDbExtents& window);

}  // namespace host
