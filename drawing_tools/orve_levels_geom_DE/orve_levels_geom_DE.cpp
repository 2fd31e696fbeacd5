#include "orve_levels_geom_DE.h"

#include "support/format.h"

namespace orve_levels_geom_DE {

using namespace orve_levels_geom;

Ops ops_symbol(std::string_view wariant, double h, std::string_view wartosc, bool) {
    const bool isLower = wariant == "UKFF" || wariant == "UKRoh", isFilled = wariant == "OKRoh" || wariant == "UKRoh";
    const auto corners = triangle(h, isLower ? Side::kBelow : Side::kAbove);
    Ops ops{levelLine(h), outline(corners)};
    if (isFilled) ops.emplace_back(Solid{corners});
    ops.emplace_back(value(h, wartosc));
    return ops;
}

support::SelfTest selftest() {
    support::SelfTest test{.mark = ""};
    for (const auto& [wariant, label] : WARIANTY) {
        const auto found = partsOf(ops_symbol(wariant, 2.5, "+1,00", false), "+1,00");
        const bool isFilled = wariant.ends_with("Roh");
        test.check(found.triangle && found.text && found.solid == isFilled,
                   support::fill("%s: tri=%s txt=%s solid=%s(oczek %s)", wariant, found.triangle, found.text,
                                 found.solid, isFilled));
    }
    return test;
}

}  // namespace orve_levels_geom_DE

extern "C" int orve_levels_geom_DE_selftest() {
    return orve_levels_geom_DE::selftest().printSummary("orve_levels_geom_DE");
}
