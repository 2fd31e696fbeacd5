#include "host/table.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "host/classes/opening.h"
#include "host/database.h"
#include "host/drawing/extents.h"
#include "host/drawing/native_table.h"
#include "host/file.h"
#include "host/test_drawing.h"
#include "support/text.h"

namespace host {
namespace {

struct Tables : test::Drawing {
    GcDbDatabase& database = *gcdbWorkingDatabase();

    GcDbObjectId append(GcDbEntity& entity) {
        return *database.getCurrentSpace(GcDb::kForWrite)->appendGcDbEntity(entity);
    }
    static std::vector<std::string> pictures() {
        auto names = gcdbWorkingDatabase()->getBlockTable(GcDb::kForRead)->names();
        std::erase_if(names, [](auto& name) { return !name.starts_with("*T"); });
        return names;
    }
    static std::vector<const Object*> contentOf(std::string_view block) {
        std::vector<const Object*> entities;
        for (auto handle : store().named("BLOCK_RECORD", block)->members) entities.push_back(store().find(handle));
        return entities;
    }
};

TEST_F(Tables, drawTextsAndBlocksClearOfTheirLines) {
    {
        auto blocks = database.getBlockTable(GcDb::kForWrite);
        auto chair = GcDbBlockTableRecord::make();
        chair->setName("Krzeslo");
        chair->setOrigin({900, 0, 0});
        ASSERT_EQ(blocks->add(*chair), Gcad::eOk);
        ASSERT_TRUE(chair->appendGcDbEntity(*GcDbCircle::make({1000, 40, 0}, {0, 0, 1}, 50)));
    }
    auto table = GcDbTable::make();
    table->setSize(3, 3);
    table->setPosition({100, 50, 0});
    table->setTextHeight(2);
    for (int column = 0; column < 3; ++column) table->setColumnWidth(column, 13);
    table->setTextString(0, 1, "Nazwa");
    table->setTextString(1, 1, "Krzesło biurowe (obrotowe) XXXXXXXXXXXXXXXX\nz podłokietnikiem");
    table->setTextString(1, 2, "12,50");
    table->setAlignment(1, 2, GcDb::kMiddleRight);
    auto chair = *database.getBlockTable(GcDb::kForRead)->getObjIdAt("krzeslo");
    table->setBlockTableRecordId(1, 0, chair);
    table->setBlockScale(1, 0, 0.1);
    EXPECT_EQ(table->setTextString(3, 0, ""), Gcad::eBadValue);
    auto handle = append(*table).handle;
    EXPECT_TRUE(pictures().empty());
    table.close();

    ASSERT_EQ(pictures().size(), 1U);
    auto content = contentOf(pictures().front());
    std::string shown;
    for (auto* entity : content) {
        if (entity->type == "LINE") continue;
        if (entity->type == "TEXT") shown += textOf(*entity, 1) + "|";
        auto box = *extents(store(), *entity);
        for (auto* line : content) {
            if (line->type != "LINE") continue;
            auto its = *extents(store(), *line);
            bool apart = its.maxPoint().x < box.minPoint().x || its.minPoint().x > box.maxPoint().x ||
                         its.maxPoint().y < box.minPoint().y || its.minPoint().y > box.maxPoint().y;
            EXPECT_TRUE(apart) << entity->type << " " << textOf(*entity, 1);
        }
    }
    EXPECT_EQ(shown, "Nazwa|Krzesło|biurowe|(obroto|we)|XXXXXX|XXXXXX|XXXX|z|podłoki|etnikie|m|12,50|");

    saveDrawing(home.path() / "a.dxf");
    EXPECT_TRUE(openDrawing(home.path() / "a.dxf").empty());
    auto opened = gcdbOpenObject({store().number, handle}, GcDb::kForRead);
    EXPECT_EQ(opened->className(), "GcDbEntity");
    EXPECT_EQ(opened->cast<GcDbTable>()->textString(1, 2), "12,50");
}

TEST_F(Tables, areRefreshedInPlaceAndUndone) {
    auto table = GcDbTable::make();
    table->setSize(2, 1);
    GcCmColor red;
    red.setRGB(255, 0, 0);
    table->setTextString(1, 0, "a");
    table->setContentColor(1, 0, red);
    auto id = append(*table);
    table.close();
    auto size = [&] { return (*gcdbOpenGcDbEntity(id, GcDb::kForRead))->getGeomExtents()->minPoint().y; };
    EXPECT_EQ(size(), -10);

    store().beginStep("REFRESH");
    {
        auto opened = gcdbOpenGcDbEntity(id, GcDb::kForWrite);
        auto again = opened->cast<GcDbTable>();
        again->setSize(3, 2);
        again->setTextString(1, 0, "b");
        again->setTextString(2, 1, "c");
        EXPECT_EQ(again->textString(1, 0) + again->textString(2, 1), "bc");
        again->setSize(2, 2);
        again->setRowHeight(0, 20);
    }
    store().endStep();
    EXPECT_EQ(size(), -25);
    ASSERT_EQ(pictures().size(), 1U);
    auto content = contentOf(pictures().front());
    auto text = std::ranges::find(content, "TEXT", &Object::type);
    ASSERT_NE(text, content.end());
    EXPECT_EQ(textOf(**text, 1), "b");
    EXPECT_EQ(wholeOf(**text, 420), 0xFF0000);

    store().undo();
    EXPECT_EQ(size(), -10);
    store().beginStep("ERASE");
    (*gcdbOpenObject(id, GcDb::kForWrite))->erase();
    store().endStep();
    EXPECT_TRUE(pictures().empty());
    store().undo();
    EXPECT_EQ(size(), -10);
}

TEST_F(Tables, ofOtherProgramsKeepTheirGroupsUntilTheyAreChanged) {
    std::vector<resbuf> groups{{100, "AcDbEntity"},
                               {92, 8},
                               {8, "0"},
                               {100, "AcDbBlockReference"},
                               {2, "*T7"},
                               {100, "AcDbTable"},
                               {342, "5A"},
                               {343, "5B"},
                               {90, 22},
                               {91, 1},
                               {92, 2},
                               {41, 0.5},
                               {141, 9.0},
                               {142, 30.0},
                               {142, 40.0}};
    for (auto* value : {"0.1250", "Tytuł"})
        groups.insert(groups.end(),
                      {{171, 1}, {175, 2}, {92, 0}, {301, "CELL_VALUE"}, {1, "?"}, {302, value}, {170, 6}});
    auto put = [&](std::vector<resbuf> its) {
        Object object{.type = "ACAD_TABLE", .groups = std::move(its)};
        splitCells(object);
        return store().insert(std::move(object), store().modelSpace()).handle;
    };
    auto picture = newBlock("*T7");
    picture.fromFile = true;
    auto& record = store().insert(std::move(picture), store().table("BLOCK_RECORD").handle);
    store().insert(newEntity("LINE", {{100, "AcDbLine"}, {10, GcGePoint3d{}}, {11, GcGePoint3d{70, 0, 0}}}),
                   record.handle);
    auto first = put(groups), copy = put(groups);
    EXPECT_TRUE(allGroups(*store().find(first)) == groups);
    {
        auto opened = gcdbOpenObject({store().number, first}, GcDb::kForWrite);
        auto table = opened->cast<GcDbTable>();
        EXPECT_EQ(table->getGeomExtents()->maxPoint().x, 70);
        EXPECT_EQ(table->textString(0, 0) + table->textString(0, 1), "0.1250Tytuł");
        EXPECT_EQ(pictures(), std::vector<std::string>{"*T7"});
        std::string longText = support::replaceAll(std::string(600, 'x'), "x", "ł");
        table->setTextString(0, 1, longText);
        auto written = Object{.type = "ACAD_TABLE", .groups = allGroups(table->read())};
        splitCells(written);
        auto pieces = std::ranges::count(written.cells[1], 2, &resbuf::restype);
        EXPECT_EQ(pieces, 2);
        EXPECT_TRUE(makeNew<GcDbTable>(std::move(written))->textString(0, 1) == longText);
    }
    EXPECT_EQ(nameOf(*store().find(copy)), "*T7");
    EXPECT_EQ(pictures(), (std::vector<std::string>{"*T7", "*T1"}));

    groups[9] = {91, 1'000'000};  // a broken file
    auto opened = gcdbOpenObject({store().number, put(groups)}, GcDb::kForWrite);
    EXPECT_EQ(opened->cast<GcDbTable>()->numRows(), 0);
    EXPECT_EQ(opened->cast<GcDbTable>()->setSize(1, 2), Gcad::eWrongKind);
}

}  // namespace
}  // namespace host
