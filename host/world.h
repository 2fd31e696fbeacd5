#pragma once

#include <string_view>

#include "host/store.h"

namespace host {

constexpr GcGeVector3d operator*(GcGeVector3d v, double factor) { return {v.x * factor, v.y * factor, v.z * factor}; }
constexpr GcGeVector3d operator+(GcGeVector3d a, GcGeVector3d b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }
constexpr GcGePoint3d operator+(GcGePoint3d p, GcGeVector3d v) { return {p.x + v.x, p.y + v.y, p.z + v.z}; }
constexpr GcGeVector3d operator-(GcGePoint3d to, GcGePoint3d from) {
    return {to.x - from.x, to.y - from.y, to.z - from.z};
}
constexpr double dot(GcGeVector3d a, GcGeVector3d b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
GcGeVector3d cross(GcGeVector3d, GcGeVector3d);
double lengthOf(GcGeVector3d);

// Flat entities may lie in a plane of their own, given by its normal (group 210). The file holds their points in the
// system of that plane; at the border of the classes all points are world points.
class Plane {
public:
    explicit Plane(const Object& entity);
    GcGePoint3d toWorld(GcGePoint3d) const;
    GcGeVector3d toWorld(GcGeVector3d) const;
    GcGePoint3d fromWorld(GcGePoint3d) const;
    GcGeVector3d normal() const { return z_; }

private:
    GcGeVector3d x_{1, 0, 0}, y_{0, 1, 0}, z_{0, 0, 1};
};

void setNormal(Object&, std::string_view marker, GcGeVector3d normal);

}  // namespace host
