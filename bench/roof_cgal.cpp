// The judge of bench_roof. It is no part of the product and must not become one: its licence is the GPL.

#include <CGAL/Exact_predicates_inexact_constructions_kernel.h>
#include <CGAL/create_straight_skeleton_2.h>

#include "orve_roof_core.h"

using Kernel = CGAL::Exact_predicates_inexact_constructions_kernel;

double lengthByCgal(const orve_roof_core::Outline& outline) {
    std::vector<Kernel::Point_2> points;
    for (const auto& p : outline) points.emplace_back(p.x, p.y);
    const auto skeleton = CGAL::create_interior_straight_skeleton_2(points.begin(), points.end(), Kernel());
    double length = 0;
    for (auto half = skeleton->halfedges_begin(); half != skeleton->halfedges_end(); ++half)
        if (half->is_bisector() && half->id() < half->opposite()->id())
            length += std::sqrt(CGAL::squared_distance(half->vertex()->point(), half->opposite()->vertex()->point()));
    return length;
}
