#pragma once

#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "host/geometry.h"

// Heights of the ground between surveyed points, by linear interpolation on a Delaunay triangulation: the points are
// joined to triangles, the triangle that holds a place is looked up in a tree of their boxes, and the height follows
// from its three corners.
namespace orve_geo_core {

using host::GcGePoint2d;
using host::GcGePoint3d;

// Of several points at one place only the first. What has no finite place and height is left out.
std::vector<GcGePoint3d> dedup_xyz(std::span<const GcGePoint3d> survey);

// A survey and the triangles between its points: made once, it serves for any number of heights.
struct Tin {
    std::vector<GcGePoint3d> punkty;  // without duplicates
    struct Triangles;
    std::shared_ptr<const Triangles> triangles;
};
Tin delaunay(std::span<const GcGePoint3d> survey);

// On the triangle that holds the place, its border included. Nothing outside of all triangles.
std::optional<double> interp_z(const Tin&, GcGePoint2d place);

}  // namespace orve_geo_core
