#pragma once

#include <algorithm>
#include <cmath>
#include <optional>
#include <span>

// Points and vectors, arithmetic with them, and the measures that several modules need. All of it stands in this
// header, so that pure cores need no host.
namespace host {

struct GcGePoint2d {
    double x = 0, y = 0;
    bool operator==(const GcGePoint2d&) const = default;
};
struct GcGeVector2d {
    double x = 0, y = 0;
    bool operator==(const GcGeVector2d&) const = default;
};
struct GcGePoint3d {
    double x = 0, y = 0, z = 0;
    double distanceTo(const GcGePoint3d& other) const { return std::hypot(x - other.x, y - other.y, z - other.z); }
    bool operator==(const GcGePoint3d&) const = default;
};
struct GcGeVector3d {
    double x = 0, y = 0, z = 0;
    bool operator==(const GcGeVector3d&) const = default;
};
struct GcGeScale3d {
    double x = 1, y = 1, z = 1;
    GcGeScale3d() = default;
    explicit GcGeScale3d(double all) : x(all), y(all), z(all) {}
    GcGeScale3d(double alongX, double alongY, double alongZ) : x(alongX), y(alongY), z(alongZ) {}
    bool operator==(const GcGeScale3d&) const = default;
};

constexpr GcGeVector2d operator*(GcGeVector2d v, double factor) { return {v.x * factor, v.y * factor}; }
constexpr GcGeVector2d operator+(GcGeVector2d a, GcGeVector2d b) { return {a.x + b.x, a.y + b.y}; }
constexpr GcGePoint2d operator+(GcGePoint2d p, GcGeVector2d v) { return {p.x + v.x, p.y + v.y}; }
constexpr GcGeVector2d operator-(GcGePoint2d to, GcGePoint2d from) { return {to.x - from.x, to.y - from.y}; }
constexpr double dot(GcGeVector2d a, GcGeVector2d b) { return a.x * b.x + a.y * b.y; }
constexpr double cross(GcGeVector2d a, GcGeVector2d b) { return a.x * b.y - a.y * b.x; }  // above zero: b turns left
constexpr GcGeVector2d leftOf(GcGeVector2d ahead) { return {-ahead.y, ahead.x}; }
inline double lengthOf(GcGeVector2d v) { return std::hypot(v.x, v.y); }
inline GcGeVector2d unit(GcGeVector2d v) {  // of length 1; zero when the vector has no direction
    const double length = lengthOf(v);
    return length > 1e-12 ? GcGeVector2d{v.x / length, v.y / length} : GcGeVector2d{};
}

constexpr GcGeVector3d operator*(GcGeVector3d v, double factor) { return {v.x * factor, v.y * factor, v.z * factor}; }
constexpr GcGeVector3d operator+(GcGeVector3d a, GcGeVector3d b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }
constexpr GcGePoint3d operator+(GcGePoint3d p, GcGeVector3d v) { return {p.x + v.x, p.y + v.y, p.z + v.z}; }
constexpr GcGeVector3d operator-(GcGePoint3d to, GcGePoint3d from) {
    return {to.x - from.x, to.y - from.y, to.z - from.z};
}
constexpr double dot(GcGeVector3d a, GcGeVector3d b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
constexpr GcGeVector3d cross(GcGeVector3d a, GcGeVector3d b) {
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}
inline double lengthOf(GcGeVector3d v) { return std::hypot(v.x, v.y, v.z); }

inline double distance(GcGePoint2d a, GcGePoint2d b) { return lengthOf(b - a); }

// To the line between two points, ends included.
inline double distance(GcGePoint2d point, GcGePoint2d from, GcGePoint2d to) {
    const auto along = to - from;
    const double squared = dot(along, along);
    const double share = squared > 0 ? std::clamp(dot(point - from, along) / squared, 0.0, 1.0) : 0;
    return distance(point, from + along * share);
}

inline double lengthOf(std::span<const GcGePoint2d> line) {
    double length = 0;
    for (std::size_t i = 1; i < line.size(); ++i) length += distance(line[i - 1], line[i]);
    return length;
}

// Where the line from a to b meets the one from c to d: 0 at a, 1 at b. Their ends belong to them, even when rounding
// keeps the lines apart there. Lines of one direction do not meet.
inline std::optional<double> crossing(GcGePoint2d a, GcGePoint2d b, GcGePoint2d c, GcGePoint2d d) {
    const auto first = b - a, second = d - c, between = c - a;
    const double turn = cross(first, second);
    if (std::abs(turn) < 1e-12) return {};
    const auto isOn = [](double share) { return -1e-9 <= share && share <= 1 + 1e-9; };
    const double onFirst = cross(between, second) / turn, onSecond = cross(between, first) / turn;
    return isOn(onFirst) && isOn(onSecond) ? std::optional(std::clamp(onFirst, 0.0, 1.0)) : std::nullopt;
}

// Of a ring that does not repeat its first point; above zero when it runs counter-clockwise.
inline double area(std::span<const GcGePoint2d> ring) {
    if (ring.size() < 3) return 0;
    // From the first point: with national-grid coordinates the products would lose the last metres.
    double twice = 0;
    for (std::size_t i = 1; i < ring.size(); ++i) twice += cross(ring[i - 1] - ring[0], ring[i] - ring[0]);
    return twice / 2;
}

// In such a ring, even-odd; left and lower edges belong to it.
inline bool isInside(GcGePoint2d p, std::span<const GcGePoint2d> ring) {
    bool inside = false;
    for (std::size_t i = 0, before = ring.size() - 1; i < ring.size(); before = i++) {
        const auto a = ring[i], b = ring[before];
        if ((a.y > p.y) != (b.y > p.y) && p.x < (b.x - a.x) * (p.y - a.y) / (b.y - a.y) + a.x) inside = !inside;
    }
    return inside;
}

}  // namespace host
