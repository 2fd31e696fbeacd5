#include "orve_geo_core.h"

#include <gtest/gtest.h>

#include <limits>
#include <random>

namespace orve_geo_core {
namespace {

constexpr double E = 7500000, N = 5600000;  // surveys lie in the national grid

TEST(Terrain, HeightsLieOnTheTrianglesOfDelaunay) {
    std::vector<GcGePoint3d> survey;
    for (const auto& [x, y, z] : {GcGePoint3d{0, 0, 101.2},
                                  {12, 3, 102.9},
                                  {25, -2, 100.4},
                                  {31, 11, 104.1},
                                  {20, 17, 103.3},
                                  {7, 14, 99.8},
                                  {14, 9, 105.6},
                                  {-4, 8, 100.9},
                                  {0, 0, 77}})
        survey.push_back({E + x, N + y, z});
    survey.push_back({E, N + 1, std::numeric_limits<double>::quiet_NaN()});
    const auto tin = delaunay(survey);
    EXPECT_EQ(tin.punkty.size(), 8);

    struct Case {
        double x, y;
        std::optional<double> height;  // as SciPy has them
    };
    for (const auto& [x, y, height] : {Case{5, 5, 101.176190},
                                       {13, 6, 104.25},
                                       {20, 5, 103.451675},
                                       {24, 12, 104.275},
                                       {10, 14, 101.017442},
                                       {0, 7, 100.71875},
                                       {0, 0, 101.2},
                                       {-4, 0, {}},
                                       {28, 14, {}}}) {
        const double found = interp_z(tin, {E + x, N + y}).value_or(0);
        EXPECT_NEAR(found, height.value_or(0), 1e-6) << x << ' ' << y;
    }
}

// Posts along a road that runs aslant: many of them on one line or on one circle, and thin triangles at the border.
TEST(Terrain, ASurveyHasNoHolesUpToItsBorder) {
    const auto onRoad = [](double along, double aside) {
        return GcGePoint2d{E + 0.8 * along - 0.6 * aside, N + 0.6 * along + 0.8 * aside};
    };
    const auto height = [](GcGePoint2d p) { return 200 + 0.02 * (p.x - E) - 0.05 * (p.y - N); };
    std::vector<GcGePoint3d> survey;
    for (int along = 0; along <= 2000; along += 20)
        for (const double aside : {-12.0, -3.5, 0.0, 3.5, 12.0}) {
            const auto post = onRoad(along, aside);
            survey.push_back({post.x, post.y, height(post)});
        }
    const auto tin = delaunay(survey);
    std::mt19937 random(1);
    std::uniform_real_distribution<double> along(0, 2000), aside(-12, 12);
    for (int i = 0; i < 10000; ++i) {
        const auto place = onRoad(along(random), i % 4 ? aside(random) : 12);
        EXPECT_NEAR(interp_z(tin, place).value_or(0), height(place), 1e-6);
    }
    EXPECT_FALSE(interp_z(tin, onRoad(1000, 12.01)));
}

TEST(Terrain, WithoutTrianglesThereAreNoHeights) {
    for (const auto& survey : {std::vector<GcGePoint3d>{}, {{1, 1, 5}}, {{1, 1, 5}, {2, 2, 5}, {3, 3, 5}}})
        EXPECT_FALSE(interp_z(delaunay(survey), {1, 1}));
}

}  // namespace
}  // namespace orve_geo_core
