#include "host/drawing/curves.h"

#include <gtest/gtest.h>

#include <cmath>
#include <functional>
#include <numbers>

#include "host/classes/opening.h"
#include "host/database.h"
#include "host/drawing/extents.h"
#include "host/drawing/picking.h"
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

TEST(Curves, areMeasuredAnewForEachObject) {
    test::reset();
    for (double length : {1.0, 5.0}) EXPECT_EQ(*GcDbLine::make({}, {length, 0, 0})->getDistAtParam(1), length);
}

TEST(Extents, ofEntitiesThatOnlyFilesBring) {
    test::reset();
    double e = 7450123, n = 5640123;
    auto vertex = [](GcGePoint3d point, int flags) {
        return Object{.type = "VERTEX", .groups = {{10, point}, {70, flags}}};
    };
    struct Case {
        const char* name;
        Object entity;
        GcGePoint3d low, high;
    };
    for (auto& [name, entity, low, high] : {
             Case{"3D polyline: its own point is none",
                  {.type = "POLYLINE",
                  .groups = {{10, GcGePoint3d{}}, {70, 8}},
                  .parts = {vertex({e, n, 5}, 32), vertex({e + 3, n + 4, 7}, 32)}},
                  {e, n, 5},
                  {e + 3, n + 4, 7}},
             Case{"mesh: its faces are no points",
                  {.type = "POLYLINE",
                  .groups = {{70, 64}},
                  .parts = {vertex({e, n, 0}, 192), vertex({e + 1, n + 1, 0}, 192), vertex({}, 128)}},
                  {e, n, 0},
                  {e + 1, n + 1, 0}},
             Case{"fitted curve: its frame is no part of it",
                  {.type = "POLYLINE",
                  .groups = {{70, 4}},
                  .parts = {vertex({e, n, 0}, 8), vertex({}, 16), vertex({e + 3, n + 4, 0}, 8)}},
                  {e, n, 0},
                  {e + 3, n + 4, 0}},
             Case{"paragraph, which hangs from its point",
                  {.type = "MTEXT", .groups = {{10, GcGePoint3d{e, n, 0}}, {40, 2.0}, {1, "ab"}}},
                  {e, n - 2, 0},
                  {e + 3, n, 0}},
             Case{"line with a thickness",
                  {.type = "LINE", .groups = {{39, 3.0}, {10, GcGePoint3d{e, n, 0}}, {11, GcGePoint3d{e + 1, n, 0}}}},
                  {e, n, 0},
                  {e + 1, n, 3}},
             Case{"arc that turns for ever",
                  {.type = "ARC", .groups = {{10, GcGePoint3d{e, n, 0}}, {40, 0.0}, {50, 1e300}, {51, 0.0}}},
                  {e, n, 0},
                  {e, n, 0}},
             Case{"hatch of a circle, as two arcs of a polyline",
                  {.type = "HATCH",
                  .groups = {{10, GcGePoint3d{}},
                             {91, 1},
                             {92, 2},
                             {10, GcGePoint2d{e, n}},
                             {42, 1.0},
                             {10, GcGePoint2d{e + 4, n}},
                             {42, 1.0},
                             {75, 0},
                             {10, GcGePoint2d{}}}},
                  {e, n - 2, 0},
                  {e + 4, n + 2, 0}},
             Case{"hatch of the upper half of a circle, in a mirrored plane, clockwise",
                  {.type = "HATCH",
                  .groups = {{10, GcGePoint3d{}},
                             {210, GcGePoint3d{0, 0, -1}},
                             {91, 1},
                             {92, 1},
                             {72, 2},
                             {10, GcGePoint2d{-e, n}},
                             {40, 2.0},
                             {50, 180.0},
                             {51, 360.0},
                             {73, 0},
                             {72, 1},
                             {10, GcGePoint2d{2 - e, n}},
                             {11, GcGePoint2d{-2 - e, n}},
                             {75, 0}}},
                  {e - 2, n, 0},
                  {e + 2, n + 2, 0}},
         }) {
        SCOPED_TRACE(name);
        auto box = extents(store(), entity);
        ASSERT_TRUE(box);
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
        store().insert(newEntity("ATTDEF", {{10, GcGePoint3d{900, 0, 0}}, {1, "nr"}}), id.handle);  // only a pattern
    }
    const auto dimension = newEntity("DIMENSION", {{2, "Okno"}, {10, GcGePoint3d{50, 50, 0}}});
    EXPECT_EQ(extents(store(), dimension)->maxPoint(), (GcGePoint3d{5, 2, 0})) << "its picture lies in place";
    EXPECT_NEAR(distanceTo(store(), dimension, {3, 1}), 0, 1e-9);

    store().insert(newBlock("*T1"), store().table("BLOCK_RECORD").handle);
    const auto table = newEntity("ACAD_TABLE", {{2, "*T1"}, {10, GcGePoint3d{50, 50, 0}}});
    EXPECT_EQ(distanceTo(store(), table, {50, 50}), 0) << "without a picture";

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

    auto& array = *store().find(reference->objectId().handle);  // of three columns and two rows
    for (auto& group : std::vector<resbuf>{{70, 3}, {71, 2}, {44, 10.0}, {45, 5.0}}) putGroup(array, {}, group);
    store().change(array);
    EXPECT_LT(reference->getGeomExtents()->minPoint().distanceTo({91, 100, 0}), 1e-9);
    EXPECT_LT(reference->getGeomExtents()->maxPoint().distanceTo({100, 128, 0}), 1e-9);
    EXPECT_NEAR(distanceTo(store(), array, {93, 124}), 0, 1e-9);
    putGroup(array, {}, {71, 100'000'000});
    EXPECT_NEAR(distanceTo(store(), array, {96, 109}), 4, 1e-9) << "of so many, only the box around all counts";
    for (const int code : {70, 71}) dropGroup(array, {}, code);

    reference->setRotation(kPi / 4);  // its box is wider than what it draws
    GcDbExtents window;
    window.addPoint({99, 99, 0});
    window.addPoint({103, 109, 0});
    EXPECT_TRUE(isWithin(store(), reference->read(), window));
    reference->setNormal({0, 0, -1});
    EXPECT_EQ(reference->position(), (GcGePoint3d{100, 100, 0}));
}

