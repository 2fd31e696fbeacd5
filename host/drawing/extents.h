#pragma once

#include <cstdint>
#include <optional>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "host/drawing/groups.h"

// Where entities lie, and what they draw there.
namespace host {

class Store;

std::optional<GcDbExtents> extents(Store&, const Object&);  // of an entity, or of all entities of a block record
// Living entities of a space, in order of creation, whose boxes meet the window, whatever their height.
std::vector<Object*> entitiesNear(Store&, const Object& space, const GcDbExtents& window);
double textWidth(std::string_view text, double height);

// What an entity draws, as chains of points; a closed area such as a text's frame is filled.
struct Outline {
    std::vector<GcGePoint3d> points;
    bool filled = false;
};
std::vector<Outline> outlinesOf(Store&, const Object&);

// Boxes that a drawing keeps until something changes: views, picks and windows ask after every command, and each
// reference asks for its block.
struct BlockBoxes {
    std::uint64_t definitions = 0;  // the change that they belong to; see Store
    std::unordered_map<std::uint64_t, std::optional<GcDbExtents>> byHandle = {};
};
struct SpaceBoxes {
    struct Seen {
        std::uint64_t handle = 0;
        Object* entity = nullptr;
        std::uint32_t revision = 0;
        std::optional<GcDbExtents> box = {};
    };
    std::uint64_t space = 0, edits = 0, definitions = 0;
    std::vector<Seen> entities = {};  // by their places among its members
    GcDbExtents all = {};
};

}  // namespace host
