/*
 * Defines the Polish level format and its self-test; with three decimals the zero threshold is
 * half a thousandth, 0.0005.
 */
#include "levels_data.h"

constexpr orve_data::LevelsData orve_data::levels_PL = {
    .RYNEK = Market::PL,
    .NORMA = "PN-B-01025:2004 §3.5 (rys.6, wg PN-ISO 129)",
    .FORMAT =
        {.miejsca = 3, .separator = ",", .prog_zero = 0.0005, .zero = "±0,000", .znak_plus = "+", .znak_minus = "-"},
};

extern "C" int orve_levels_data_PL_selftest() {
    return selftest(orve_data::levels_PL).printCounts("orve_levels_data_PL");
}
