#include "host/drawing/curves.h"

#include <gtest/gtest.h>

#include <cmath>
#include <numbers>

#include "host/testing.h"

namespace host {
namespace {

constexpr double kPi = std::numbers::pi;

Open<GcDbPolyline> polyline(std::initializer_list<std::pair<GcGePoint2d, double>> vertices, bool closed) {
    auto made = GcDbPolyline::make();
    for (auto& [point, bulge] : vertices) made->addVertexAt(made->numVerts(), point, bulge);
    made->setClosed(closed);
    return made;
}

TEST(Curves, agreeWithClosedFormulas) {
    test::reset();
    struct Case {
        const char* name;
        Open<GcDbCurve> curve;
        double length, area;  // a negative area: none
        GcGePoint3d middle, low, high;
    };
    // At national-grid coordinates, where doubles have six decimals left.
    double e = 7450123.45, n = 5640123.45;
    std::vector<Case> cases;
    cases.push_back({"line", GcDbLine::make({0, 0, 0}, {3, 4, 12}), 13, -1, {1.5, 2, 6}, {0, 0, 0}, {3, 4, 12}});
    cases.push_back({"circle",
                     GcDbCircle::make({e, n, 0}, {0, 0, 1}, 5),
                     10 * kPi,
                     25 * kPi,
                     {e - 5, n, 0},
                     {e - 5, n - 5, 0},
                     {e + 5, n + 5, 0}});
    cases.push_back(
        {"arc over the top", GcDbArc::make({1, 1, 0}, 2, 0, kPi), 2 * kPi, -1, {1, 3, 0}, {-1, 1, 0}, {3, 3, 0}});
    cases.push_back({"arc through angle 0",
                     GcDbArc::make({0, 0, 0}, 2, -kPi / 2, kPi / 2),
                     2 * kPi,
                     -1,
                     {2, 0, 0},
                     {0, -2, 0},
                     {2, 2, 0}});
    cases.push_back({"tilted circle",
                     GcDbCircle::make({1, 2, 3}, {0, 1, 1}, 2),
                     4 * kPi,
                     4 * kPi,
                     {3, 2, 3},
                     {-1, 2 - std::sqrt(2), 3 - std::sqrt(2)},
                     {3, 2 + std::sqrt(2), 3 + std::sqrt(2)}});
    cases.push_back({"open corner",
                     polyline({{{0, 0}, 0}, {{10, 0}, 0}, {{10, 10}, 0}}, false),
                     20,
                     -1,
                     {10, 0, 0},
                     {0, 0, 0},
                     {10, 10, 0}});
    cases.push_back({"square",
                     polyline({{{e, n}, 0}, {{e + 1, n}, 0}, {{e + 1, n + 1}, 0}, {{e, n + 1}, 0}}, true),
                     4,
                     1,
                     {e + 1, n + 1, 0},
                     {e, n, 0},
                     {e + 1, n + 1, 0}});
    cases.push_back({"half circle closed",
                     polyline({{{-5, 0}, 0}, {{5, 0}, 1}}, true),
                     10 + 5 * kPi,
                     12.5 * kPi,
                     {5 * std::cos((5 * kPi - 10) / 10), 5 * std::sin((5 * kPi - 10) / 10), 0},
                     {-5, 0, 0},
                     {5, 5, 0}});
    for (auto& [name, curve, length, area, middle, low, high] : cases) {
        SCOPED_TRACE(name);
        EXPECT_NEAR(*curve->getDistAtParam(*curve->getEndParam()), length, 1e-8);
        EXPECT_NEAR(curve->getArea().status == Gcad::eOk ? *curve->getArea() : -1, area, 1e-7);
        EXPECT_LT(curve->getPointAtDist(length / 2)->distanceTo(middle), 1e-7);
        EXPECT_TRUE(curve->getPointAtDist(length));
        auto box = curve->getGeomExtents();
        EXPECT_LT(box->minPoint().distanceTo(low), 1e-8);
        EXPECT_LT(box->maxPoint().distanceTo(high), 1e-8);
    }
    EXPECT_GT(polyline({{{0, 0}, -1}, {{10, 0}, 0}}, false)->getFirstDeriv(0.5)->x, 0) << "along the curve";
}

// By the formula for two spans of equal length. A point that is given twice bends nothing.
TEST(Curves, runSmoothlyThroughPoints) {
    const double e = 7450000, n = 5640000;
    Object spline{.type = "SPLINE"};
    for (auto point : {GcGePoint3d{e, n, 0}, {e + 1, n + 1, 0}, {e + 1, n + 1, 0}, {e + 2, n, 0}})
        spline.groups.push_back({11, point});
    const auto curve = curveOf(spline);
    const auto& end = curve.pieces.back();
    EXPECT_LT(end.end.distanceTo({e + 2, n, 0}), 1e-8);
    for (auto [share, x, y] : {std::tuple(0.25, 0.5, 0.6875), {0.5, 1.0, 1.0}, {0.75, 1.5, 0.6875}})
        EXPECT_LT(curve.pieceAt(share * end.to)->start.distanceTo({e + x, n + y, 0}), 1e-8) << share;
}

TEST(Curves, areMeasuredAnewForEachObject) {
    test::reset();
    for (double length : {1.0, 5.0}) EXPECT_EQ(*GcDbLine::make({}, {length, 0, 0})->getDistAtParam(1), length);
}

}  // namespace
}  // namespace host
