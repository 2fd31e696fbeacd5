#pragma once

#include <optional>
#include <span>

#include "host/values.h"

// Arithmetic with the points and vectors of `values.h`, and the measures that several modules need. No drawing is
// involved, so that pure cores use it, too.
namespace host {

constexpr GcGeVector2d operator*(GcGeVector2d v, double factor) { return {v.x * factor, v.y * factor}; }
constexpr GcGeVector2d operator+(GcGeVector2d a, GcGeVector2d b) { return {a.x + b.x, a.y + b.y}; }
constexpr GcGePoint2d operator+(GcGePoint2d p, GcGeVector2d v) { return {p.x + v.x, p.y + v.y}; }
constexpr GcGeVector2d operator-(GcGePoint2d to, GcGePoint2d from) { return {to.x - from.x, to.y - from.y}; }
constexpr double dot(GcGeVector2d a, GcGeVector2d b) { return a.x * b.x + a.y * b.y; }
constexpr double cross(GcGeVector2d a, GcGeVector2d b) { return a.x * b.y - a.y * b.x; }  // above zero: b turns left
constexpr GcGeVector2d leftOf(GcGeVector2d ahead) { return {-ahead.y, ahead.x}; }
double lengthOf(GcGeVector2d);
GcGeVector2d unit(GcGeVector2d);  // of length 1; zero when the vector has no direction

constexpr GcGeVector3d operator*(GcGeVector3d v, double factor) { return {v.x * factor, v.y * factor, v.z * factor}; }
constexpr GcGeVector3d operator+(GcGeVector3d a, GcGeVector3d b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }
constexpr GcGePoint3d operator+(GcGePoint3d p, GcGeVector3d v) { return {p.x + v.x, p.y + v.y, p.z + v.z}; }
constexpr GcGeVector3d operator-(GcGePoint3d to, GcGePoint3d from) {
    return {to.x - from.x, to.y - from.y, to.z - from.z};
}
constexpr double dot(GcGeVector3d a, GcGeVector3d b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
GcGeVector3d cross(GcGeVector3d, GcGeVector3d);
double lengthOf(GcGeVector3d);

double distance(GcGePoint2d, GcGePoint2d);
double distance(GcGePoint2d, GcGePoint2d from, GcGePoint2d to);  // to the line between them, ends included
double lengthOf(std::span<const GcGePoint2d> line);

// Where the line from a to b meets the one from c to d: 0 at a, 1 at b. Their ends belong to them, even when rounding
// keeps the lines apart there. Lines of one direction do not meet.
std::optional<double> crossing(GcGePoint2d a, GcGePoint2d b, GcGePoint2d c, GcGePoint2d d);

// Of a ring that does not repeat its first point.
double area(std::span<const GcGePoint2d> ring);                 // above zero when it runs counter-clockwise
bool isInside(GcGePoint2d, std::span<const GcGePoint2d> ring);  // even-odd; left and lower edges belong to it

}  // namespace host
