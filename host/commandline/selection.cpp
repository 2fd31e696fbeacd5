#include "host/commandline/selection.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <ranges>
#include <unordered_set>

#include "host/classes/opening.h"
#include "host/commandline.h"
#include "host/commandline/builtins.h"
#include "host/commandline/session.h"
#include "host/drawing/extents.h"
#include "host/drawing/picking.h"
#include "support/text.h"

namespace host {

namespace {

using Names = std::vector<gds_name>;

gds_name entityName(const Object& object) { return {store().number, object.handle}; }

const Object& currentSpace() { return *store().find(store().currentSpace()); }

Names membersOf(const Object& group) { return namesOf(store().living(handlesOf(group, 340))); }

const Object& groupDictionary() { return *store().dictionary("ACAD_GROUP"); }

// What one answer at "Select objects" means; nothing when it is no such answer.
struct Chosen {
    AdsStatus status = RTNORM;
    Names names = {};
};
Chosen chooseWindow(bool crossing) {
    auto window = askWindow();
    if (!window) return {RTCANCEL};
    auto near = entitiesNear(store(), currentSpace(), *window);
    std::erase_if(near, [&, chosen = crossing ? &touches : &isWithin](auto* entity) {
        return !chosen(store(), *entity, *window);
    });
    return {RTNORM, namesOf(near)};
}

Chosen chooseGroup() {
    auto wanted = gcedGetString(true, "\nName of the group: ");
    if (!wanted) return {RTCANCEL};
    auto members = groupNamed(*wanted);
    if (members.empty()) builtins::sayFailed(noGroup(*wanted));
    return {RTNORM, std::move(members)};
}

// How far rounding can lead away from a place: "12.5,3" may mean any that is half a unit to the side. Two decimals are
// the limit, since bends are measured by their chords.
double reachOf(std::string_view typed) {
    std::size_t decimals = 2;  // of the number that has fewest
    for (auto number : support::split(typed, ',')) {
        const auto dot = number.find('.');
        decimals = std::min(decimals, dot == number.npos ? 0 : number.size() - dot - 1);
    }
    return std::numbers::sqrt2 / 2 / std::pow(10, decimals);
}

Names choosePoint(GcGePoint3d point, std::string_view typed) {
    auto picked = pick(point, typed);
    if (!picked) return {};
    for (auto& [name, handle] : entriesOf(groupDictionary())) {
        auto* group = store().find(handle);
        if (!group || wholeOf(*group, 71, 1) == 0) continue;
        auto members = membersOf(*group);
        if (std::ranges::find(members, *picked) != members.end()) return members;
    }
    return {*picked};
}

std::optional<Chosen> choose(std::string_view typed) {
    auto word = support::upper(typed.starts_with('_') ? typed.substr(1) : typed);
    if (word == "ALL") return Chosen{RTNORM, namesOf(store().living(currentSpace().members))};
    if (word == "L") {
        auto last = lastDrawn();
        return Chosen{RTNORM, last ? Names{*last} : Names()};
    }
    if (word == "P") return Chosen{RTNORM, living(store().picked)};
    if (word == "W" || word == "C") return chooseWindow(word == "C");
    if (word == "G") return chooseGroup();
    if (auto point = readPoint(word)) return Chosen{RTNORM, choosePoint(*point, word)};
    if (auto entity = byHandle(word)) return Chosen{RTNORM, {*entity}};
    return {};
}

}  // namespace

std::optional<GcDbExtents> askWindow() {
    auto first = gcedGetPoint("\nFirst corner: ");
    if (!first) return {};
    auto second = gcedGetCorner(*first, "\nOpposite corner: ");
    if (!second) return {};
    GcDbExtents window;
    window.addPoint(*first);
    window.addPoint(*second);
    return window;
}

Names namesOf(const std::vector<Object*>& entities) {
    Names names;
    names.reserve(entities.size());
    for (auto* entity : entities) names.push_back(entityName(*entity));
    return names;
}

std::optional<gds_name> lastDrawn() {
    for (auto handle : currentSpace().members | std::views::reverse)
        if (store().living(handle)) return gds_name{store().number, handle};
    return {};
}

std::optional<gds_name> byHandle(std::string_view typed) {
    if (!typed.starts_with('#')) return {};
    auto* object = store().living(readHandle(typed.substr(1)).value_or(0));
    if (!object || !isEntity(*object)) return {};
    return entityName(*object);
}

std::optional<gds_name> pick(GcGePoint3d point, std::string_view typed) {
    const double reach = reachOf(typed);
    GcDbExtents around;
    around.addPoint({point.x - reach, point.y - reach, 0});
    around.addPoint({point.x + reach, point.y + reach, 0});
    auto near = entitiesNear(store(), currentSpace(), around);
    sortByDrawing(store(), currentSpace(), near);
    std::optional<gds_name> picked;
    for (auto nearest = reach; auto* entity : near) {
        constexpr double rounding = 1e-6;
        auto distance = distanceTo(store(), *entity, {point.x, point.y}, reach);
        if (distance > nearest + rounding) continue;
        nearest = std::min(nearest, distance);
        picked = entityName(*entity);
    }
    if (!picked) commandFailed();  // who types a point means something that lies there
    return picked;
}

GcDbExtents view() {
    if (store().window) return *store().window;
    if (auto all = extents(store(), currentSpace())) return *all;
    GcDbExtents sheet;
    sheet.addPoint({0, 0, 0});
    sheet.addPoint({420, 297, 0});
    return sheet;
}

std::vector<std::pair<std::string, std::size_t>> groups() {
    std::vector<std::pair<std::string, std::size_t>> found;
    for (auto& [name, handle] : entriesOf(groupDictionary()))
        if (auto* group = store().living(handle))
            if (const auto size = membersOf(*group).size(); size > 0) found.emplace_back(name, size);
    return found;
}

Names groupNamed(std::string_view name) {
    auto* group = store().living(entryOf(groupDictionary(), name));
    return group ? membersOf(*group) : Names();
}

std::string noGroup(std::string_view name) {
    std::vector<std::string> names;
    for (auto& [known, size] : groups()) names.push_back(known);
    return "There is no group \"" + std::string(name) + "\"" +
           (names.empty() ? "." : ". Groups: " + support::join(names, ", ") + ".");
}

Names living(std::span<const gds_name> names) {
    Names found(names.begin(), names.end());
    std::erase_if(found, [](auto name) { return !living(GcDbObjectId{name.drawing, name.handle}); });
    return found;
}

Answer<Names> selectObjects(bool lineIsEnough) {
    Names selected;
    std::unordered_set<std::uint64_t> known;
    bool sameLine = lineIsEnough && session().rest;
    for (;;) {
        auto typed = gcedGetString(false, known.empty() ? "\nSelect objects: " : "\nMore objects, or Enter: ");
        if (!typed) return {RTCANCEL};
        if (typed->empty()) break;
        auto chosen = choose(*typed);
        if (!chosen) {
            refuse(*typed,
                   "selects nothing. Type a point x,y, a handle such as #2A, or ALL, L (last), P (picked before), "
                   "W (window), C (crossing), G (group).");
            sameLine = false;
            continue;
        }
        if (chosen->status != RTNORM) return {chosen->status};
        for (auto name : chosen->names)
            if (known.insert(name.handle).second) selected.push_back(name);
        if (sameLine && !session().rest) break;
        gcutPrintf("\n" + std::to_string(chosen->names.size()) + " found, " + std::to_string(selected.size()) +
                   " selected.");
    }
    return {selected.empty() ? RTNONE : RTNORM, std::move(selected)};
}

}  // namespace host
