#pragma once

#include <string>
#include <utility>
#include <vector>

#include "host/geometry.h"

// A roof whose planes all rise at the same pitch from the edges of its outline: where the ridges, hips and valleys run.
// An outline closes by itself, in either direction; repeated and straight-through points do no harm.
namespace orve_roof_core {

using Outline = std::vector<host::GcGePoint2d>;
using Segment = std::pair<host::GcGePoint2d, host::GcGePoint2d>;
using Segments = std::vector<Segment>;

struct Skeleton {
    Segments ridges = {};
    bool ok = false;  // the roof is whole: no line is missing, and none left the outline
    std::string err = {};
};
Skeleton straight_skeleton(const Outline& poly);

struct Validation {
    Outline bad;  // the ends that lie outside, to three decimals
    int reflex;   // inner corners of the outline
    bool ok;      // safe to draw
};
// An end may lie outside by that share of the outline's diagonal. Throws ValueError for an outline without points.
Validation waliduj_szkielet(const Outline& poly, const Segments& ridges, double tol_frac = 0.02);
int liczba_wkleslych(const Outline& poly);

extern double EPS;  // a smaller turn is none
extern bool TRACE;  // tells the events on standard output

}  // namespace orve_roof_core
