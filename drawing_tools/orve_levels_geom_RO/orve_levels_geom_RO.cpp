#include "orve_levels_geom_RO.h"

#include "support/format.h"
#include "support/text.h"

namespace orve_levels_geom_RO {

using namespace orve_levels_geom;

namespace {

// The value in a frame, which hangs on the right corner of the triangle. Its width follows from the number of
// characters.
void addFramed(Ops& ops, host::GcGePoint2d corner, double h, std::string_view wartosc) {
    const double width = (static_cast<double>(support::length(wartosc)) * 0.62 + 0.7) * h, height = 1.7 * h;
    const double left = besideTriangle(h), right = left + width;
    const double bottom = corner.y - height / 2, top = bottom + height;
    ops.emplace_back(Poly{{corner, {left, corner.y}}});
    ops.emplace_back(Poly{{{left, bottom}, {right, bottom}, {right, top}, {left, top}, {left, bottom}}});
    ops.emplace_back(Text{Text::kCentre, {left + width / 2, corner.y}, std::string(wartosc), h});
}

}  // namespace

Ops ops_symbol(std::string_view wariant, double h, std::string_view wartosc, bool) {
    const bool isOnPlan = wariant == "RzutWewn" || wariant == "RzutZewn";
    const bool isOuter = wariant == "PrzekrojZewn" || wariant == "RzutZewn";
    const auto corners = triangle(h, Side::kAbove);
    const auto& [tip, left, right] = corners;
    Ops ops{outline(corners)};
    if (!isOuter) ops.emplace_back(Solid{{tip, right, {0, right.y}}});
    if (isOnPlan) {
        addFramed(ops, right, h, wartosc);
    } else {
        ops.emplace_back(levelLine(h));
        ops.emplace_back(value(h, wartosc));
    }
    return ops;
}

support::SelfTest selftest() {
    support::SelfTest test{.mark = ""};
    for (const auto& [wariant, label] : WARIANTY) {
        const auto found = partsOf(ops_symbol(wariant, 2.5, "+1,00", false), "+1,00");
        test.check(found.triangle && found.text && found.solid == wariant.ends_with("Wewn") &&
                       found.frame == wariant.starts_with("Rzut"),
                   support::fill("%s: tri=%s txt=%s solid=%s rect=%s", wariant, found.triangle, found.text, found.solid,
                                 found.frame));
    }
    return test;
}

}  // namespace orve_levels_geom_RO

extern "C" int orve_levels_geom_RO_selftest() {
    return orve_levels_geom_RO::selftest().printSummary("orve_levels_geom_RO");
}
