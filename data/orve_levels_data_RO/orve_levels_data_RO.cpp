/*
 * Defines the Romanian level format, with the same numbers and signs as the German one; its
 * self-test ends in printLog, not printCounts.
 */
#include "levels_data.h"

constexpr orve_data::LevelsData orve_data::levels_RO = {
    .RYNEK = Market::RO,
    .NORMA = "STAS 1434-83 (cotare desen construcţii) — cotă de nivel (±0,00; m, 2 zecimale)",
    .FORMAT =
        {.miejsca = 2, .separator = ",", .prog_zero = 0.005, .zero = "±0,00", .znak_plus = "+", .znak_minus = "-"},
};

extern "C" int orve_levels_data_RO_selftest() { return selftest(orve_data::levels_RO).printLog(); }
