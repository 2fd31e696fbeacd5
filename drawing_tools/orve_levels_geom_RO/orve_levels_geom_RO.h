#pragma once

#include "orve_levels_geom.h"
#include "orve_market.h"
#include "support/selftest.h"

// Romanian level marks: on a level line in sections (Przekroj), in a frame on plans (Rzut), for inner (Wewn) and outer
// (Zewn) benchmarks.
namespace orve_levels_geom_RO {

using orve_levels_geom::Ops, orve_levels_geom::Sample, orve_levels_geom::Variant;

inline constexpr auto RYNEK = orve_market::Market::RO;
inline constexpr std::array<Variant, 4> WARIANTY{{{"PrzekrojWewn", "rzedne.ro_przekroj_wewn"},
                                                  {"PrzekrojZewn", "rzedne.ro_przekroj_zewn"},
                                                  {"RzutWewn", "rzedne.ro_rzut_wewn"},
                                                  {"RzutZewn", "rzedne.ro_rzut_zewn"}}};
inline constexpr std::array<Sample, 4> POKAZ{{{"PrzekrojWewn", 0, "Przekroj reper wewn. +/-0,00 (pol-czarny)"},
                                              {"PrzekrojZewn", 2.35, "Przekroj reper zewn. (otwarty)"},
                                              {"RzutWewn", -1.27, "Rzut reper wewn. (prostokat)"},
                                              {"RzutZewn", 1.15, "Rzut reper zewn. (prostokat)"}}};

// The mark with this value, which is written as it is; an unknown variant gives the first one. The zero level has no
// mark of its own here.
Ops ops_symbol(std::string_view wariant, double h, std::string_view wartosc, bool zero);

support::SelfTest selftest();

}  // namespace orve_levels_geom_RO
