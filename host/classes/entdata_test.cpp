#include "host/entdata.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>

#include "host/classes/opening.h"
#include "host/database.h"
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
    auto made = newBlock("*U1");
    putGroup(made.parts.front(), {}, {70, 1 | 2});  // anonymous, with attributes
    store().insert(std::move(made), store().table("BLOCK_RECORD").handle);
    auto block = gcdbWorkingDatabase()->getBlockTable(GcDb::kForRead)->getAt("*u1", GcDb::kForWrite);
    auto reference = GcDbBlockReference::make({}, block->objectId());
    ASSERT_TRUE(gcdbWorkingDatabase()->getCurrentSpace(GcDb::kForWrite)->appendGcDbEntity(*reference));

    EXPECT_EQ(block->setName("Okno"), Gcad::eOk);
    EXPECT_EQ(nameOf(reference->read()), "Okno");
    auto later = GcDbBlockReference::make({}, block->objectId());
    ASSERT_TRUE(gcdbWorkingDatabase()->getCurrentSpace(GcDb::kForWrite)->appendGcDbEntity(*later));
    for (auto* name : {"Drzwi", "Okno"}) {
        EXPECT_EQ(block->setName(name), Gcad::eOk);
        EXPECT_EQ(nameOf(reference->read()), name);
        EXPECT_EQ(nameOf(later->read()), name);
    }
    EXPECT_EQ(wholeOf(block->read().parts.front(), 70), 2) << "others throw away what is called anonymous";
}

TEST(EntityData, letsAReferenceShowAnotherBlock) {
    test::reset();
    auto& blocks = store().table("BLOCK_RECORD");
    const auto frame = idOf(store().insert(newBlock("Rama"), blocks.handle));
    const auto window = idOf(store().insert(newBlock("Okno"), blocks.handle));
    const auto append = [](GcDbObjectId space, const Open<GcDbEntity>& entity) {
        const auto id =
            *gcdbOpenObject(space, GcDb::kForWrite)->cast<GcDbBlockTableRecord>()->appendGcDbEntity(*entity);
        return gds_name{id.drawing, id.handle};
    };
    const auto model = gcdbWorkingDatabase()->currentSpaceId();
    const auto reference = append(model, GcDbBlockReference::make({}, frame));
    const auto inside = append(window, GcDbBlockReference::make({}, frame));
    const auto point = append(model, GcDbPoint::make({}));

    // What is wanted for a group of an entity, and the answer.
    const auto change = [](gds_name name, int code, const resbuf& value) {
        auto list = gcdbEntGet(name).value();
        *std::ranges::find(list, code, &resbuf::restype) = value;
        return gcdbEntMod(list);
    };
    EXPECT_EQ(change(reference, 2, {2, "OKNO"}), RTNORM);
    EXPECT_EQ(change(reference, 2, {2, "Drzwi"}), RTFAIL) << "there is no such block";
    EXPECT_EQ(change(reference, 10, {10, GcGePoint3d{1, 0, 0}}), RTFAIL) << "only the block may change";
    EXPECT_EQ(change(inside, 2, {2, "Okno"}), RTFAIL) << "the block would contain itself";
    EXPECT_THROW(append(window, GcDbBlockReference::make({}, window)), HostError) << "the same for a new reference";
    EXPECT_EQ(change(point, 8, {8, "0"}), RTFAIL) << "it shows no block";
    EXPECT_EQ(gcdbEntMod({}), RTFAIL);
    gcdbWorkingDatabase()->getLayerTable(GcDb::kForRead)->getAt("0", GcDb::kForWrite)->setIsLocked(true);
    EXPECT_EQ(change(reference, 2, {2, "Rama"}), RTFAIL) << "its layer is locked";
    EXPECT_EQ(nameOf(*living({reference.drawing, reference.handle})), "Okno");
}

TEST(EntityData, namesTheDefinitionOfADynamicBlock) {
    test::reset();
    const auto blocks = store().table("BLOCK_RECORD").handle;
    const auto door = idOf(store().insert(newBlock("Drzwi"), blocks));
    auto variant = newBlock("*U1");
    variant.xdata = {{"AcDbBlockRepBTag", {{1070, 1}, {1005, handleText(door.handle)}}}};
    const auto shown = idOf(store().insert(std::move(variant), blocks));
    for (auto& [block, isDynamic] : {std::pair(door, false), std::pair(shown, true)}) {
        const GcDbDynBlockReference reference(*gcdbWorkingDatabase()
                                                   ->getCurrentSpace(GcDb::kForWrite)
                                                   ->appendGcDbEntity(*GcDbBlockReference::make({}, block)));
        EXPECT_EQ(reference.isDynamicBlock(), isDynamic);
        EXPECT_EQ(reference.dynamicBlockTableRecord(), isDynamic ? door : GcDbObjectId{});
    }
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
