#pragma once

#include <array>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "host/geometry.h"

// What the level marks of all markets are made of: a triangle with its tip at the height that is marked, and the value.
// Points are measured from that tip, and every length grows with the height of the text.
namespace orve_levels_geom {

using Triangle = std::array<host::GcGePoint2d, 3>;

struct Poly {
    std::vector<host::GcGePoint2d> points;  // one that closes ends where it began
};
struct Solid {  // a filled triangle
    Triangle points;
};
struct Text {
    enum Anchor { kLeft, kCentre };  // at half its height
    Anchor anchor;
    host::GcGePoint2d at;
    std::string text;
    double height;
};
using Op = std::variant<Poly, Solid, Text>;
using Ops = std::vector<Op>;

// For the commands that offer and draw them.
struct Variant {
    std::string_view name, label;  // the label is a key of the catalogue
};
struct Sample {
    std::string_view variant;
    double level;  // metres
    std::string_view description;
};

// Pieces that the markets share.
enum class Side { kAbove, kBelow };  // of the level line
Triangle triangle(double h, Side);   // the tip, then the left and the right corner
Poly outline(const Triangle&);
double besideTriangle(double h);  // where the value begins, or its frame
Poly levelLine(double h);
Text value(double h, std::string_view wartosc);  // at the end of the level line

// For the self-tests: what a mark consists of.
struct Parts {
    bool triangle = false, text = false, solid = false, frame = false;
};
Parts partsOf(const Ops&, std::string_view wartosc);

}  // namespace orve_levels_geom
