#include "host/world.h"

#include <cmath>

namespace host {

namespace {

constexpr GcGeVector3d kUp{0, 0, 1};

GcGeVector3d normalOf(const Object& entity) {
    if (!findGroup(entity, 210)) return kUp;
    auto normal = pointOf(entity, 210, {0, 0, 1});
    return {normal.x, normal.y, normal.z};
}

GcGeVector3d unit(GcGeVector3d v) {
    double length = std::hypot(v.x, v.y, v.z);
    return length > 0 ? GcGeVector3d{v.x / length, v.y / length, v.z / length} : kUp;
}

GcGeVector3d cross(GcGeVector3d a, GcGeVector3d b) {
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}

}  // namespace

Axes axesOf(GcGeVector3d normal) {
    auto z = unit(normal);
    bool steep = std::abs(z.x) < 1.0 / 64 && std::abs(z.y) < 1.0 / 64;
    auto x = unit(cross(steep ? GcGeVector3d{0, 1, 0} : kUp, z));
    return {x, unit(cross(z, x)), z};
}

GcGePoint3d toWorld(const Object& entity, GcGePoint3d p) {
    auto normal = normalOf(entity);
    if (normal == kUp) return p;
    auto [x, y, z] = axesOf(normal);
    return {x.x * p.x + y.x * p.y + z.x * p.z, x.y * p.x + y.y * p.y + z.y * p.z, x.z * p.x + y.z * p.y + z.z * p.z};
}

GcGePoint3d fromWorld(const Object& entity, GcGePoint3d p) {
    auto normal = normalOf(entity);
    if (normal == kUp) return p;
    auto [x, y, z] = axesOf(normal);
    auto along = [&](GcGeVector3d axis) { return axis.x * p.x + axis.y * p.y + axis.z * p.z; };
    return {along(x), along(y), along(z)};
}

void setNormal(Object& entity, std::string_view marker, GcGeVector3d normal) {
    if (normal == kUp)
        dropGroup(entity, marker, 210);
    else
        putGroup(entity, marker, {210, GcGePoint3d{normal.x, normal.y, normal.z}});
}

}  // namespace host
