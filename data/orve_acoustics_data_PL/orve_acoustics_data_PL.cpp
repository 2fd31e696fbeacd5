/*
 * Holds the Polish absorption tables and room requirements and exposes them as acoustics_PL. The
 * targets are fixed numbers or a pair split by volume, so no row needs a formula. The self-test
 * looks requirements up through prog_dla, as a caller would, and hands the outcomes to the shared
 * checks as finished yes-or-no cases.
 */
#include "acoustics_data.h"

namespace orve_data {
namespace {
using enum Measure;

// clang-format off

constexpr Absorber MATERIALY[] = {
    {"Tynk cem.-wap. na murze",        {0.02, 0.02, 0.03, 0.04, 0.05, 0.05}},
    {"Beton surowy",                   {0.01, 0.02, 0.04, 0.06, 0.08, 0.10}},
    {"Beton gladki / malowany",        {0.01, 0.01, 0.02, 0.02, 0.02, 0.05}},
    {"Cegla nietynkowana",             {0.02, 0.02, 0.03, 0.04, 0.05, 0.07}},
    {"Szklo pojedyncze",               {0.18, 0.06, 0.04, 0.03, 0.02, 0.02}},
    {"Szyba zespolona",                {0.10, 0.07, 0.05, 0.03, 0.02, 0.02}},
    {"Drewno / boazeria na legarach",  {0.15, 0.11, 0.10, 0.07, 0.06, 0.07}},
    {"Parkiet na betonie",             {0.04, 0.04, 0.07, 0.06, 0.06, 0.07}},
    {"Wykladzina dywanowa (cienka)",   {0.03, 0.09, 0.25, 0.31, 0.33, 0.44}},
    {"Sufit akust. welna szkl. 40 mm", {0.60, 0.95, 1.00, 1.00, 1.00, 1.00}},
};

// These are areas in m² for one person or seat, not shares of a surface, so they are not bound to
// the range from 0 to 1.
constexpr Absorber OBIEKTY[] = {
    {"Publicznosc [m2/os]",                {0.25, 0.35, 0.42, 0.46, 0.50, 0.50}},
    {"Fotele tapicerowane puste [m2/szt]", {0.49, 0.66, 0.80, 0.88, 0.82, 0.70}},
};

// The name is the lookup key and must match to the letter. Rows with AS state a minimum, the
// others a maximum time in seconds, so a larger number is stricter in one case and looser in the
// other.
constexpr RoomType PROGI[] = {
    // name                               rodzaj  target                      STI   zrodlo
    {"Sala lekcyjna / wykladowa (mowna)", T_STI,  0.6,                        0.6,  "Tabl.1 🟡 (zalec. 0,5)"},
    {"Audytorium / aula / sala rozpraw",  T_STI,  0.6,                        0.6,  "Tabl.1 🟡"},
    {"Sala / hala sportowa",              T,      ByVolume{5000.0, 1.5, 1.8}, none, "Tabl.2"},
    {"Hala basenowa",                     T,      ByVolume{5000.0, 1.8, 2.2}, none, "Tabl.2"},
    {"Zlobek / przedszkole",              T,      0.4,                        none, "Tabl.2"},
    {"Swietlica / jadalnia / stolowka",   T,      0.6,                        none, "Tabl.2"},
    {"Biuro open-space",                  AS,     1.1,                        none, "Tabl.3"},
    {"Call center",                       AS,     1.3,                        none, "Tabl.3"},
    {"Poczekalnia szpitalna",             AS,     0.8,                        none, "Tabl.3 🟡"},
};

// clang-format on
}  // namespace

constexpr AcousticsData acoustics_PL = {.MATERIALY = MATERIALY, .OBIEKTY = OBIEKTY, .PROGI = PROGI};

}  // namespace orve_data

extern "C" int orve_acoustics_data_PL_selftest() {
    using namespace orve_data;
    // Throws on a name that PROGI lacks, so a renamed row stops the test before any result is
    // printed.
    const auto prog = [](std::string_view typ, double V) { return acoustics_PL.prog_dla(typ, V).value(); };
    // The target of this row is a plain number, so the 1000 m³ have no influence on it.
    const Requirement office = prog("Biuro open-space", 1000.0);
    // The volumes lie on both sides of the 5000 m³ limit: 3000 must pick the small value and 8000
    // the large one. Exact comparison works because prog_dla copies these targets without
    // arithmetic.
    const AcousticsCase cases[] = {
        {"sala sport. 3000 m3 -> 1,5 s", prog("Sala / hala sportowa", 3000.0).cel == 1.5},
        {"sala sport. 8000 m3 -> 1,8 s", prog("Sala / hala sportowa", 8000.0).cel == 1.8},
        {"basen 3000 m3 -> 1,8 s", prog("Hala basenowa", 3000.0).cel == 1.8},
        {"open-space -> AS 1,1 pasma(2,4)",
         office.rodzaj == Measure::AS && office.cel == 1.1 && office.pasma == std::pair(2, 4)},
    };
    // The texts go by position: material, object, room. Each %s receives the name of the row.
    return selftest(acoustics_PL, {"α '%s' ma 6 pasm", "obiekt '%s' ma 6 pasm", "prog '%s' -> cel liczbowy"}, cases)
        .printLog();
}
