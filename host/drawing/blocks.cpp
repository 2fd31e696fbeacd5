#include "host/drawing/blocks.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <map>
#include <span>
#include <unordered_set>
#include <utility>

#include "host/drawing/order.h"

namespace host {

namespace {

bool leadsTo(Store& drawing, const Object* block, std::uint64_t wanted, std::unordered_set<std::uint64_t>& seen) {
    if (!block || block->handle == wanted) return block != nullptr;
    if (!seen.insert(block->handle).second) return false;
    return std::ranges::any_of(drawing.living(block->members), [&](auto* entity) {
        return entity->type == "INSERT" &&
               leadsTo(drawing, drawing.named("BLOCK_RECORD", nameOf(*entity)), wanted, seen);
    });
}

// Whether group 40 is a length; other reals are ratios, angles and so on.
bool hasSize(const Object& entity) {
    static constexpr std::array sized{"CIRCLE", "ARC", "MTEXT", "TEXT", "ATTDEF"};
    return std::ranges::find(sized, entity.type) != sized.end();
}

// What leaders draw otherwise than their style says, and the columns of a text.
std::span<const resbuf> ownLook(const Object& entity) {
    for (auto& [application, data] : entity.xdata)
        if (application == "ACAD") return data;
    return {};
}

bool isPoint(const resbuf& group) {
    return std::holds_alternative<GcGePoint2d>(group.value) || std::holds_alternative<GcGePoint3d>(group.value);
}

// The boundary of a clipped reference hangs on it, in objects that nobody here reads.
bool mayBeClipped(const Object& entity) { return entity.type == "INSERT" && entity.extensionDictionary != 0; }

// Blocks within those that are compared. Each pair is compared once, however many references show it.
struct Within {
    Store& drawing;
    std::map<std::pair<const Object*, const Object*>, bool> same = {};
};
bool sameContent(Within&, const Object& a, const Object& b, double tolerance);

// Each copy of a symbol can hold nameless blocks of its own, "*U5" and "*U7", which draw the same. They may be shown at
// any scale, so only rounding is forgiven.
bool sameNameless(Within& within, const resbuf& one, const resbuf& other, double rounding) {
    const auto blockOf = [&](const resbuf& group) {
        const auto* name = std::get_if<std::string>(&group.value);
        return name && name->starts_with('*') ? within.drawing.named("BLOCK_RECORD", *name) : nullptr;
    };
    const auto *a = blockOf(one), *b = blockOf(other);
    if (!a || !b) return false;
    const auto [known, isNew] = within.same.try_emplace({a, b});
    if (isNew) known->second = sameContent(within, *a, *b, rounding);
    return known->second;
}

bool sameGroups(Within& within, const Object& a, const Object& b, const GcGeVector3d& shift, double tolerance) {
    if (a.type != b.type || a.groups.size() != b.groups.size() || a.parts.size() != b.parts.size()) return false;
    if (mayBeClipped(a) || mayBeClipped(b)) return false;
    // Entities in a plane of their own, and those whose places are unknown, only compare between equal origins.
    const int lastPlace = pointOf(a, 210, {0, 0, 1}) == GcGePoint3d{0, 0, 1} ? lastPlaceOf(a) : 0;
    if (shift != GcGeVector3d{} && lastPlace == 0) return false;
    const bool hatch = a.type == "HATCH";
    // The height of these is written as a point, but no place.
    const auto* height = hatch || a.type == "POLYLINE" ? findGroup(a, 10) : nullptr;

    const double rounding = std::min(tolerance, 1e-6);  // of ratios and angles: a millimetre over a kilometre
    bool inEllipse = false;                             // an edge of a hatch, whose axis is no place either
    auto same = [&](const resbuf& one, const resbuf& other) {
        if (one.restype != other.restype || one.value.index() != other.value.index()) return false;
        if (hatch && one.restype == 72) inEllipse = one == resbuf{72, 3};
        // What a hatch was drawn from, and which text a leader belongs to: nobody sees that.
        if (one.restype == 330 || (one.restype == 340 && a.type == "LEADER")) return true;
        if (auto* real = std::get_if<double>(&one.value)) {
            if (hatch && (one.restype == 43 || one.restype == 44))  // where its pattern begins
                return std::abs(*real + (one.restype == 43 ? shift.x : shift.y) - other.rreal()) <= tolerance;
            return std::abs(*real - other.rreal()) <= (one.restype == 40 && hasSize(a) ? tolerance : rounding);
        }
        if (!isPoint(one))
            return one.value == other.value || (one.restype == 2 && sameNameless(within, one, other, rounding));
        const bool place = one.restype <= lastPlace && &one != height && !(inEllipse && one.restype == 11);
        const auto from = pointIn(one), to = pointIn(other);
        const auto by = place ? shift : GcGeVector3d{};
        const double apart =
            std::max({std::abs(from.x + by.x - to.x), std::abs(from.y + by.y - to.y), std::abs(from.z + by.z - to.z)});
        return apart <= (place ? tolerance : rounding);
    };
    return std::ranges::equal(ownLook(a), ownLook(b)) && std::ranges::equal(a.groups, b.groups, same) &&
           std::ranges::equal(a.parts, b.parts,
                              [&](auto& one, auto& other) { return sameGroups(within, one, other, shift, tolerance); });
}

bool sameContent(Within& within, const Object& a, const Object& b, double tolerance) {
    const auto drawn = [&](const Object& record) {
        auto entities = within.drawing.living(record.members);
        sortByDrawing(within.drawing, record, entities);
        return entities;
    };
    const auto shift = originOf(b) - originOf(a);
    return std::ranges::equal(
        drawn(a), drawn(b), [&](auto* one, auto* other) { return sameGroups(within, *one, *other, shift, tolerance); });
}

}  // namespace

GcGePoint3d originOf(const Object& block) {
    const auto begin = std::ranges::find(block.parts, "BLOCK", &Object::type);
    return begin == block.parts.end() ? GcGePoint3d{} : pointOf(*begin, 10);
}

bool wouldContainItself(Store& drawing, std::uint64_t space, const Object& block) {
    std::unordered_set<std::uint64_t> seen;
    return space != drawing.modelSpace() && leadsTo(drawing, &block, space, seen);
}

bool sameContent(Store& drawing, const Object& a, const Object& b, double tolerance) {
    Within within{drawing};
    return sameContent(within, a, b, tolerance);
}

}  // namespace host
