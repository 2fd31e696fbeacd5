#pragma once

#include "host/geometry.h"
#include "orve_roof_core.h"

namespace orve_roof_core {

using host::GcGePoint2d;
using host::GcGeVector2d;

Outline clean(const Outline& poly);  // without repeated and straight-through points, counter-clockwise
Segments clip_ridges_do_obrysu(const Segments& ridges, const Outline& poly);  // the parts of the ridges that lie inside

}  // namespace orve_roof_core
