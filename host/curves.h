#pragma once

#include <optional>
#include <vector>

#include "host/store.h"

namespace host {

// A curve in world coordinates, as a chain of straight and round pieces. Splines are a fine chain of straight ones.
struct Piece {
    double from, to;                         // parameters
    GcGePoint3d start, end;                  // of a straight piece
    std::optional<GcGePoint3d> centre = {};  // of a round one: centre + cos(angle) * u + sin(angle) * v
    GcGeVector3d u = {}, v = {};
    double angleFrom = 0, angleTo = 0;
    double length = 0;

    GcGePoint3d at(double share) const;  // from 0 to 1
    GcGeVector3d direction(double share) const;
    double lengthTo(double share) const;
    double shareAt(double distance) const;
};
struct Curve {
    std::vector<Piece> pieces;
    bool closed = false;
};
const Curve& curveOf(const Object&);  // valid until the next call; no pieces when the object is no curve

// What an entity draws, as chains of points; a closed area such as a text's frame is filled.
struct Outline {
    std::vector<GcGePoint3d> points;
    bool filled = false;
};
std::vector<Outline> outlinesOf(Store&, const Object&);
bool touches(Store&, const Object&, const GcDbExtents& window);  // whether it draws anything inside

}  // namespace host
