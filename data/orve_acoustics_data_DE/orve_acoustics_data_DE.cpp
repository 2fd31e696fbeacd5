/*
 * Holds the German absorption tables and room requirements and exposes them as acoustics_DE. The
 * targets are plain constants except for the lecture room, whose limit is a function of the volume
 * that prog_dla calls at lookup. The self-test runs the checks shared by the markets and adds one
 * on that function.
 */
#include "acoustics_data.h"

#include <cmath>

namespace orve_data {
namespace {

using enum Measure;

// DIN 18041, group A, speech; meant for 50 to 5000 m³.
double tsoll_sprache(double V) { return 0.37 * std::log10(std::max(V, 1.0)) - 0.14; }
// prog_dla calls the function, rounds its result to two decimals and passes the text on as
// cel_opis. For 200 m³ this gives 0.37 · 2.301 − 0.14, so 0.71 s.
constexpr Formula speech = {tsoll_sprache, "T_soll(V) DIN A2"};

// clang-format off

constexpr Absorber MATERIALY[] = {
    {"Zement-Kalkputz auf Mauerwerk",  {0.02, 0.02, 0.03, 0.04, 0.05, 0.05}},
    {"Beton, roh",                     {0.01, 0.02, 0.04, 0.06, 0.08, 0.10}},
    {"Beton, glatt / gestrichen",      {0.01, 0.01, 0.02, 0.02, 0.02, 0.05}},
    {"Ziegel, unverputzt",             {0.02, 0.02, 0.03, 0.04, 0.05, 0.07}},
    {"Einfachglas",                    {0.18, 0.06, 0.04, 0.03, 0.02, 0.02}},
    {"Isolierglas",                    {0.10, 0.07, 0.05, 0.03, 0.02, 0.02}},
    {"Holz / Vertäfelung auf Lattung", {0.15, 0.11, 0.10, 0.07, 0.06, 0.07}},
    {"Parkett auf Beton",              {0.04, 0.04, 0.07, 0.06, 0.06, 0.07}},
    {"Teppichboden (dünn)",            {0.03, 0.09, 0.25, 0.31, 0.33, 0.44}},
    {"Akustikdecke Glaswolle 40 mm",   {0.60, 0.95, 1.00, 1.00, 1.00, 1.00}},
};

constexpr Absorber OBIEKTY[] = {
    {"Publikum [m²/Pers.]",              {0.25, 0.35, 0.42, 0.46, 0.50, 0.50}},
    {"Gepolsterte Sitze, leer [m²/Stk]", {0.49, 0.66, 0.80, 0.88, 0.82, 0.70}},
};

// The type of target decides how prog_dla reads a row: a plain number holds for every volume,
// while ByVolume switches above its limit, so a hall of exactly 5000 m³ still gets 1.5 s.
constexpr RoomType PROGI[] = {
    // name                        rodzaj  target                      STI   zrodlo
    {"Vortrag / Hörsaal (A2)",     T_STI,  speech,                    0.6,  "DIN 18041 A2 (Formel T_soll) 🟡"},
    {"Unterrichtsraum (A3)",       T_STI,  0.55,                       0.6,  "DIN 18041 A3 🟡 (≈0,5–0,6 s, ±20%)"},
    {"Inklusiver Unterricht (A4)", T_STI,  0.44,                       0.6,  "DIN 18041 A4 = A3 −20% 🟡"},
    {"Musik / Konzertsaal (A1)",   T,      1.2,                        none, "🔴 DIN 18041 A1 — Faktor UNBESTÄTIGT (Platzhalter)"},
    {"Sporthalle (A5)",            T,      ByVolume{5000.0, 1.5, 2.0}, none, "🔴 DIN 18041 A5 — UNBESTÄTIGT (Platzhalter)"},
    {"Großraumbüro (Gruppe B)",    AS,     1.1,                        none, "🔴 DIN 18041 Gruppe B (A/V-Modell) — UNBESTÄTIGT"},
};

// clang-format on
}  // namespace

constexpr AcousticsData acoustics_DE = {.MATERIALY = MATERIALY, .OBIEKTY = OBIEKTY, .PROGI = PROGI};

}  // namespace orve_data

extern "C" int orve_acoustics_data_DE_selftest() {
    using namespace orve_data;
    // value() throws when no row has this name, so a renamed row in PROGI must be renamed here
    // too.
    const auto cel = [](double V) { return acoustics_DE.prog_dla("Vortrag / Hörsaal (A2)", V).value().cel; };
    // Compares 0.71 s with 1.15 s, which shows that the volume really reaches the formula.
    const AcousticsCase cases[] = {{"A2 T_soll(200) < T_soll(3000)", cel(200.0) < cel(3000.0)}};
    return selftest(acoustics_DE, {"α '%s' 6 pasm", "obiekt '%s' 6 pasm", "prog '%s' -> cel float"}, cases).printLog();
}
