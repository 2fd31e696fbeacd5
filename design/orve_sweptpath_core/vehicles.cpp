/*
 * Holds the measures of the vehicles and the corridors they have to stay in, and looks both up by
 * name. The two tables are joined only by that name, which must match letter for letter. An
 * unknown name is an error for `pojazd`, while the corridor functions treat it as missing data.
 * Width and verdict both rest on the outer and inner radius that `korytarz` finds.
 */
#include <algorithm>

#include "orve_sweptpath_core.h"
#include "support/error.h"
#include "support/format.h"

namespace orve_sweptpath_core {

// clang-format off
constexpr std::array<Vehicle, 7> POJAZDY{{
    // nazwa                    dl     szer  L     FO    RO    czlon: L2, hitch
    {"PO osobowy",              5.1,  1.85, 2.99, 0.9,  1.21},
    {"PK smieciarka",           9.9,  2.55, 4.76, 1.52, 3.62},
    {"PP0 ciezarowy",          12.0,  2.55, 6.76, 1.55, 3.69},
    {"A2 autobus 2-osiowy",    13.5,  2.55, 6.97, 2.72, 3.81},
    {"A3 autobus 3-osiowy",    15.0,  2.55, 7.91, 2.63, 4.46},
    {"AP autobus przegubowy",  18.75, 2.55, 6.17, 2.35, 2.57, SecondUnit{4.98, 2.68}},
    {"PN ciezarowy z naczepa", 16.5,  2.55, 3.79, 1.45, 3.0,  SecondUnit{7.23, -0.25}},
}};
// The rows stand in another order than in POJAZDY, so an index into one table does not fit the
// other.
constexpr std::array<Corridor, 7> KORYTARZ{{
    // pojazd                  R_zewn  R_min_zewn  R_wewn  R_proj
    {"PO osobowy",              7.75,     7.35,     4.85,    6.0},
    {"PK smieciarka",          10.0,      9.15,     5.75,    8.0},
    {"PP0 ciezarowy",          11.8,     11.0,      6.0,     9.0},
    {"PN ciezarowy z naczepa", 12.5,     12.0,      6.0,    10.0},
    {"A2 autobus 2-osiowy",    12.0,     10.5,      5.0,     9.0},
    {"A3 autobus 3-osiowy",    12.0,     10.5,      4.5,     9.0},
    {"AP autobus przegubowy",  13.35,    12.0,      7.0,    12.0},
}};
// clang-format on

std::vector<std::string_view> pojazdy_lista() {
    // The names are views of the literals in the table, so they stay valid after the list is gone.
    std::vector<std::string_view> names;
    for (const auto& vehicle : POJAZDY) names.push_back(vehicle.nazwa);
    return names;
}

const Vehicle& pojazd(std::string_view nazwa) {
    const auto* const found = std::ranges::find(POJAZDY, nazwa, &Vehicle::nazwa);
    if (found == POJAZDY.end()) throw support::Error("KeyError", support::quoted(nazwa));
    // A reference into the constant table, which outlives every caller.
    return *found;
}

std::optional<Corridor> korytarz(std::string_view pojazd) {
    const auto* const found = std::ranges::find(KORYTARZ, pojazd, &Corridor::pojazd);
    if (found == KORYTARZ.end()) return {};
    return *found;
}

std::optional<double> szerokosc_korytarza(std::string_view pojazd) {
    const auto corridor = korytarz(pojazd);
    if (!corridor) return {};
    // For the car 7.75 - 4.85 = 2.90 m.
    return corridor->R_zewn - corridor->R_wewn;
}

// Both limits belong to the corridor, and the tolerance keeps rounding from failing an envelope
// that just touches one. For PP0 the envelope must stay between 6.0 and 11.8 m.
CorridorVerdict mie_w_korytarzu(std::string_view pojazd, double r_wewn_obw, double r_zewn_obw) {
    constexpr double kTolerance = 1e-6;
    const auto corridor = korytarz(pojazd);
    if (!corridor) return {.ok = {}, .comment = "brak danych korytarza"};
    return {.ok = r_zewn_obw <= corridor->R_zewn + kTolerance && r_wewn_obw >= corridor->R_wewn - kTolerance,
            .comment = support::fill("korytarz Zal.1 R_wewn=%.2f..R_zewn=%.2f m", corridor->R_wewn, corridor->R_zewn)};
}

}  // namespace orve_sweptpath_core