TEST(Extents, areMeasuredAtAnySize) {
    test::reset();
    const auto define = [](const std::string& name, int count, const std::function<Object(int)>& make) {
        auto block = GcDbBlockTableRecord::make();
        block->setName(name);
        EXPECT_EQ(gcdbWorkingDatabase()->getBlockTable(GcDb::kForWrite)->add(*block), Gcad::eOk);
        for (int i = 0; i < count; ++i) store().insert(make(i), block->objectId().handle);
        return newEntity("INSERT", {{100, "AcDbBlockReference"}, {2, name}, {10, GcGePoint3d{}}});
    };
    const auto map = define("Map", 60'000, [](int i) {
        return GcDbLine::make({10.0 * i, 0, 0}, {10.0 * i, 8, 0})->read();
    });
    EXPECT_NEAR(distanceTo(store(), map, {301, 4}), 1, 1e-9);

    auto inEachOther = map;
    for (const std::string name : {"A", "B", "C", "D", "E", "F", "G", "H", "I", "J"})
        inEachOther = define(name, 10, [&](int) { return inEachOther; });
    EXPECT_NEAR(distanceTo(store(), inEachOther, {301, 4}), 1, 1e-9);

    auto array = define("Empty", 0, {});
    for (const int code : {70, 71}) putGroup(array, {}, {code, 2'000'000'000});
    EXPECT_EQ(distanceTo(store(), array, {}), HUGE_VAL);

    const auto bend = newEntity("ARC", {{10, GcGePoint3d{}}, {40, 1000.0}, {50, 0.0}, {51, 90.0}});
    EXPECT_NEAR(distanceTo(store(), bend, {600, 800}), 0, 0.001) << "of two kerbs the other one would be picked";
}

}  // namespace
}  // namespace host
