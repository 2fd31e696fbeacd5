#include "host/drawing/picking.h"

#include <gtest/gtest.h>

#include "host/classes/opening.h"
#include "host/database.h"
#include "host/testing.h"

namespace host {
namespace {

TEST(Picks, findCirclesAtTheirCentreButNotBesideIt) {
    test::reset();
    const auto manhole = GcDbCircle::make({7450123, 5640123, 0}, {0, 0, 1}, 5);
    EXPECT_EQ(distanceTo(store(), manhole->read(), {7450123.1, 5640123}, 0.5), 0.5);
    EXPECT_NEAR(distanceTo(store(), manhole->read(), {7450124, 5640123}, 0.5), 4, 0.001);
}

TEST(Picks, findHatchesInTheirAreaButNotOnIslands) {
    test::reset();
    GcDbExtents window;
    window.addPoint({2.4, 2.4, 0});
    window.addPoint({2.6, 2.6, 0});
    for (const auto* type : {"HATCH", "MPOLYGON"}) {
        SCOPED_TRACE(type);
        const auto hatch = newEntity(type, {{91, 2},
                                            {92, 2},
                                            {10, GcGePoint2d{0, 0}},
                                            {10, GcGePoint2d{9, 0}},
                                            {10, GcGePoint2d{0, 9}},
                                            {92, 2},
                                            {10, GcGePoint2d{2, 2}},
                                            {10, GcGePoint2d{4, 2}},
                                            {10, GcGePoint2d{2, 4}},
                                            {75, 0}});
        EXPECT_EQ(distanceTo(store(), hatch, {1, 1}, 0.1), 0.1);
        EXPECT_EQ(distanceTo(store(), hatch, {9, 0}, 0.1), 0.1) << "the line around it is nearer";
        EXPECT_NEAR(distanceTo(store(), hatch, {2.5, 2.5}, 0.1), 0.5, 1e-9);
        EXPECT_FALSE(touches(store(), hatch, window));
    }
}

TEST(Picks, findSymbolsThatAreDrawnBesideTheirPointAndBendsBetweenTheirChords) {
    test::reset();
    auto block = GcDbBlockTableRecord::make();
    block->setName("Label");
    ASSERT_EQ(gcdbWorkingDatabase()->getBlockTable(GcDb::kForWrite)->add(*block), Gcad::eOk);
    ASSERT_TRUE(block->appendGcDbEntity(*GcDbLine::make({50, 50, 0}, {60, 50, 0})));
    auto label = GcDbBlockReference::make({7450123, 5640123, 0}, block->objectId());
    auto space = gcdbWorkingDatabase()->getCurrentSpace(GcDb::kForWrite);
    ASSERT_TRUE(space->appendGcDbEntity(*label));
    ASSERT_TRUE(space->appendGcDbEntity(*GcDbCircle::make({7450223, 5640123, 0}, {0, 0, 1}, 5)));
    space.value.close();
    label.close();
    EXPECT_NE(test::run("LIST 7450123,5640123\n").find("INSERT"), std::string::npos);
    EXPECT_NE(test::run("LIST 7450227.6473,5640124.8447\n").find("CIRCLE"), std::string::npos);
}

}  // namespace
}  // namespace host
