#include "sun_data.h"

namespace orve_data {
namespace {
// clang-format off

constexpr SunData::City MIASTA[] = {
    {"Berlin",            52.52},
    {"Hamburg",           53.55},
    {"München",           48.14},
    {"Köln",              50.94},
    {"Frankfurt am Main", 50.11},
    {"Stuttgart",         48.78},
    {"Düsseldorf",        51.23},
    {"Leipzig",           51.34},
    {"Dortmund",          51.51},
    {"Bremen",            53.08},
    {"Dresden",           51.05},
    {"Hannover",          52.37},
    {"Nürnberg",          49.45},
    {"Kiel",              54.32},
    {"Mainz",             50.00},
    {"Saarbrücken",       49.24},
    {"Erfurt",            50.98},
    {"Magdeburg",         52.13},
    {"Schwerin",          53.63},
    {"Rostock",           54.09},
};

// clang-format on
}  // namespace

constexpr SunData sun_DE = {.MIASTA = MIASTA, .DOMYSLNE = "Berlin"};

}  // namespace orve_data
