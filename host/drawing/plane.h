#pragma once

#include <string_view>

#include "host/drawing/groups.h"
#include "host/geometry.h"

namespace host {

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
