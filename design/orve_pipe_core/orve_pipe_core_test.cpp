#include "orve_pipe_core.h"

#include <gtest/gtest.h>

#include <cmath>

#include "host/geometry.h"

extern "C" int orve_pipe_core_selftest();

namespace orve_pipe_core {
namespace {

TEST(Pipes, passTheirSelfTest) {
    testing::internal::CaptureStdout();
    EXPECT_EQ(orve_pipe_core_selftest(), 0);
    EXPECT_EQ(testing::internal::GetCapturedStdout(), "orve_pipe_core selftest: 38 OK / 0 FAIL\n");
}

// What the outer edge of a bend gains the inner one loses, so that the area is that of the pipe laid straight.
TEST(Pipes, keepTheirWidthRoundBends) {
    for (const Points& trasa : {
             Points{{0, 0}, {50, 0}, {50, 50}, {20, 80}, {20, 120}, {90, 135}},
             Points{{7500014.31, 5500016.74}, {7500019.01, 5500021.82}, {7500037.51, 5500010.31}, {7500036.2, 5500030}},
             Points{{0, 0}, {30, 0}, {5, 21}, {40, 24}},
         }) {
        auto [os, outline, prawa, caps, length] = buduj(trasa, {dlugosc_lamanej(trasa) - 2, 2}, 0.5);
        EXPECT_EQ(os.size(), trasa.size());
        outline.insert(outline.end(), prawa.rbegin(), prawa.rend());
        EXPECT_NEAR(-host::area(outline), length * 0.5, 1e-6);
    }
}

TEST(Pipes, endSquarelyAlsoAtTheRoundingOfNationalCoordinates) {
    const Points trasa{{7500014.31, 5500016.74}, {7500019.01, 5500021.82}, {7500037.51, 5500010.31}};
    const auto pipe = buduj(trasa, {7500019.009999999, 5500021.819999999}, {7500019.859079476, 5500021.291734877}, 0.5);
    ASSERT_EQ(pipe.lewa.size(), 2);
    const auto cap = pipe.lewa[0] - pipe.prawa[0], axis = trasa[2] - trasa[1];
    EXPECT_NEAR(dot(cap, axis) / lengthOf(axis), 0, 1e-4);
}

TEST(Pipes, lieWhereTheirStationsAreWhenTheRouteEndsWhereItBegins) {
    const Points square{{0, 0}, {10, 0}, {10, 10}, {0, 10}, {0, 0}};
    const auto casing = dlugosc_oslony(square, {{-1, 0.3}, {1, 0.3}}, 0.5);
    ASSERT_TRUE(casing);
    EXPECT_NEAR(buduj(square, *casing, 0.5).dlugosc, 0.8, 1e-9);
    EXPECT_NEAR(buduj(square, {0, 40}, 0.5).dlugosc, 40, 1e-9);
}

TEST(Crossings, areFoundExactlyAtABend) {
    const auto found = zakres_przeciecia({{0, 0}, {0.8, 5}, {15, 0.5}}, {{0.6, 6}, {1, 4}});
    ASSERT_TRUE(found);
    EXPECT_NEAR(found->from, std::hypot(0.8, 5), 1e-8);
    EXPECT_NEAR(found->to, found->from, 1e-8);
}

TEST(Routes, joinOnlyWhatTouches) {
    const Points kilometre{{0, 0}, {1000, 0}};
    EXPECT_EQ(sklej_trase({kilometre, {{1000.0005, 0}, {2000, 0}}}).trasa, (Points{{0, 0}, {1000, 0}, {2000, 0}}));
    EXPECT_EQ(sklej_trase({kilometre, {{1000.0005, 0}, {2000, 0}}}, 0).count, 1);
    // Both ends of the route are met: the end comes first, and the ring closes.
    EXPECT_EQ(sklej_trase({{{0, 0}, {5, 0}}, {{0, 0}, {0, 5}, {5, 0}}}).trasa,
              (Points{{0, 0}, {5, 0}, {0, 5}, {0, 0}}));
}

}  // namespace
}  // namespace orve_pipe_core
