// What check.py needs of the host:
//     drawings everything OUT.dxf     saves a drawing with one of everything, opens it again, and says what changed
//     drawings resave IN.dxf OUT.dxf  opens and saves
#include <algorithm>
#include <iostream>
#include <string_view>

#include "host/classes/opening.h"
#include "host/database.h"
#include "host/dictionary.h"
#include "host/drawing/native_table.h"
#include "host/entities.h"
#include "host/file.h"
#include "host/table.h"
#include "support/error.h"

namespace {

using namespace host;

void makeRecords(GcDbDatabase& drawing) {
    auto styles = drawing.getTextStyleTable(GcDb::kForWrite);
    auto style = GcDbTextStyleTableRecord::make();
    style->setName("Opisy");
    style->setFileName("arial.ttf");
    styles->add(*style);

    auto linetypes = drawing.getLinetypeTable(GcDb::kForWrite);
    auto gas = GcDbLinetypeTableRecord::make();
    gas->setName("GAZ");
    gas->setAsciiDescription("Gaz ---- G ----");
    gas->setDashes(std::vector<Dash>{
        {10}, {-2}, {.length = 0, .text = "G", .style = style->objectId(), .offset = {-1, -1}}, {-4}});
    linetypes->add(*gas);

    auto layers = drawing.getLayerTable(GcDb::kForWrite);
    auto layer = GcDbLayerTableRecord::make();
    layer->setName("A - ściany, nośne");
    GcCmColor brick;
    brick.setRGB(178, 34, 34);
    layer->setColor(brick);
    layer->setLineWeight(GcDb::kLnWt050);
    layer->setLinetypeObjectId(gas->objectId());
    layer->setXData(
        std::vector<resbuf>{{1001, "AcAecLayerStandard"}, {1000, ""}, {1000, "Ściany ^ nośne\nkonstrukcja"}});
    layers->add(*layer);
}

void draw(GcDbBlockTableRecord& space, GcDbObjectId block) {
    auto put = [&](auto entity) { return *space.appendGcDbEntity(*entity); };
    put(GcDbLine::make({}, {1, 1, 1}));
    auto line = GcDbLine::make({0, 0, 0}, {10, 5, 1});
    line->setLayer("A - ŚCIANY, nośne");
    line->setColorIndex(1);
    line->setLinetype("GAZ");
    line->setLinetypeScale(0.5);
    line->setXData(std::vector<resbuf>{{1001, "ORVEREAKT"},
                                       {1000, std::string(2000, 'x') + "ż"},
                                       {1000, std::string(255, 'y')},
                                       {1000, "z"},
                                       {1002, "{"},
                                       {1010, GcGePoint3d{1, 2, 3}},
                                       {1040, 0.1},
                                       {1070, 5},
                                       {1071, 70000},
                                       {1002, "}"}});
    put(std::move(line));
    put(GcDbArc::make({1, 1, 0}, 2, 0.5, 3));
    put(GcDbCircle::make({5, 5, 5}, {1, 0, 1}, 3));
    put(GcDbPoint::make({7, 7, 7}));
    put(GcDbSolid::make({0, 0, 0}, {1, 0, 0}, {0, 1, 0}));
    auto polyline = GcDbPolyline::make();
    polyline->addVertexAt(0, {0, 0}, 0.5, 0.1, 0.2);
    polyline->addVertexAt(1, {5782341.123456789, 0});
    polyline->addVertexAt(2, {5, 5});
    polyline->setClosed(true);
    put(std::move(polyline));
    auto text = GcDbText::make({3, 4, 0}, "Zażółć ^ %d\n gęślą\t😀 ");
    text->setHeight(1.8);
    text->setRotation(1);
    put(std::move(text));
    if (block.isNull()) return;
    auto reference = GcDbBlockReference::make({20, 20, 0}, block);
    reference->setRotation(0.3);
    reference->setScaleFactors({2, -1, 1});
    reference->setNormal({0, 0, -1});
    put(std::move(reference));
}

void tabulate(GcDbBlockTableRecord& space, GcDbObjectId block) {
    auto table = GcDbTable::make();
    table->setSize(3, 2);
    table->setPosition({50, 50, 0});
    table->setTextHeight(2.5);
    table->setColumnWidth(0, 40);
    table->setTextString(0, 0, "Zestawienie ^ " + std::string(600, 'm'));
    table->setBlockTableRecordId(1, 1, block);
    table->setBlockScale(1, 1, 0.5);
    GcCmColor grey;
    grey.setRGB(200, 200, 200);
    table->setBackgroundColor(0, 0, grey);
    (void)space.appendGcDbEntity(*table);
}

void makeEverything() {
    auto& drawing = *gcdbWorkingDatabase();
    makeRecords(drawing);
    auto block = GcDbBlockTableRecord::make();
    block->setName("Okno 90×150");
    block->setOrigin({1, 2, 0});
    (*drawing.getBlockTable(GcDb::kForWrite))->add(*block);
    draw(*block, {});

    auto space = drawing.getCurrentSpace(GcDb::kForWrite);
    draw(**space, block->objectId());
    tabulate(**space, block->objectId());
    (*space->entities(GcDb::kForWrite).begin())->erase();
    std::vector<GcDbObjectId> drawn;
    for (auto& entity : space->entities()) drawn.push_back(entity->objectId());
    auto paper = (*drawing.getBlockTable(GcDb::kForRead))->getAt(GCDB_PAPER_SPACE, GcDb::kForWrite);
    (void)paper->appendGcDbEntity(*GcDbText::make({5, 5, 0}, "Arkusz"));

    auto groups = drawing.getGroupDictionary(GcDb::kForWrite);
    for (auto name : {"Pikiety", "*"}) {
        auto group = GcDbGroup::make("opis", true);
        (void)groups->setAt(name, *group);
        group->append(std::span(drawn).first(3));
    }

    space->createExtensionDictionary();
    auto extension = gcdbOpenObject(space->extensionDictionary(), GcDb::kForWrite);
    auto order = GcDbSortentsTable::make();
    (void)extension->cast<GcDbDictionary>()->setAt("ACAD_SORTENTS", *order);
    order->setBlockId(space->objectId());
    order->moveToTop(std::span(drawn).first(2));
}

// What stands in the file for an object; layers get their plot style only there.
std::vector<resbuf> written(const Object& object) {
    auto groups = allGroups(object);
    if (object.type == "LAYER") std::erase_if(groups, [](auto& group) { return group.restype == 390; });
    return groups;
}
bool same(const Object& a, const Object& b) {
    return a.type == b.type && written(a) == written(b) && a.xdata == b.xdata &&
           a.extensionDictionary == b.extensionDictionary && std::ranges::equal(a.parts, b.parts, same);
}

int everything(const char* out) {
    newDrawing();
    makeEverything();
    saveDrawing(out);
    std::vector<Object> before;
    for (std::uint64_t handle = 1; handle < store().nextHandle(); ++handle)
        if (auto* object = store().find(handle); object && !object->erased) before.push_back(*object);
    int changed = 0;
    for (auto& remark : openDrawing(out)) std::cout << remark << "\n", ++changed;
    for (auto& object : before) {
        auto* after = store().find(object.handle);
        if (after && after->owner == object.owner && same(object, *after)) continue;
        std::cout << object.type << " " << handleText(object.handle) << (after ? " changed\n" : " is missing\n");
        ++changed;
    }
    // Groups and the order of drawing know the first one.
    (*gcdbWorkingDatabase()->getCurrentSpace(GcDb::kForRead)->entities(GcDb::kForWrite).begin())->erase();
    saveDrawing(std::filesystem::path(out).replace_filename("less.dxf"));
    return changed == 0 ? 0 : 1;
}

}  // namespace

int main(int count, char** arguments) {
    try {
        if (count == 3 && arguments[1] == std::string_view("everything")) return everything(arguments[2]);
        if (count == 4 && arguments[1] == std::string_view("resave")) {
            openDrawing(arguments[2]);
            saveDrawing(arguments[3]);
            return 0;
        }
    } catch (const support::Error& error) {
        std::cout << error.kind() << ": " << error.what() << "\n";
    }
    return 1;
}
