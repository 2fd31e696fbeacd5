#include "host/drawing/plane.h"

#include <cmath>

namespace host {

namespace {

constexpr GcGeVector3d kUp{0, 0, 1};

GcGeVector3d unit(GcGeVector3d v) {
    double length = lengthOf(v);
    return length > 0 ? GcGeVector3d{v.x / length, v.y / length, v.z / length} : kUp;
}

}  // namespace

// The axes follow from the normal by the rule of the file format.
Plane::Plane(const Object& entity) {
    auto* given = findGroup(entity, 210);
    if (!given) return;
    z_ = unit(pointIn(*given) - GcGePoint3d());
    if (z_ == kUp) return;
    bool steep = std::abs(z_.x) < 1.0 / 64 && std::abs(z_.y) < 1.0 / 64;
    x_ = unit(cross(steep ? GcGeVector3d{0, 1, 0} : kUp, z_));
    y_ = unit(cross(z_, x_));
}

GcGeVector3d Plane::toWorld(GcGeVector3d v) const { return x_ * v.x + y_ * v.y + z_ * v.z; }

GcGePoint3d Plane::toWorld(GcGePoint3d p) const { return GcGePoint3d() + toWorld(p - GcGePoint3d()); }

GcGePoint3d Plane::fromWorld(GcGePoint3d p) const {
    auto v = p - GcGePoint3d();
    return {dot(x_, v), dot(y_, v), dot(z_, v)};
}

void setNormal(Object& entity, std::string_view marker, GcGeVector3d normal) {
    if (normal == kUp)
        dropGroup(entity, marker, 210);
    else
        putGroup(entity, marker, {210, GcGePoint3d{normal.x, normal.y, normal.z}});
}

}  // namespace host
