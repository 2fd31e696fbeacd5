/*
 * Defines the German level format and its self-test; the zero threshold 0.005 is half of the last
 * of the two decimals.
 */
#include "levels_data.h"

constexpr orve_data::LevelsData orve_data::levels_DE = {
    .RYNEK = Market::DE,
    .NORMA = "DIN 1356-1 (Bauzeichnungen) — Höhenkote (Höhenlage ±0,00; m, 2 Nachkommastellen)",
    .FORMAT =
        {.miejsca = 2, .separator = ",", .prog_zero = 0.005, .zero = "±0,00", .znak_plus = "+", .znak_minus = "-"},
};

extern "C" int orve_levels_data_DE_selftest() {
    return selftest(orve_data::levels_DE).printCounts("orve_levels_data_DE");
}
