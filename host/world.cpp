#include "host/world.h"

#include <cmath>

namespace host {

namespace {

constexpr GcGeVector3d kUp{0, 0, 1};

GcGeVector3d unit(GcGeVector3d v) {
    double length = std::hypot(v.x, v.y, v.z);
    return length > 0 ? GcGeVector3d{v.x / length, v.y / length, v.z / length} : kUp;
}

}  // namespace

GcGeVector3d cross(GcGeVector3d a, GcGeVector3d b) {
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}

// The axes follow from the normal by the rule of the file format.
Plane::Plane(const Object& entity) {
    auto* given = findGroup(entity, 210);
    if (!given) return;
    auto normal = pointIn(*given);
    z_ = unit({normal.x, normal.y, normal.z});
    if (z_ == kUp) return;
    bool steep = std::abs(z_.x) < 1.0 / 64 && std::abs(z_.y) < 1.0 / 64;
    x_ = unit(cross(steep ? GcGeVector3d{0, 1, 0} : kUp, z_));
    y_ = unit(cross(z_, x_));
}

GcGeVector3d Plane::toWorld(GcGeVector3d v) const {
    return {x_.x * v.x + y_.x * v.y + z_.x * v.z, x_.y * v.x + y_.y * v.y + z_.y * v.z,
            x_.z * v.x + y_.z * v.y + z_.z * v.z};
}

GcGePoint3d Plane::toWorld(GcGePoint3d p) const {
    auto world = toWorld(GcGeVector3d{p.x, p.y, p.z});
    return {world.x, world.y, world.z};
}

GcGePoint3d Plane::fromWorld(GcGePoint3d p) const {
    auto along = [&](GcGeVector3d axis) { return axis.x * p.x + axis.y * p.y + axis.z * p.z; };
    return {along(x_), along(y_), along(z_)};
}

void setNormal(Object& entity, std::string_view marker, GcGeVector3d normal) {
    if (normal == kUp)
        dropGroup(entity, marker, 210);
    else
        putGroup(entity, marker, {210, GcGePoint3d{normal.x, normal.y, normal.z}});
}

}  // namespace host
