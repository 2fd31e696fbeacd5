#pragma once

#include "outline.h"

namespace orve_roof_core {

double distanceToOutline(const Outline& poly, GcGePoint2d p);  // how far the outline's line is from p

// What does not depend on how the lines are cut into segments: where they end and branch, and their total length.
// The places are brought back by (dx, dy), then by the factor.
using Node = std::pair<double, double>;
using Shape = std::pair<std::vector<Node>, double>;
Shape ksztalt_szkieletu(const Segments& rs, double dzielnik = 1, double dx = 0, double dy = 0, int zaokr = 5);

}  // namespace orve_roof_core
