#pragma once

#include "support/selftest.h"
#include "tables.h"

// How a market writes the height at a level mark, in metres above or below the reference level.
namespace orve_data {

struct LevelsData {
    struct Format {
        int miejsca;                 // decimal places
        std::string_view separator;  // decimal mark
        double prog_zero;            // anything smaller is the reference level
        std::string_view zero;       // how that one is written
        std::string_view znak_plus, znak_minus;
    };

    Market RYNEK;
    std::string_view NORMA;  // the standard, to be cited
    Format FORMAT;
};

extern const LevelsData levels_PL, levels_DE, levels_RO;
inline const LevelsData& levels(Market market) { return byMarket(market, levels_PL, levels_DE, levels_RO); }

support::SelfTest selftest(const LevelsData&);

}  // namespace orve_data
