#include "host/drawing/order.h"

#include <algorithm>
#include <ranges>

namespace host {

// An entity is drawn at the place that its sort handle gives it: its own handle, unless the table names another.
void sortBy(const Object& sortTable, std::vector<Object*>& entities) {
    if (entities.size() < 2) return;
    std::unordered_map<std::uint64_t, std::uint64_t> places;
    for (auto* entity : entities) places.emplace(entity->handle, entity->handle);
    for (auto place = places.end(); auto& group : sortTable.groups) {
        if (group.restype == 331) place = places.find(readHandle(group.rstring()).value_or(0));
        if (group.restype == 5 && place != places.end()) place->second = readHandle(group.rstring()).value_or(0);
    }
    std::vector<std::pair<std::uint64_t, Object*>> placed;  // a sort asks for each place many times
    for (auto* entity : entities) placed.emplace_back(places.at(entity->handle), entity);
    std::ranges::stable_sort(placed, {}, &std::pair<std::uint64_t, Object*>::first);
    std::ranges::copy(placed | std::views::values, entities.begin());
}

void sortByDrawing(Store& drawing, const Object& space, std::vector<Object*>& entities) {
    auto* dictionary = drawing.living(space.extensionDictionary);
    if (auto* table = dictionary ? drawing.living(entryOf(*dictionary, "ACAD_SORTENTS")) : nullptr)
        sortBy(*table, entities);
}

// The entities exchange their handles as places, so that a later entity, with a higher one, comes on top.
void writeOrder(Store& drawing, Object& sortTable, const DrawOrder& order) {
    auto* space = drawing.living(handleOf(sortTable, 330));
    if (sortTable.erased || !space) return;
    std::vector<std::pair<std::int64_t, std::uint64_t>> sorted;
    std::vector<std::uint64_t> handles;
    for (auto* entity : drawing.living(space->members)) {
        const auto place = order.places.find(entity->handle);
        sorted.emplace_back(place == order.places.end() ? order.highest + 1 : place->second, entity->handle);
        handles.push_back(entity->handle);
    }
    std::ranges::sort(sorted);
    std::ranges::sort(handles);
    auto& groups = drawing.change(sortTable).groups;
    groups = {{100, "AcDbSortentsTable"}, {330, handleText(space->handle)}};
    for (std::size_t i = 0; i < handles.size(); ++i) {
        if (sorted[i].second == handles[i]) continue;
        groups.push_back({331, handleText(sorted[i].second)});
        groups.push_back({5, handleText(handles[i])});
    }
}

}  // namespace host
