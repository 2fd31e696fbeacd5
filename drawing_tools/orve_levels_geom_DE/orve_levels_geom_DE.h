#pragma once

#include "orve_levels_geom.h"
#include "orve_market.h"
#include "support/selftest.h"

// German level marks: OK is an upper edge and UK a lower one, FF the finished floor and Roh the carcass.
namespace orve_levels_geom_DE {

using orve_levels_geom::Ops, orve_levels_geom::Sample, orve_levels_geom::Variant;

inline constexpr auto RYNEK = orve_market::Market::DE;
inline constexpr std::array<Variant, 4> WARIANTY{{{"OKFF", "rzedne.de_okff"},
                                                  {"OKRoh", "rzedne.de_okroh"},
                                                  {"UKFF", "rzedne.de_ukff"},
                                                  {"UKRoh", "rzedne.de_ukroh"}}};
inline constexpr std::array<Sample, 4> POKAZ{{{"OKFF", 0, "OKFF +/-0,00 (otwarty, podloga gotowa)"},
                                              {"OKRoh", -0.18, "OKRoh (pelny, podloga surowa)"},
                                              {"UKFF", 2.75, "UKFF (otwarty, spod gotowy)"},
                                              {"UKRoh", 3.6, "UKRoh (pelny, spod surowy)"}}};

// The mark with this value, which is written as it is; an unknown variant gives the first one. The zero level has no
// mark of its own here.
Ops ops_symbol(std::string_view wariant, double h, std::string_view wartosc, bool zero);

support::SelfTest selftest();

}  // namespace orve_levels_geom_DE
