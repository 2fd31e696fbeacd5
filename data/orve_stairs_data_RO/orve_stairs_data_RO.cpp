/*
 * Supplies the Romanian stair and ramp limits as one compile-time record, with clause texts beside
 * the numbers. The category table stays private to this file, and stairs_RO names its default
 * category by key. The self-test runs the shared checks on the record and returns what printCounts
 * gives.
 */
#include "stairs_data.h"

namespace orve_data {
namespace {
// clang-format off

constexpr StairsData::Category WT_KAT[] = {
    // key                label                                               h_max  min_szer  min_spocz  max_st  balust  przeswit
    {"mieszkalny",        "Clădiri de locuit (3-5 niveluri)",                  22.5,    105.0,     105.0,     18,   90.0,     10.0},
    {"mieszkalny_wysoki", "Clădiri de locuit înalte / peste 6 niveluri",       22.5,    125.0,     125.0,     18,   90.0,     10.0},
    {"publiczny",         "Clădiri publice / administrative (≤200 pers.)",     22.5,    115.0,     115.0,     18,   90.0,     10.0},
    {"oswiata",           "Învățământ (≤500 locuri)",                          22.5,    115.0,     115.0,     18,   90.0,     10.0},
    {"prescolar",         "Creșe și grădinițe",                                15.0,    115.0,     115.0,     18,   90.0,     10.0},
    {"accesibilitate",    "Circulație accesibilă (persoane cu dizabilități)",  16.0,    120.0,     120.0,     16,   90.0,     10.0},
};

}  // namespace

// The text for the riser calls it a recommendation without a hard cap, and the Blondel band is
// much the tighter bound. With the smallest tread, 28, twice the riser plus the tread stays within
// 62 to 64 only for risers from 17 to 18, well below the 22.5 of most categories. A riser of 15,
// the limit for prescolar, needs a tread from 32 to 34. The ramp slope is 8.0 in all bands.
constexpr StairsData stairs_RO = {
    .RYNEK = Market::RO,
    .WT_KAT = WT_KAT,
    .WT_DOMYSLNA = "mieszkalny",
    .BLONDEL = {.min = 62.0, .max = 64.0, .cel = 63.0},
    .PROGI = {
        .s_min = 28.0,
        .s_min_zewn_wielorodz = 28.0,
        .max_stopni_zewn = 18,
        .h_min_auto = 12.0,
        .s_auto_min = 28.0,
        .s_auto_max = 36.0,
        .prakt_limit_bieg = 18,
        .s_zewn_kategorie = {},
    },
    .PARAGRAFY = {
        .h = "NP 063 2.2.1.1.1 (RECOMANDARE — brak twardego capu h)",
        .s_prakt = "NP 063 2.2.1.1.1.a",
        .s_zewn = "n/d (RO)",
        .blondel = "NP 063 2.2.1.1.1.a",
        .szer = "NP 063 Tab.1 (2.2.1.3.a)",
        .spocznik = "NP 063 2.2.1.3.c",
        .stopni = "NP 063 2.2.1.1.2.a / NP 068 2.(A).2.7.a.3",
        .balustrada = "NP 068 2.(A).2.4.c.1",
        .poch_nach = "NP 068 2.(A).2.7.a.4",
        .poch_szer = "NP 063 2.2.1.3.b",
        .poch_konce = "NP 068 2.(A).2.7.a.5",
        .poch_spocznik = "NP 063 2.2.1.3.c",
        .poch_podzial = "NP 068 2.(A).2.7.a.5",
        .poch_porecze = "NP 068 2.(A).2.7.b.3/2.7.b.6",
    },
    .POCHYLNIA = {
        .prog1_wys = 0.0,
        .prog1_nach = 8.0,
        .prog2_wys = 9999.0,
        .prog2_nach_wewn = 8.0,
        .prog2_nach_zewn = 8.0,
        .prog3_nach_wewn = 8.0,
        .prog3_nach_zewn = 8.0,
        .szer_min = 120.0,
        .podzial_dl = 600.0,
    },
};
// clang-format on

}  // namespace orve_data

extern "C" int orve_stairs_data_RO_selftest() {
    return selftest(orve_data::stairs_RO, 8).printCounts("orve_stairs_data_RO");
}
