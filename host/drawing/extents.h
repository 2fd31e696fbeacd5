#pragma once

#include <optional>
#include <vector>

#include "host/drawing/store.h"

// Where entities lie, and what they draw there.
namespace host {

std::optional<GcDbExtents> extents(Store&, const Object&);  // of an entity, or of all entities of a block record
// Living entities of a space, in order of creation, whose boxes meet the window, whatever their height. A symbol's box
// reaches to its insertion point here, though the symbol may be drawn beside that.
std::vector<Object*> entitiesNear(Store&, const Object& space, const GcDbExtents& window);

// What an entity draws, as chains of points; a closed area such as a text's frame is filled.
struct Outline {
    std::vector<GcGePoint3d> points;
    bool filled = false;
};
std::vector<Outline> outlinesOf(Store&, const Object&);

}  // namespace host
