/*
 * Supplies the Polish stair and ramp limits as one compile-time record, with clause texts beside
 * the numbers. The categories are private to this file; the default and the outdoor list pick from
 * them by key. The self-test checks the finished record.
 */
#include "stairs_data.h"

namespace orve_data {
namespace {
// clang-format off

constexpr StairsData::Category WT_KAT[] = {
    // key            label                                        h_max  min_szer  min_spocz  max_st  balust  przeswit
    {"jednorodzinny", "Jednorodzinny / zagrodowy / rekreacja",      19.0,     80.0,      80.0,   none,   90.0,     none},
    {"wielorodzinny", "Wielorodzinny / zam. zbior. / użyt. publ.",  17.5,    120.0,     150.0,     17,  110.0,     12.0},
    {"przedszkole",   "Przedszkola i żłobki",                       15.0,    120.0,     130.0,     17,  110.0,     12.0},
    {"zdrowie",       "Opieki zdrowotnej",                          15.0,    140.0,     150.0,     14,  110.0,     12.0},
    {"garaz",         "Garaże / usług. do 10 osób",                 19.0,     90.0,      90.0,     17,  110.0,     20.0},
    {"techniczny",    "Podziemne / poddasza / wyjścia na dach",     20.0,     80.0,      80.0,     17,  110.0,     20.0},
};

// Each entry has to be spelled like a key of WT_KAT, since the text is the only link between the
// two.
constexpr std::string_view s_zewn_kategorie[] = {"wielorodzinny"};

}  // namespace

// Unlike in the other markets, the ramp slope depends on height and place: a ramp 40 high lies
// between 15 and 50, which gives 10 indoors and 8 outdoors. With the outdoor tread of 35, the
// Blondel band 60 to 65 leaves risers from 12.5 to 15.
constexpr StairsData stairs_PL = {
    .RYNEK = Market::PL,
    .WT_KAT = WT_KAT,
    .WT_DOMYSLNA = "jednorodzinny",
    .BLONDEL = {.min = 60.0, .max = 65.0, .cel = 62.5},
    .PROGI = {
        .s_min = 25.0,
        .s_min_zewn_wielorodz = 35.0,
        .max_stopni_zewn = 10,
        .h_min_auto = 12.0,
        .s_auto_min = 22.0,
        .s_auto_max = 40.0,
        .prakt_limit_bieg = 17,
        .s_zewn_kategorie = s_zewn_kategorie,
    },
    .PARAGRAFY = {
        .h = "§68",
        .s_prakt = "praktyka",
        .s_zewn = "§69.5",
        .blondel = "§69.4",
        .szer = "§68",
        .spocznik = "§68",
        .stopni = "§69",
        .balustrada = "§298",
        .poch_nach = "§70",
        .poch_szer = "§71.1",
        .poch_konce = "§71.2",
        .poch_spocznik = "§71.3",
        .poch_podzial = "§70*",
        .poch_porecze = "§71.1/§298.4",
    },
    .POCHYLNIA = {
        .prog1_wys = 15.0,
        .prog1_nach = 15.0,
        .prog2_wys = 50.0,
        .prog2_nach_wewn = 10.0,
        .prog2_nach_zewn = 8.0,
        .prog3_nach_wewn = 8.0,
        .prog3_nach_zewn = 6.0,
        .szer_min = 120.0,
        .podzial_dl = 900.0,
    },
};
// clang-format on

}  // namespace orve_data

extern "C" int orve_stairs_data_PL_selftest() {
    return selftest(orve_data::stairs_PL, 7).printCounts("orve_stairs_data_PL");
}
