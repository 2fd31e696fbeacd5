#include "sun_data.h"

namespace orve_data {
namespace {
// clang-format off

constexpr SunData::City MIASTA[] = {
    {"București",   44.43},
    {"Cluj-Napoca", 46.77},
    {"Timișoara",   45.75},
    {"Iași",        47.16},
    {"Constanța",   44.18},
    {"Craiova",     44.32},
    {"Brașov",      45.66},
    {"Galați",      45.45},
    {"Ploiești",    44.94},
    {"Oradea",      47.07},
    {"Sibiu",       45.79},
    {"Arad",        46.19},
    {"Bacău",       46.57},
    {"Baia Mare",   47.66},
    {"Suceava",     47.65},
    {"Târgu Mureș", 46.54},
    {"Pitești",     44.86},
    {"Botoșani",    47.75},
};

// clang-format on
}  // namespace

constexpr SunData sun_RO = {.MIASTA = MIASTA, .DOMYSLNE = "București"};

}  // namespace orve_data
