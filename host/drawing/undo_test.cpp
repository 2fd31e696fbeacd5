#include <gtest/gtest.h>

#include <random>

#include "host/classes/opening.h"
#include "host/database.h"
#include "host/file.h"
#include "host/table.h"
#include "host/testing.h"
#include "host/variables.h"
#include "support/file.h"

namespace host {
namespace {

// Makes, changes, renames or erases something, by chance.
void changeAnything(std::mt19937& random) {
    auto number = [&] { return static_cast<int>(random() % 8); };
    auto word = [&] { return "N" + std::to_string(number()); };
    auto point = [&] { return GcGePoint3d{1.0 * number(), 1.0 * number(), 0}; };
    auto& database = *gcdbWorkingDatabase();
    auto blocks = database.getBlockTable(GcDb::kForWrite);
    auto layers = database.getLayerTable(GcDb::kForWrite);
    auto any = [&](auto& table) {
        auto names = table->names();
        return std::move(table->getAt(names[random() % names.size()], GcDb::kForWrite).value);
    };
    switch (number()) {
        case 0: {
            auto block = GcDbBlockTableRecord::make();
            block->setName(word());
            if (blocks->add(*block) == Gcad::eOk) (void)block->appendGcDbEntity(*GcDbText::make(point(), "a"));
            break;
        }
        case 1: {
            auto shown = any(blocks)->objectId();
            auto reference = GcDbBlockReference::make(point(), shown);  // refused where a block would contain itself
            if (!isFixed(*living(shown))) (void)any(blocks)->appendGcDbEntity(*reference);
            break;
        }
        case 2: any(blocks)->setName(word()); break;
        case 3: any(layers)->setName(word()); break;
        case 4: {
            auto layer = GcDbLayerTableRecord::make();
            layer->setName(word());
            layers->add(*layer);
            gcedSetVar("CLAYER", word());
            break;
        }
        case 5:
            for (auto& entity : any(blocks)->entities(GcDb::kForWrite)) {
                if (number() < 4) entity->erase();
                if (number() < 4) entity->setLayer(word());
                if (auto table = entity->cast<GcDbTable>()) table->setTextString(0, 0, word());
            }
            break;
        case 6: {
            auto table = GcDbTable::make();
            table->setSize(1, 1);
            (void)any(blocks)->appendGcDbEntity(*table);
            break;
        }
        default: (void)any(blocks)->appendGcDbEntity(*GcDbLine::make(point(), point()));
    }
}

// All that a file would hold, but for the next free handle, which never goes back.
std::string content() {
    static const support::TemporaryFolder folder;
    saveDrawing(folder.path() / "a.dxf");
    auto text = support::readFile(folder.path() / "a.dxf");
    const auto seed = text.find("$HANDSEED");
    return text.erase(seed, text.find("\n9\n", seed) - seed);
}

TEST(Undo, bringsBackWhateverCommandsDid) {
    for (unsigned seed = 0; seed < 40; ++seed) {
        test::reset();
        std::mt19937 random(seed);
        std::vector<std::string> before;
        for (int command = 0; command < 12; ++command) {
            before.push_back(content());
            store().beginStep(std::to_string(command));
            for (int i = 0; i < 5; ++i) changeAnything(random);
            store().endStep();
        }
        while (auto command = store().undo()) {
            ASSERT_TRUE(content() == before.at(std::stoul(*command))) << "seed " << seed << ", command " << *command;
            GcDbExtents all;
            for (auto& entity : gcdbWorkingDatabase()->getCurrentSpace(GcDb::kForRead)->entities())
                if (auto box = entity->getGeomExtents()) {
                    all.addPoint(box->minPoint());
                    all.addPoint(box->maxPoint());
                }
            EXPECT_EQ(gcdbWorkingDatabase()->extmin(), all.minPoint());
            EXPECT_EQ(gcdbWorkingDatabase()->extmax(), all.maxPoint());
        }
    }
}

}  // namespace
}  // namespace host
