#include "orve_roof_core.h"

#include <gtest/gtest.h>

#include <limits>

#include "check.h"
#include "host/geometry.h"
#include "support/error.h"
#include "support/selftest.h"

extern "C" int orve_roof_core_selftest();

namespace orve_roof_core {
namespace {

double length(const Segments& segments) {
    double sum = 0;
    for (const auto& [a, b] : segments) sum += distance(a, b);
    return sum;
}

TEST(Roof, SelfTestPasses) { EXPECT_EQ(orve_roof_core_selftest(), 0); }

// The lengths are those of CGAL's straight skeleton.
TEST(Roof, EveryLineIsThereWhereverTheHouseStands) {
    const struct {
        const char* name;
        Outline outline;
        double length;
    } houses[] = {
        // clang-format off
        {"T", {{0, 0}, {12, 0}, {12, 4}, {8, 4}, {8, 10}, {4, 10}, {4, 4}, {0, 4}}, 36.627417},
        {"cross", {{2, 0}, {4, 0}, {4, 2}, {6, 2}, {6, 4}, {4, 4}, {4, 6}, {2, 6}, {2, 4}, {0, 4}, {0, 2}, {2, 2}},
         24.970563},
        {"comb", {{0, 0}, {12, 0}, {12, 3}, {10, 3}, {10, 8}, {8, 8}, {8, 3}, {6, 3}, {6, 8}, {4, 8}, {4, 3}, {2, 3},
                  {2, 8}, {0, 8}}, 47.627417},
        {"two wings", {{0, 0}, {10, 0}, {10, 4}, {20, 4}, {20, 0}, {30, 0}, {30, 10}, {20, 10}, {20, 6}, {10, 6},
                       {10, 10}, {0, 10}}, 82.225397},
        {"corridor", {{0, 0}, {10, 0}, {10, 10}, {0, 10}, {0, 4}, {2, 4}, {2, 8}, {8, 8}, {8, 2}, {0, 2}}, 42.142136},
        {"bay", {{0, 0}, {12, 0}, {12, 5}, {10, 7}, {8, 7}, {8, 10}, {7, 11}, {5, 11}, {4, 10}, {4, 7}, {0, 7}},
         46.737917},
        {"notch", {{0, 0}, {10, 0}, {10, 10}, {5, 3}, {0, 10}}, 30.454138},
        {"tips that meet", {{0, 0}, {4, 5}, {6, 1}, {9, 6}, {14, 0}, {9, -6}, {6, -1}, {4, -5}}, 38.093245},
        {"star", {{0, 0}, {10, 4}, {20, 0}, {11, 6}, {14, 20}, {9, 7}, {1, 14}, {7, 5.5}}, 56.676868},
        {"thin wall", {{0, 0}, {20, 0}, {20, 0.01}, {10, 0.01}, {10, 8}, {0, 8}}, 34.641559},
        {"square with a spike", {{0, 0}, {10, 0}, {10, 5}, {15, 5}, {10, 5}, {10, 10}, {0, 10}}, 28.284271},
        // clang-format on
    };
    for (const auto& [name, outline, expected] : houses) {
        Outline turned;  // and at the coordinates of a national grid
        for (const auto p : outline)
            turned.push_back({5600000.12 + 0.6 * p.x - 0.8 * p.y, 7500000.34 + 0.8 * p.x + 0.6 * p.y});
        for (const auto& place : {outline, turned}) {
            const auto roof = straight_skeleton(place);
            EXPECT_TRUE(roof.ok) << name;
            EXPECT_NEAR(length(roof.ridges), expected, 1e-5) << name;
            EXPECT_TRUE(waliduj_szkielet(place, roof.ridges).ok) << name;
        }
    }
}

TEST(Roof, WhatIsNotWholeIsNotOk) {
    for (const Outline& crossing :
         {Outline{{0, 0}, {10, 10}, {10, 0}, {0, 10}}, {{0, 0}, {10, 0}, {10, 10}, {4, 10}, {4, -3}, {0, -3}}})
        EXPECT_FALSE(straight_skeleton(crossing).ok);
    const double none = std::numeric_limits<double>::quiet_NaN();
    EXPECT_FALSE(waliduj_szkielet({{0, 0}, {10, 0}, {10, 10}, {0, 10}}, {{{5, 5}, {none, 5}}}).ok);
    EXPECT_THROW(ksztalt_szkieletu({{{0, 0}, {5, 5}}}, 0), support::ZeroDivisionError);
}

TEST(Roof, EventsCanBeTold) {
    const support::Restored restored(TRACE);
    TRACE = true;
    testing::internal::CaptureStdout();
    straight_skeleton({{0, 0}, {10, 0}, {10, 4}, {4, 4}, {4, 10}, {0, 10}});
    straight_skeleton({{0, 0}, {1, 0}, {2, 0}});
    const auto told = testing::internal::GetCapturedStdout();
    EXPECT_TRUE(told.starts_with("[skel] t=2.000 ")) << told;
    EXPECT_TRUE(told.ends_with("\n[skel] brak zdarzenia, alive=3\n")) << told;
}

}  // namespace
}  // namespace orve_roof_core
