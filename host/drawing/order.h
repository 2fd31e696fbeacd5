#pragma once

#include <cstdint>
#include <unordered_map>
#include <vector>

#include "host/drawing/store.h"

// What is drawn above what.
namespace host {

// Brings entities of a space, given in order of creation, into the order of drawing, the lowest first.
void sortByDrawing(Store&, const Object& space, std::vector<Object*>& entities);
void sortBy(const Object& sortTable, std::vector<Object*>& entities);  // the same, when its table is known

// Where the entities of a space are drawn, by handle, as they were moved since their sort table was opened.
struct DrawOrder {
    std::unordered_map<std::uint64_t, std::int64_t> places = {};
    std::int64_t lowest = 0, highest = 0;
};
void writeOrder(Store&, Object& sortTable, const DrawOrder&);

}  // namespace host
