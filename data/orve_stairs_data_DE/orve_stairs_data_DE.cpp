/*
 * Supplies the German stair and ramp limits as one compile-time record, with clause texts beside
 * the numbers. The category table is private to this file and reaches other code only through
 * stairs_DE. The self-test runs the shared checks on that record and returns what printCounts
 * gives.
 */
#include "stairs_data.h"

namespace orve_data {
namespace {
// clang-format off

constexpr StairsData::Category WT_KAT[] = {
    // key               label                                    h_max  min_szer  min_spocz  max_st  balust  przeswit
    {"notwendige",       "Notwendige Treppe (Gebäude allg.)",      19.0,    100.0,     100.0,     18,   90.0,     12.0},
    {"wohngeb_gk12",     "Wohngebäude GK 1+2 (≤2 Wohnungen)",      20.0,     80.0,      80.0,     18,   90.0,     none},
    {"nicht_notwendige", "Nicht notwendige Treppe (Nebentreppe)",  21.0,     50.0,      50.0,     18,   90.0,     12.0},
};

}  // namespace

// WT_DOMYSLNA has to be spelled like a key of WT_KAT. The ramp slopes are all 6.0, so the heights
// 0.0 and 9999.0 that divide the bands make no difference to the slope. A riser of 18 with a tread
// of 27 hits the Blondel target: 2 * 18 + 27 = 63.
constexpr StairsData stairs_DE = {
    .RYNEK = Market::DE,
    .WT_KAT = WT_KAT,
    .WT_DOMYSLNA = "notwendige",
    .BLONDEL = {.min = 59.0, .max = 65.0, .cel = 63.0},
    .PROGI = {
        .s_min = 26.0,
        .s_min_zewn_wielorodz = 26.0,
        .max_stopni_zewn = 18,
        .h_min_auto = 14.0,
        .s_auto_min = 26.0,
        .s_auto_max = 37.0,
        .prakt_limit_bieg = 18,
        .s_zewn_kategorie = {},
    },
    .PARAGRAFY = {
        .h = "DIN 18065:2020 §6/Tab.1",
        .s_prakt = "DIN 18065:2020 §6/Tab.1",
        .s_zewn = "n/d (DE)",
        .blondel = "DIN 18065:2020 §4.4",
        .szer = "LBOAVO §10(4)/MBO §34(5)",
        .spocznik = "DIN 18065 (Podest=Laufbreite)",
        .stopni = "DIN 18065:2020 §6/Tab.1 (Podest po 18)",
        .balustrada = "MBO §38(4) / § LBO landu",
        .poch_nach = "DIN 18040-1 §4.3.7",
        .poch_szer = "DIN 18040-1 §4.3.7",
        .poch_konce = "DIN 18040-1 §4.3.7",
        .poch_spocznik = "DIN 18040-1 §4.3.7",
        .poch_podzial = "DIN 18040-1 §4.3.7",
        .poch_porecze = "DIN 18040-1 §4.3.7 (85-90 cm, obustronne)",
    },
    .POCHYLNIA = {
        .prog1_wys = 0.0,
        .prog1_nach = 6.0,
        .prog2_wys = 9999.0,
        .prog2_nach_wewn = 6.0,
        .prog2_nach_zewn = 6.0,
        .prog3_nach_wewn = 6.0,
        .prog3_nach_zewn = 6.0,
        .szer_min = 120.0,
        .podzial_dl = 600.0,
    },
};
// clang-format on

}  // namespace orve_data

extern "C" int orve_stairs_data_DE_selftest() {
    return selftest(orve_data::stairs_DE, 8).printCounts("orve_stairs_data_DE");
}
