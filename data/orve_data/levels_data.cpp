#include "levels_data.h"

namespace orve_data {

support::SelfTest selftest(const LevelsData& data) {
    support::SelfTest test{.mark = ""};
    test.settled(6);  // no entry of FORMAT can be missing
    test.check(data.FORMAT.miejsca >= 0, "miejsca nie jest int>=0");
    test.check(data.FORMAT.prog_zero > 0, "prog_zero <= 0");
    return test;
}

}  // namespace orve_data
