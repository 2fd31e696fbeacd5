#include "orve_levels_geom.h"

#include <numbers>

namespace orve_levels_geom {

namespace {

double halfBase(double h) { return 0.9 * h / std::numbers::sqrt3; }  // all sides are equal

}  // namespace

Triangle triangle(double h, Side side) {
    const double base = side == Side::kAbove ? 0.9 * h : -0.9 * h;
    return {{{0, 0}, {-halfBase(h), base}, {halfBase(h), base}}};
}

Poly outline(const Triangle& t) { return {{t[0], t[1], t[2], t[0]}}; }

double besideTriangle(double h) { return halfBase(h) + 0.55 * h; }

Poly levelLine(double h) { return {{{-0.6 * h, 0}, {besideTriangle(h) - 0.2 * h, 0}}}; }

Text value(double h, std::string_view wartosc) {
    return {Text::kLeft, {besideTriangle(h), 0.12 * h}, std::string(wartosc), h};
}

Parts partsOf(const Ops& ops, std::string_view wartosc) {
    Parts parts;
    for (const auto& op : ops) {
        if (const auto* poly = std::get_if<Poly>(&op)) {
            parts.triangle |= poly->points.size() == 4 && poly->points.front() == host::GcGePoint2d{};
            parts.frame |= poly->points.size() == 5;
        } else if (const auto* text = std::get_if<Text>(&op)) {
            parts.text |= text->text == wartosc;
        } else {
            parts.solid = true;
        }
    }
    return parts;
}

}  // namespace orve_levels_geom
