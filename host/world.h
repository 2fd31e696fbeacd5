#pragma once

#include <string_view>

#include "host/store.h"

// Flat entities may lie in a plane of their own, given by its normal (group 210). The file holds their points in the
// system of that plane; at the border of the classes all points are world points.
namespace host {

struct Axes {
    GcGeVector3d x, y, z;
};
Axes axesOf(GcGeVector3d normal);  // by the rule of the file format

GcGePoint3d toWorld(const Object&, GcGePoint3d);
GcGePoint3d fromWorld(const Object&, GcGePoint3d);
void setNormal(Object&, std::string_view marker, GcGeVector3d normal);

}  // namespace host
