#include <algorithm>
#include <array>
#include <cmath>
#include <functional>

#include "host/classes/opening.h"
#include "host/commandline.h"
#include "host/commandline/builtins.h"
#include "host/commandline/listing.h"
#include "host/commandline/selection.h"
#include "host/commandline/session.h"
#include "host/database.h"
#include "host/drawing/extents.h"
#include "host/drawing/plane.h"
#include "support/text.h"

namespace host::builtins {

namespace {

bool draw(GcDbEntity& entity) {
    auto space = gcdbWorkingDatabase()->getCurrentSpace(GcDb::kForWrite);
    auto status = space ? space->appendGcDbEntity(entity).status : space.status;
    if (status != Gcad::eOk) sayFailed("Nothing was drawn: " + reason(status) + ".");
    return status == Gcad::eOk;
}

// What was just picked is taken at once, unless something is typed behind the command. Once the drawing has changed,
// the user thinks of other objects, and the command asks.
Answer<std::vector<gds_name>> pickedOrChosen() {
    auto picked = living(store().picked);
    const bool fresh = store().editsWhenPicked == store().edits;
    if (!picked.empty() && fresh && !session().rest) return {RTNORM, std::move(picked)};
    return selectObjects(true);
}

void list(std::span<const gds_name> objects) {
    constexpr std::size_t kMany = 200;
    const bool asks = session().terminal->person && objects.size() > kMany;
    if (!asks || agree("List all " + std::to_string(objects.size()) + " objects?")) say(listing(objects));
}

void sayChanged(std::string_view what, std::size_t changed, std::size_t locked) {
    say(std::string(what) + ": " + std::to_string(changed) + ".");
    if (locked == 0) return;
    if (changed == 0) commandFailed();
    say("Objects left alone, since their layer is locked: " + std::to_string(locked) + ".");
}

// Asks for objects and changes each of them.
void changeObjects(std::string_view what, const std::function<Gcad::ErrorStatus(GcDbEntity&)>& change) {
    auto chosen = selectObjects(true);
    if (chosen.status == RTCANCEL) return;
    std::size_t changed = 0;
    for (auto name : *chosen) {
        auto entity = gcdbOpenGcDbEntity({name.drawing, name.handle}, GcDb::kForWrite);
        if (entity && change(**entity) == Gcad::eOk) ++changed;
    }
    sayChanged(what, changed, chosen->size() - changed);
}

// Whether an entity is drawn in a plane that stands upright or leans: the height there is a place on the map. Some
// types name a plane, but are not drawn in it; others have directions in its place.
bool isTilted(const Object& entity) {
    static constexpr std::array kFree{"LINE", "POINT", "SPLINE", "LEADER"},
        kDirected{"XLINE", "RAY", "IMAGE", "WIPEOUT"};
    if (std::ranges::find(kDirected, entity.type) != kDirected.end())
        return pointOf(entity, 11).z != 0 || pointOf(entity, 12).z != 0;
    const auto up = Plane(entity).normal();
    return std::hypot(up.x, up.y) > 1e-9 && std::ranges::find(kFree, entity.type) == kFree.end();
}

// Puts all points of an entity on height 0, those of flat ones in their own plane. Answers whether one lay elsewhere.
bool flatten(Object& entity) {
    const int lastPlace = lastPlaceOf(entity);
    if (lastPlace == 0 || isTilted(entity)) return false;
    bool changed = false;
    for (auto& group : entity.groups) {
        double* height = nullptr;
        if (group.restype == 38 || group.restype == 39)  // elevation, thickness
            height = std::get_if<double>(&group.value);
        else if (auto* point = std::get_if<GcGePoint3d>(&group.value); point && group.restype <= lastPlace)
            height = &point->z;
        if (!height || *height == 0) continue;
        *height = 0;
        changed = true;
    }
    for (auto& part : entity.parts) changed = flatten(part) || changed;
    return changed;
}

bool liesElsewhere(const Object& entity) {
    const auto box = extents(store(), entity);
    return box && std::max(std::abs(box->minPoint().z), std::abs(box->maxPoint().z)) > 1e-6;
}

}  // namespace

void line() {
    auto from = gcedGetPoint("\nFirst point: ");
    while (from) {
        auto to = gcedGetPoint("\nNext point, or Enter: ", *from);
        if (!to || !draw(*GcDbLine::make(*from, *to))) return;
        from = to;
    }
}

void polyline() {
    auto polyline = GcDbPolyline::make();
    bool toldOfHeights = false;
    for (;;) {
        int drawn = polyline->numVerts();
        auto typed = ask(drawn == 0  ? "\nFirst point: "
                         : drawn < 3 ? "\nNext point, or Enter: "
                                     : "\nNext point, C (close) or Enter: ",
                         false);
        if (!typed) break;
        if (drawn > 2 && support::sameIgnoringCase(*typed, "C")) {
            polyline->setClosed(true);
            break;
        }
        const auto point = readPoint(*typed);
        if (!point) {
            refusePoint(*typed);
            continue;
        }
        if (point->z != 0 && !toldOfHeights) say("A polyline is flat: heights are left out.");
        toldOfHeights = toldOfHeights || point->z != 0;
        polyline->addVertexAt(drawn, {point->x, point->y});
    }
    if (polyline->numVerts() > 1) draw(*polyline);
}

void listObjects() {
    const auto chosen = pickedOrChosen();
    if (chosen.status == RTCANCEL) return;
    if (!chosen) return say("Nothing was selected.");
    list(*chosen);
}

void eraseObjects() {
    changeObjects("Objects erased", [](auto& entity) { return entity.erase(); });
}

void setLinetypeOfObjects() {
    if (const auto name = askForLinetype())
        changeObjects("Objects changed", [&](auto& entity) { return entity.setLinetype(*name); });
}

void flattenObjects() {
    const auto chosen = pickedOrChosen();
    if (chosen.status == RTCANCEL) return;
    std::size_t flattened = 0, locked = 0, high = 0;
    for (auto name : *chosen) {
        auto& entity = *store().find(name.handle);
        if (auto copy = entity; flatten(copy)) {
            if (const auto opened = gcdbOpenObject({name.drawing, name.handle}, GcDb::kForWrite); !opened) {
                ++locked;
                continue;
            }
            flatten(store().change(entity));
            ++flattened;
        }
        if (isTilted(entity) || liesElsewhere(entity)) ++high;
    }
    sayChanged("Objects put on height 0", flattened, locked);
    if (high > 0)
        say("Objects that still reach other heights, by the content of their block or their own plane: " +
            std::to_string(high) + ".");
}

void group() {
    const auto all = groups();
    if (all.empty()) return say("There are no groups.");
    for (auto& [name, size] : all) say("\"" + name + "\", objects: " + std::to_string(size));
    const auto name = ask("\nGroup to select: ");
    if (!name) return;
    const auto members = groupNamed(*name);
    if (members.empty()) return sayFailed(noGroup(*name));
    gcedSSSetFirst(members);
    say("Selected: " + std::to_string(members.size()) + ". Where a command asks for objects, P takes them.");
}

}  // namespace host::builtins
