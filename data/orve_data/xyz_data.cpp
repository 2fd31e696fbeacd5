#include "xyz_data.h"

namespace orve_data {

support::SelfTest selftest(const XyzData& data) {
    support::SelfTest test{.mark = "naruszone: "};
    // A row holds the parameters of a grid, its name and its place in the order, and says whether it is exempt.
    const bool exemptions = std::ranges::any_of(data.UKLADY, &Grid::zone_exempt);
    test.settled(data.UKLADY.size() + (exemptions ? 3 : 2));
    test.check(data.KRAJ_LAT.min < data.KRAJ_LAT.max, "KRAJ_LAT rosnące");
    test.check(data.KRAJ_LON.min < data.KRAJ_LON.max, "KRAJ_LON rosnące");
    return test;
}

}  // namespace orve_data
