/*
 * Checks a market's two coordinate columns: each may only take 0 or 1, and the check's text shows
 * heading and number.
 */
#include "boundary_data.h"

#include "support/format.h"

namespace orve_data {

support::SelfTest selftest(const BoundaryData& data) {
    support::SelfTest test{.mark = "zły wpis "};
    test.settled(1);  // there are two columns
    for (const auto& [heading, coordinate] : data.KOL_WSPOLRZEDNE)
        test.check(coordinate == 0 || coordinate == 1, support::fill("(%r, %r)", heading, coordinate));
    return test;
}

}  // namespace orve_data
