#include "host/geometry.h"

#include <algorithm>
#include <cmath>

namespace host {

double lengthOf(GcGeVector2d v) { return std::hypot(v.x, v.y); }
double lengthOf(GcGeVector3d v) { return std::hypot(v.x, v.y, v.z); }

GcGeVector2d unit(GcGeVector2d v) {
    const double length = lengthOf(v);
    return length > 1e-12 ? GcGeVector2d{v.x / length, v.y / length} : GcGeVector2d{};
}

GcGeVector3d cross(GcGeVector3d a, GcGeVector3d b) {
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}

double distance(GcGePoint2d a, GcGePoint2d b) { return lengthOf(b - a); }

double distance(GcGePoint2d point, GcGePoint2d from, GcGePoint2d to) {
    const auto along = to - from;
    const double squared = dot(along, along);
    const double share = squared > 0 ? std::clamp(dot(point - from, along) / squared, 0.0, 1.0) : 0;
    return distance(point, from + along * share);
}

double lengthOf(std::span<const GcGePoint2d> line) {
    double length = 0;
    for (std::size_t i = 1; i < line.size(); ++i) length += distance(line[i - 1], line[i]);
    return length;
}

std::optional<double> crossing(GcGePoint2d a, GcGePoint2d b, GcGePoint2d c, GcGePoint2d d) {
    const auto first = b - a, second = d - c, between = c - a;
    const double turn = cross(first, second);
    if (std::abs(turn) < 1e-12) return {};
    const auto isOn = [](double share) { return -1e-9 <= share && share <= 1 + 1e-9; };
    const double onFirst = cross(between, second) / turn, onSecond = cross(between, first) / turn;
    return isOn(onFirst) && isOn(onSecond) ? std::optional(std::clamp(onFirst, 0.0, 1.0)) : std::nullopt;
}

double area(std::span<const GcGePoint2d> ring) {
    if (ring.size() < 3) return 0;
    // From the first point: with national-grid coordinates the products would lose the last metres.
    double twice = 0;
    for (std::size_t i = 1; i < ring.size(); ++i) twice += cross(ring[i - 1] - ring[0], ring[i] - ring[0]);
    return twice / 2;
}

bool isInside(GcGePoint2d p, std::span<const GcGePoint2d> ring) {
    bool inside = false;
    for (std::size_t i = 0, before = ring.size() - 1; i < ring.size(); before = i++) {
        const auto a = ring[i], b = ring[before];
        if ((a.y > p.y) != (b.y > p.y) && p.x < (b.x - a.x) * (p.y - a.y) / (b.y - a.y) + a.x) inside = !inside;
    }
    return inside;
}

}  // namespace host
