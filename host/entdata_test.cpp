#include "host/entdata.h"

#include <gtest/gtest.h>

#include <cmath>

#include "host/database.h"
#include "host/store.h"
#include "host/testing.h"

namespace host {
namespace {

TEST(EntityData, isTheSameForNewAndForOpenedObjects) {
    test::reset();
    auto space = gcdbWorkingDatabase()->getCurrentSpace(GcDb::kForWrite);
    auto id = *space->appendGcDbEntity(*GcDbPoint::make({1, 2, 3}));
    auto name = gcdbHandEnt("100");
    ASSERT_TRUE(name);
    EXPECT_EQ(*gcdbGetObjectId(*name), id);

    std::vector<resbuf> expected{{0, "POINT"}, {5, "100"},         {330, space->getGcDbHandle()}, {100, "AcDbEntity"},
                                 {8, "0"},     {100, "AcDbPoint"}, {10, GcGePoint3d{1, 2, 3}}};
    EXPECT_EQ(gcdbEntGet(*name), expected);
    test::treatAsOpened(true);
    EXPECT_EQ(gcdbEntGet(*name), expected);

    (*gcdbOpenObject(id, GcDb::kForWrite))->erase();
    EXPECT_FALSE(gcdbEntGet(*name));
    EXPECT_FALSE(gcdbGetObjectId(*name));
    for (auto rubbish : {"100", "", "0", "ZZ", "-1", "1234567890123456789012345678901234567890"})
        EXPECT_FALSE(gcdbHandEnt(rubbish)) << rubbish;
}

TEST(EntityData, showsTheNewNameOfABlock) {
    test::reset();
    store().insert(newBlock("*U1"), store().table("BLOCK_RECORD").handle);
    auto block = gcdbWorkingDatabase()->getBlockTable(GcDb::kForRead)->getAt("*u1", GcDb::kForWrite);
    auto reference = GcDbBlockReference::make({}, block->objectId());
    ASSERT_TRUE(gcdbWorkingDatabase()->getCurrentSpace(GcDb::kForWrite)->appendGcDbEntity(*reference));

    EXPECT_EQ(block->setName("Okno"), Gcad::eOk);
    EXPECT_EQ(textOf(reference->read(), 2), "Okno");
    EXPECT_EQ(wholeOf(block->read().parts.front(), 70), 0) << "others throw away what is called anonymous";
}

TEST(EntityData, refusesNumbersThatNoFileCanHold) {
    test::reset();
    auto polyline = GcDbPolyline::make();
    ASSERT_TRUE(gcdbWorkingDatabase()->getCurrentSpace(GcDb::kForWrite)->appendGcDbEntity(*polyline));
    EXPECT_EQ(polyline->addVertexAt(0, {NAN, 0}), Gcad::eBadValue);
    EXPECT_EQ(polyline->setXData(std::vector<resbuf>{{1001, "ORVE"}, {1040, INFINITY}}), Gcad::eBadValue);
}

}  // namespace
}  // namespace host
