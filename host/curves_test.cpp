#include "host/curves.h"

#include <gtest/gtest.h>

#include <cmath>
#include <functional>
#include <numbers>

#include "host/database.h"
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
}

TEST(Extents, ofReferencesFollowTurnScaleAndBase) {
    test::reset();
    auto* drawing = gcdbWorkingDatabase();
    GcDbObjectId id;
    {
        auto blocks = drawing->getBlockTable(GcDb::kForWrite);
        auto block = GcDbBlockTableRecord::make();
        block->setName("Okno");
        block->setOrigin({1, 0, 0});
        ASSERT_EQ(blocks->add(*block), Gcad::eOk);
        auto line = GcDbLine::make({1, 0, 0}, {5, 2, 0});
        ASSERT_TRUE(block->appendGcDbEntity(*line));
        id = block->objectId();
    }
    auto reference = GcDbBlockReference::make({100, 100, 0}, id);
    reference->setScaleFactors(GcGeScale3d(2));
    reference->setRotation(kPi / 2);
    auto space = drawing->getCurrentSpace(GcDb::kForWrite);
    ASSERT_TRUE(space->appendGcDbEntity(*reference));
    auto box = reference->getGeomExtents();
    EXPECT_LT(box->minPoint().distanceTo({96, 100, 0}), 1e-9);
    EXPECT_LT(box->maxPoint().distanceTo({100, 108, 0}), 1e-9);
    EXPECT_NEAR(distanceTo(store(), reference->read(), {98, 104}), 0, 1e-9);
    EXPECT_NEAR(distanceTo(store(), reference->read(), {96, 109}), 1, 1e-9);
    reference->setNormal({0, 0, -1});
    EXPECT_EQ(reference->position(), (GcGePoint3d{100, 100, 0}));
}

}  // namespace
}  // namespace host
