#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "stairs_data.h"

// What the rules of a market say about stairs and ramps. Lengths are in cm, slopes in percent; the texts are those of
// the market whose data are given.
namespace orve_stairs_core {

using orve_data::StairsData;

struct Steps {
    int n;        // risers
    double h, s;  // riser and going
};
// The steps for a storey of height `wys`: the fewest that the limits allow, or those whose going comes nearest to the
// preferred one. Where nothing fits the limits, the fewest risers that are not too high.
Steps auto_stopnie(double wys, double h_max, const StairsData::Blondel&, const StairsData::Limits&,
                   std::optional<double> s_pref = {});

// One check. The fix is told whether it is needed or not.
enum class Verdict { kMeets, kBreaks, kInformation, kWarning };
struct Check {
    std::string_view nazwa;
    Verdict ok;
    std::string komunikat;
    std::string_view paragraf;
    std::optional<std::string> sugestia_naprawy = {};
};

// A flight. What is not given is not checked.
struct Flight {
    std::optional<double> h = {}, s = {}, szer = {};
    std::optional<double> spocznik = {};  // length of the landing
    std::optional<int> n_bieg = {};       // risers
    bool zewnetrzne = false;
    std::optional<double> balust_akt = {};  // height of the balustrade
};
std::vector<Check> ocena_normy(const StairsData& dane, std::string_view kat_key, const Flight& flight);

struct Ramp {
    double wys, dlugosc, szer;  // the length is the horizontal one
    bool wewn;                  // inside a building
};
std::vector<Check> ocena_pochylni(const StairsData& dane, const Ramp& ramp);
double pochylnia_max_nach(const StairsData& dane, double wys_cm, bool wewn);

std::string fmt(double x);  // as these texts write numbers: at most two decimals, and none that say nothing

}  // namespace orve_stairs_core
