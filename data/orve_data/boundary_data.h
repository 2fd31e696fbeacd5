#pragma once

#include <array>

#include "support/selftest.h"
#include "tables.h"

// How a market heads its lists of boundary points.
namespace orve_data {

struct BoundaryData {
    struct Column {
        std::string_view heading;
        int coordinate;  // 0: easting, the drawing's x; 1: northing, its y
    };

    Market RYNEK;
    std::array<Column, 2> KOL_WSPOLRZEDNE;
    std::string_view PODSTAWA;  // legal basis, grid and order of the axes, to be cited
};

extern const BoundaryData boundary_PL, boundary_DE, boundary_RO;
inline const BoundaryData& boundary(Market market) { return byMarket(market, boundary_PL, boundary_DE, boundary_RO); }

support::SelfTest selftest(const BoundaryData&);

}  // namespace orve_data
