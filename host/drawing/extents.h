#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "host/drawing/store.h"

// How large entities are, and what they draw where: for views, picks and selections.
namespace host {

std::optional<GcDbExtents> extents(Store&, const Object&);  // of an entity, or of all entities of a block record
// Living entities of a space, in order of creation, whose boxes meet the window, whatever their height.
std::vector<Object*> entitiesNear(Store&, const Object& space, const GcDbExtents& window);
double distanceTo(Store&, const Object&, GcGePoint2d);
// Whether it draws anything in the window, and whether it draws all there; height does not matter.
bool touches(Store&, const Object&, const GcDbExtents& window);
bool isWithin(Store&, const Object&, const GcDbExtents& window);
double textWidth(std::string_view text, double height);

}  // namespace host
