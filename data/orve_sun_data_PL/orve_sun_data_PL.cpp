#include "sun_data.h"

namespace orve_data {
namespace {
// clang-format off

constexpr SunData::City MIASTA[] = {
    {"Białystok",           53.13},
    {"Bydgoszcz",           53.12},
    {"Gdańsk",              54.35},
    {"Gorzów Wielkopolski", 52.73},
    {"Katowice",            50.26},
    {"Kielce",              50.87},
    {"Kraków",              50.06},
    {"Lublin",              51.25},
    {"Łódź",                51.77},
    {"Olsztyn",             53.78},
    {"Opole",               50.67},
    {"Poznań",              52.41},
    {"Rzeszów",             50.04},
    {"Szczecin",            53.43},
    {"Toruń",               53.01},
    {"Warszawa",            52.23},
    {"Wrocław",             51.11},
    {"Zielona Góra",        51.94},
};

// clang-format on
}  // namespace

constexpr SunData sun_PL = {.MIASTA = MIASTA, .DOMYSLNE = "Kraków"};

}  // namespace orve_data
