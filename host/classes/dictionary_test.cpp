#include "host/dictionary.h"

#include <gtest/gtest.h>

#include "host/classes/opening.h"
#include "host/database.h"
#include "host/entities.h"
#include "host/test_drawing.h"

namespace host {
namespace {

struct Drawing : test::Drawing {
    GcDbDatabase& database = *gcdbWorkingDatabase();

    static GcDbObjectId point() { return draw(GcDbPoint::make({})); }
};
using Dictionaries = Drawing;
using DrawOrder = Drawing;

TEST_F(Dictionaries, groupsKeepTheirNamesAndLivingMembers) {
    auto a = point(), b = point(), c = point();
    auto groups = database.getGroupDictionary(GcDb::kForWrite);
    auto group = GcDbGroup::make("Pikiety", true);
    ASSERT_TRUE(groups->setAt("PIKIETY_1", *group));
    EXPECT_EQ(group->append(std::vector{c, a, b}), Gcad::eOk);
    EXPECT_TRUE(groups->has("pikiety_1"));

    auto second = GcDbGroup::make("", false);
    EXPECT_EQ(groups->setAt("Pikiety_1", *second).status, Gcad::eTaken);
    EXPECT_TRUE(groups->setAt("*", *second));
    EXPECT_EQ(second->append(std::vector{b, c}), Gcad::eOk);
    EXPECT_TRUE(groups->setAt("*", *GcDbGroup::make("", true)));
    EXPECT_TRUE(groups->has("*A1") && groups->has("*A2") && groups->ids().size() == 3);

    (*gcdbOpenObject(a, GcDb::kForWrite))->erase();
    EXPECT_EQ(store().living(handlesOf(group->read(), 340)),
              (std::vector{store().find(c.handle), store().find(b.handle)}));
    group->erase();
    EXPECT_FALSE(groups->has("PIKIETY_1"));
    EXPECT_EQ(test::run("ERASE 0,0\n"), "\nObjects erased: 1.") << "the second one is not selected as a whole";
}

TEST_F(Dictionaries, replaceAnImageTogetherWithWhatShowsIt) {
    auto space = database.getCurrentSpace(GcDb::kForWrite);
    ASSERT_EQ(space->createExtensionDictionary(), Gcad::eOk);
    EXPECT_EQ(space->createExtensionDictionary(), Gcad::eTaken) << "a second one would hide what the first holds";
    auto id = space->extensionDictionary();
    EXPECT_TRUE(space->entities().begin() == space->entities().end());
    auto put = [&] {
        auto dictionary = gcdbOpenObject(id, GcDb::kForWrite);
        auto definition = makeNew<GcDbObject>({.type = "IMAGEDEF", .groups = {{100, "AcDbRasterImageDef"}}});
        return *dictionary->cast<GcDbDictionary>()->setAt("Mapa", *definition);
    };
    auto first = put();
    auto image = makeNew<GcDbEntity>(newEntity("IMAGE", {{100, "AcDbRasterImage"}, {340, handleText(first.handle)}}));
    auto imageId = *space->appendGcDbEntity(*image);
    image.close();

    store().beginStep("TEST");
    auto second = put();
    store().endStep();
    EXPECT_EQ(gcdbOpenObject(first, GcDb::kForRead).status, Gcad::eErased);
    EXPECT_EQ(gcdbOpenObject(imageId, GcDb::kForRead).status, Gcad::eErased);
    store().undo();
    EXPECT_EQ(gcdbOpenObject(second, GcDb::kForRead).status, Gcad::eNotFound);
    EXPECT_TRUE(gcdbOpenObject(imageId, GcDb::kForRead));
    auto dictionary = gcdbOpenObject(id, GcDb::kForRead);
    auto found = dictionary->cast<GcDbDictionary>()->getAt("MAPA", GcDb::kForRead);
    ASSERT_TRUE(found);
    EXPECT_EQ(found->objectId(), first);
}

TEST_F(DrawOrder, movesKeepTheOrderAmongTheMoved) {
    auto a = point(), b = point(), c = point(), d = point();
    auto space = database.getCurrentSpace(GcDb::kForWrite);
    auto spaceId = space->objectId();
    space->createExtensionDictionary();
    auto dictionary = gcdbOpenObject(space->extensionDictionary(), GcDb::kForWrite);
    auto order = GcDbSortentsTable::make();
    order->setBlockId(spaceId);
    ASSERT_TRUE(dictionary->cast<GcDbDictionary>()->setAt("ACAD_SORTENTS", *order));
    const auto orderId = order->objectId();
    (*space).close();

    auto foreign = GcDbObjectId{spaceId.drawing, 1};
    order->moveToTop(std::vector{c, foreign, a});
    order.close();
    EXPECT_EQ(test::drawOrder(spaceId), (std::vector{b, d, a, c}));
    {
        auto again = gcdbOpenObject(orderId, GcDb::kForWrite);
        auto moves = again->cast<GcDbSortentsTable>();
        moves->moveToTop(std::vector{b});
        moves->moveToBottom(std::vector{c, d});
        moves->moveToTop(std::vector{b, a});
    }
    EXPECT_EQ(test::drawOrder(spaceId), (std::vector{d, c, a, b}));
    (*gcdbOpenObject(c, GcDb::kForWrite))->erase();
    auto e = point();
    EXPECT_EQ(test::drawOrder(spaceId), (std::vector{d, a, b, e}));
}

}  // namespace
}  // namespace host
