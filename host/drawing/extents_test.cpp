#include "host/drawing/extents.h"

#include <gtest/gtest.h>

#include <cmath>
#include <functional>
#include <numbers>

#include "host/classes/opening.h"
#include "host/database.h"
#include "host/drawing/picking.h"
#include "host/testing.h"

namespace host {
namespace {

constexpr double kPi = std::numbers::pi;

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
             Case{"mirrored text, written backwards",
                  {.type = "TEXT",
                  .groups = {{100, "AcDbText"}, {10, GcGePoint3d{e, n, 0}}, {40, 2.0}, {1, "ab"}, {71, 2}}},
                  {e - 3, n, 0},
                  {e, n + 2, 0}},
             Case{"paragraph, which hangs from its point",
                  {.type = "MTEXT", .groups = {{10, GcGePoint3d{e, n, 0}}, {40, 2.0}, {1, "ab"}}},
                  {e, n - 2, 0},
                  {e + 3, n, 0}},
             Case{"paragraph: codes are no letters",
                  {.type = "MTEXT",
                  .groups = {{10, GcGePoint3d{e, n, 0}}, {40, 2.0}, {1, "{\\fArial|b0|i0;\\Lab\\l}\\P\\{\\H3x;c"}}},
                  {e, n - 2 - 10.0 / 3, 0},
                  {e + 3, n, 0}},
             Case{"paragraph in a plane turned over, along a direction on the map",
                  {.type = "MTEXT",
                  .groups = {{10, GcGePoint3d{e, n, 0}},
                             {40, 2.0},
                             {1, "ab"},
                             {210, GcGePoint3d{0, 0, -1}},
                             {11, GcGePoint3d{1, 0, 0}}}},
                  {e, n, 0},
                  {e + 3, n + 2, 0}},
             Case{"paragraph in a plane turned over, without a direction",
                  {.type = "MTEXT",
                  .groups = {{10, GcGePoint3d{e, n, 0}}, {40, 2.0}, {1, "ab"}, {210, GcGePoint3d{0, 0, -1}}}},
                  {e, n, 0},
                  {e + 3, n + 2, 0}},
             Case{"paragraph in a narrow column",
                  {.type = "MTEXT", .groups = {{10, GcGePoint3d{e, n, 0}}, {40, 2.0}, {41, 4.0}, {1, "ab cd"}}},
                  {e, n - 2 - 10.0 / 3, 0},
                  {e + 3, n, 0}},
             Case{"paragraph whose word is wider than its column",
                  {.type = "MTEXT", .groups = {{10, GcGePoint3d{e, n, 0}}, {40, 2.0}, {41, 0.1}, {1, "abcd"}}},
                  {e, n - 2, 0},
                  {e + 6, n, 0}},
             Case{"paragraph whose columns repeat its point behind their direction",
                  {.type = "MTEXT",
                  .groups = {{10, GcGePoint3d{e, n, 0}},
                             {40, 2.0},
                             {1, "ab"},
                             {101, "Embedded Object"},
                             {10, GcGePoint3d{1, 0, 0}},
                             {11, GcGePoint3d{e, n, 0}}}},
                  {e, n - 2, 0},
                  {e + 3, n, 0}},
             Case{"leader with a note",
                  {.type = "MULTILEADER",
                  .groups = {{10, GcGePoint3d{e, n, 0}},
                             {41, 2.0},
                             {290, 1},
                             {304, "ab"},
                             {12, GcGePoint3d{e + 1, n + 2, 0}}}},
                  {e, n, 0},
                  {e + 4, n + 2, 0}},
             Case{"leader with the scale of its block",
                  {.type = "MULTILEADER",
                  .groups = {{10, GcGePoint3d{e, n, 0}},
                             {10, GcGePoint3d{e + 3, n + 4, 0}},
                             {301, "}"},
                             {10, GcGePoint3d{1, 1, 1}}}},
                  {e, n, 0},
                  {e + 3, n + 4, 0}},
             Case{"wall of two lines beside its points",
                  {.type = "MLINE",
                  .groups = {{71, 1},
                             {11, GcGePoint3d{e, n, 0}},
                             {13, GcGePoint3d{0, 1, 0}},
                             {74, 2},
                             {41, 0.0},
                             {41, 0.0},
                             {74, 2},
                             {41, -3.0},
                             {41, 0.0},
                             {11, GcGePoint3d{e + 5, n, 0}},
                             {13, GcGePoint3d{0, 1, 0}},
                             {74, 2},
                             {41, 0.0},
                             {41, 0.0},
                             {74, 2},
                             {41, -3.0},
                             {41, 0.0}}},
                  {e, n - 3, 0},
                  {e + 5, n, 0}},
             Case{"polygon whose first point is its height",
                  {.type = "MPOLYGON",
                  .groups = {{10, GcGePoint3d{}},
                             {91, 1},
                             {92, 3},
                             {10, GcGePoint2d{e, n}},
                             {10, GcGePoint2d{e + 3, n + 4}},
                             {76, 1}}},
                  {e, n, 0},
                  {e + 3, n + 4, 0}},
             Case{"cover of a room, in a square around it",
                  {.type = "WIPEOUT",
                  .groups = {{10, GcGePoint3d{e, n, 0}},
                             {11, GcGePoint3d{8, 0, 0}},
                             {12, GcGePoint3d{0, 8, 0}},
                             {13, GcGePoint2d{1, 1}},
                             {280, 1},
                             {71, 2},
                             {14, GcGePoint2d{-0.5, 0.5}},
                             {14, GcGePoint2d{0.5, 0.5}},
                             {14, GcGePoint2d{0.5, 0.25}},
                             {14, GcGePoint2d{-0.5, 0.5}}}},
                  {e, n, 0},
                  {e + 8, n + 2, 0}},
             Case{"line with a thickness",
                  {.type = "LINE", .groups = {{39, 3.0}, {10, GcGePoint3d{e, n, 0}}, {11, GcGePoint3d{e + 1, n, 0}}}},
                  {e, n, 0},
                  {e + 1, n, 3}},
             Case{"attribute of a symbol that is being drawn, without a value, for several lines",
                  {.type = "ATTDEF",
                  .groups = {{100, "AcDbText"},
                             {10, GcGePoint3d{e, n, 0}},
                             {40, 2.0},
                             {1, ""},
                             {100, "AcDbAttributeDefinition"},
                             {2, "ab"},
                             {71, 4}}},
                  {e, n, 0},
                  {e + 3, n + 2, 0}},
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
    for (const auto* type : {"DIMENSION", "ARC_DIMENSION"}) {
        const auto dimension = newEntity(type, {{2, "Okno"}, {10, GcGePoint3d{50, 50, 0}}});
        EXPECT_EQ(extents(store(), dimension)->maxPoint(), (GcGePoint3d{5, 2, 0})) << "its picture lies in place";
        EXPECT_NEAR(distanceTo(store(), dimension, {3, 1}), 0, 1e-9);
        const auto copy = newEntity(type, {{2, "Okno"}, {12, GcGePoint3d{100, 0, 0}}});
        EXPECT_EQ(extents(store(), copy)->maxPoint(), (GcGePoint3d{105, 2, 0}));
        EXPECT_NEAR(distanceTo(store(), copy, {103, 1}), 0, 1e-9);
    }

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
