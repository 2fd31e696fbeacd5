#include "rules.h"

#include <algorithm>

#include "support/text.h"

namespace orve_stdlayers_core {

namespace {

constexpr double kThick = 0.50, kThin = 0.18;

// The first rule whose fragment occurs in the name, whatever its letter case.
template <class Colour>
std::optional<Colour> colourOf(std::string_view nazwa, std::span<const orve_data::ColourRule<Colour>> rules) {
    auto name = support::lower(nazwa);
    auto rule = std::ranges::find_if(rules, [&](auto& r) { return name.find(r.fragment) != name.npos; });
    return rule == rules.end() ? std::nullopt : std::optional(rule->colour);
}

}  // namespace

std::optional<int> semantyka_aci(std::string_view nazwa) { return colourOf(nazwa, dane().SEMANTYKA_ACI); }
std::optional<Rgb> semantyka_rgb(std::string_view nazwa) { return colourOf(nazwa, dane().SEMANTYKA_RGB); }

std::optional<host::GcDb::LineWeight> lw_val(std::optional<double> mm) {
    return mm ? host::lineWeightOf(*mm) : std::nullopt;
}

std::optional<host::GcDb::LineWeight> lw(std::string_view nazwa, double otherwise) {
    auto name = support::lower(nazwa);
    auto has = [&](std::span<const std::string_view> fragments) {
        return std::ranges::any_of(fragments, [&](auto fragment) { return name.find(fragment) != name.npos; });
    };
    return lw_val(has(dane().THICK) ? kThick : has(dane().THIN) ? kThin : otherwise);
}

}  // namespace orve_stdlayers_core
