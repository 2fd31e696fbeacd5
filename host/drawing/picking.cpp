#include "host/drawing/picking.h"

#include <algorithm>
#include <cmath>

#include "host/drawing/curves.h"
#include "host/drawing/extents.h"
#include "host/drawing/plane.h"

namespace host {

namespace {

struct FlatOutline {
    std::vector<GcGePoint2d> points;
    bool filled;
};
std::vector<FlatOutline> seenFromAbove(Store& drawing, const Object& entity) {
    std::vector<FlatOutline> flat;
    for (auto& [points, filled] : outlinesOf(drawing, entity)) {
        if (points.empty()) continue;
        auto& outline = flat.emplace_back(FlatOutline{{}, filled});
        for (auto& point : points) outline.points.push_back({point.x, point.y});
    }
    return flat;
}

// A single point is a step of its own.
void forEachStep(const std::vector<GcGePoint2d>& points, auto take) {
    for (std::size_t i = 0; i < points.size(); ++i) take(points[i], points[std::min(i + 1, points.size() - 1)]);
}

// Whether the way from a to b meets the window: it is cut at each side in turn.
bool crosses(GcGePoint2d a, GcGePoint2d b, const GcDbExtents& window) {
    double from = 0, to = 1;
    auto cut = [&](double start, double step, double low, double high) {
        if (step == 0) return start >= low && start <= high;
        double enter = (low - start) / step, leave = (high - start) / step;
        from = std::max(from, std::min(enter, leave));
        to = std::min(to, std::max(enter, leave));
        return from <= to;
    };
    return cut(a.x, b.x - a.x, window.minPoint().x, window.maxPoint().x) &&
           cut(a.y, b.y - a.y, window.minPoint().y, window.maxPoint().y);
}

// People know symbols and circles by a point at which these may draw nothing.
bool isKnownBy(const Object& entity, GcGePoint2d p, double reach) {
    if (entity.type != "INSERT" && entity.type != "CIRCLE") return false;
    const auto own = Plane(entity).toWorld(pointOf(entity, 10));
    return distance(p, {own.x, own.y}) < reach;
}

// Two boundaries of a hatch lead around an island that it leaves free.
bool isFilledAt(GcGePoint2d p, const Object& entity, const std::vector<FlatOutline>& outlines) {
    auto around = std::ranges::count_if(outlines, [&](auto& area) { return area.filled && isInside(p, area.points); });
    return isHatch(entity) ? around % 2 == 1 : around > 0;
}

}  // namespace

double distanceTo(Store& drawing, const Object& entity, GcGePoint2d p, double inside) {
    const auto outlines = seenFromAbove(drawing, entity);
    double nearest = isKnownBy(entity, p, inside) || isFilledAt(p, entity, outlines) ? inside : HUGE_VAL;
    for (auto& [points, filled] : outlines) {
        const double least = filled ? inside : 0;
        forEachStep(points, [&](auto a, auto b) { nearest = std::min(nearest, std::max(least, distance(p, a, b))); });
    }
    return nearest;
}

bool touches(Store& drawing, const Object& entity, const GcDbExtents& window) {
    const auto outlines = seenFromAbove(drawing, entity);
    bool met = isFilledAt({window.minPoint().x, window.minPoint().y}, entity, outlines);
    for (auto& outline : outlines)
        forEachStep(outline.points, [&](auto a, auto b) { met = met || crosses(a, b, window); });
    return met;
}

bool isWithin(Store& drawing, const Object& entity, const GcDbExtents& window) {
    const auto low = window.minPoint(), high = window.maxPoint();
    return std::ranges::all_of(seenFromAbove(drawing, entity), [&](auto& outline) {
        return std::ranges::all_of(outline.points, [&](auto& point) {
            return point.x >= low.x && point.x <= high.x && point.y >= low.y && point.y <= high.y;
        });
    });
}

}  // namespace host
