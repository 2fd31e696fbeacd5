#pragma once

#include "support/selftest.h"
#include "tables.h"

// What a market demands of stairs and ramps. Lengths are in cm, slopes in percent.
namespace orve_data {

struct StairsData {
    struct Category {
        std::string_view key, label;
        double h_max;                    // riser
        double min_szer, min_spocz;      // widths of flight and landing
        std::optional<int> max_st;       // risers in one flight
        double balust;                   // least height of the balustrade
        std::optional<double> przeswit;  // widest gap in it
    };
    struct Blondel {
        double min, max, cel;  // of 2h + s; an automatic choice aims at cel
    };
    struct Limits {
        double s_min;                               // going
        double s_min_zewn_wielorodz;                // going outdoors, for the categories in s_zewn_kategorie
        int max_stopni_zewn;                        // steps in one flight outdoors
        double h_min_auto, s_auto_min, s_auto_max;  // limits of the automatic choice
        int prakt_limit_bieg;                       // more risers in a flight give a warning where max_st is none
        std::span<const std::string_view> s_zewn_kategorie;
    };
    // The clause that each check cites.
    struct Clauses {
        std::string_view h, s_prakt, s_zewn, blondel, szer, spocznik, stopni, balustrada;
        std::string_view poch_nach, poch_szer, poch_konce, poch_spocznik, poch_podzial, poch_porecze;
    };
    // The steepest ramp depends on its height: up to prog1_wys, up to prog2_wys, and above; indoors and outdoors.
    struct RampLimits {
        double prog1_wys, prog1_nach;
        double prog2_wys, prog2_nach_wewn, prog2_nach_zewn;
        double prog3_nach_wewn, prog3_nach_zewn;
        double szer_min;
        double podzial_dl;  // a longer ramp needs landings in between
    };

    Market RYNEK;
    std::span<const Category> WT_KAT;
    std::string_view WT_DOMYSLNA;  // key of the first category
    Blondel BLONDEL;
    Limits PROGI;
    Clauses PARAGRAFY;
    RampLimits POCHYLNIA;

    const Category& wt(std::string_view kat_key) const;             // an unknown key gives the first category
    std::string_view label_na_klucz(std::string_view label) const;  // an unknown label gives WT_DOMYSLNA
    std::vector<std::string_view> kategorie() const { return column(WT_KAT, &Category::key); }
    std::vector<std::string_view> labele() const { return column(WT_KAT, &Category::label); }
};

extern const StairsData stairs_PL, stairs_DE, stairs_RO;
inline const StairsData& stairs(Market market) { return byMarket(market, stairs_PL, stairs_DE, stairs_RO); }

support::SelfTest selftest(const StairsData&, std::size_t demanded);  // how many of PROGI the market has to state

}  // namespace orve_data
