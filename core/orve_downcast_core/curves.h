#pragma once

#include <optional>
#include <vector>

#include "host/entities.h"

// Single measures of a curve. What the curve does not have is nothing; a read that breaks is nothing, too, and leaves a
// line in the log.
namespace orve_downcast_core {

std::optional<double> curve_len(const host::GcDbCurve& c);   // above zero
std::optional<double> curve_area(const host::GcDbCurve& c);  // above zero
bool curve_closed(const host::GcDbCurve& c);

struct Middle {  // by parameter, not by length
    std::optional<host::GcGePoint3d> point = {};
    double kat = 0;  // of the tangent, in radians
};
Middle curve_mid(const host::GcDbCurve& c);

std::vector<host::GcGePoint2d> curve_points(const host::GcDbCurve& c, int n = 64);  // n equal steps, both ends included
std::vector<host::GcGePoint2d> curve_verts(const host::GcDbCurve& pline);           // of a GcDbPolyline only

}  // namespace orve_downcast_core
