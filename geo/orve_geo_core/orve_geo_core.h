#pragma once

#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "host/values.h"

// Heights of the ground between surveyed points.
namespace orve_geo_core {

using host::GcGePoint2d;
using host::GcGePoint3d;

// Of several points at one place only the first. What has no finite place and height is left out.
std::vector<GcGePoint3d> dedup_xyz(std::span<const GcGePoint3d> pomiar);

// A survey and the triangles between its points (Delaunay): made once, it serves for any number of heights.
struct Tin {
    std::vector<GcGePoint3d> punkty;  // without duplicates
    struct Triangles;
    std::shared_ptr<const Triangles> trojkaty;
};
Tin delaunay(std::span<const GcGePoint3d> pomiar);

// On the triangle that holds the place, its border included. Nothing outside of all triangles.
std::optional<double> interp_z(const Tin&, GcGePoint2d miejsce);

}  // namespace orve_geo_core
