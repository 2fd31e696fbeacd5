#pragma once

#include <optional>
#include <span>
#include <vector>

#include "host/drawing/groups.h"

namespace host {

// A curve in world coordinates, as a chain of straight and round pieces. Splines are a fine chain of straight ones.
struct Piece {
    double from = 0, to = 1;  // parameters
    GcGePoint3d start, end;
    std::optional<GcGePoint3d> centre = {};  // of a round one: centre + cos(angle) * u + sin(angle) * v
    GcGeVector3d u = {}, v = {};
    double angleFrom = 0, angleTo = 0;
    double length = 0, before = 0;  // of this piece, and of all before it

    GcGePoint3d at(double share) const;  // from 0 to 1
    GcGeVector3d direction(double share) const;
    double lengthTo(double share) const;
    double shareAt(double distance) const;
    double shareOf(double parameter) const;
};
struct Vertex {
    GcGePoint3d point;
    double bulge = 0;  // the tangent of a quarter of the arc's angle, positive to the left
};
struct Curve {
    std::vector<Piece> pieces = {};
    std::vector<Vertex> vertices = {};  // of a polyline, in its plane
    bool closed = false;
    GcGeVector3d normal = {0, 0, 1};  // its area is that seen from there

    const Piece* pieceAt(double parameter) const;  // null beyond its ends
    double area() const;
};
Curve curveOf(const Object&);  // no pieces when the object is no curve
bool isHatch(const Object&);   // multipolygons are hatches, too
std::vector<Curve> boundariesOf(const Object& hatch);
double filledArea(std::span<const Curve> boundaries);  // without islands

}  // namespace host
