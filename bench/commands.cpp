// Times of single commands in drawings of growing size. What touches one object should take no longer in a large one.

#include <ctime>
#include <iostream>

#include "host/database.h"
#include "host/dictionary.h"
#include "host/testing.h"
#include "support/format.h"

extern "C" void orve_legend_impl_load();

namespace {

constexpr double kEast = 7'500'000, kNorth = 5'600'000;

double processorTime() { return static_cast<double>(std::clock()) / CLOCKS_PER_SEC; }

// Lines, texts, polylines and references to 500 blocks, in rows.
void fill(int count) {
    host::test::reset();
    auto& drawing = *host::gcdbWorkingDatabase();
    std::vector<host::GcDbObjectId> wells;
    for (int i = 0; i < 500; ++i) {
        auto block = host::GcDbBlockTableRecord::make();
        block->setName("Studnia" + std::to_string(i));
        drawing.getBlockTable(host::GcDb::kForWrite)->add(*block);
        (void)block->appendGcDbEntity(*host::GcDbCircle::make({}, {0, 0, 1}, 0.5));
        wells.push_back(block->objectId());
    }
    auto space = drawing.getCurrentSpace(host::GcDb::kForWrite);
    for (int i = 0; i < count; ++i) {
        const int row = i / 1000, column = i % 1000;
        const double x = kEast + column * 3, y = kNorth + row * 3;
        const auto entity = [&]() -> host::Open<host::GcDbEntity> {
            if (i % 4 == 0) return host::GcDbLine::make({x, y, 0}, {x + 2, y + 1, 0});
            if (i % 4 == 1) return host::GcDbText::make({x, y, 0}, "123.45");
            if (i % 4 == 2)
                return host::GcDbBlockReference::make({x, y, 0}, wells[static_cast<std::size_t>(i / 4) % 500]);
            auto polyline = host::GcDbPolyline::make();
            for (int k = 0; k < 4; ++k) polyline->addVertexAt(k, {x + k, y + k % 2});
            return polyline;
        }();
        (void)space->appendGcDbEntity(*entity);
    }
}

// As a command does that brings 200 layers into their order, one after the other.
void sortLayers() {
    auto space = host::gcdbWorkingDatabase()->getCurrentSpace(host::GcDb::kForWrite);
    std::vector<std::vector<host::GcDbObjectId>> layers(200);
    for (std::size_t i = 0; auto& entity : space->entities()) layers[i++ % 200].push_back(entity->objectId());
    space->createExtensionDictionary();
    auto dictionary = host::gcdbOpenObject(space->extensionDictionary(), host::GcDb::kForWrite);
    auto order = host::GcDbSortentsTable::make();
    order->setBlockId(space->objectId());
    (void)dictionary->cast<host::GcDbDictionary>()->setAt("ACAD_SORTENTS", *order);
    for (auto& layer : layers) order->moveToTop(layer);
}

void renameBlocks() {
    auto blocks = host::gcdbWorkingDatabase()->getBlockTable(host::GcDb::kForRead);
    for (auto& name : blocks->names())
        if (name.starts_with("Studnia")) blocks->getAt(name, host::GcDb::kForWrite)->setName("Nowa" + name);
}

}  // namespace

int main() {
    orve_legend_impl_load();
    for (const int count : {10'000, 100'000, 1'000'000}) {
        const double start = processorTime();
        fill(count);
        std::cout << support::fill("%d objects, made in %.2f s\n", count, processorTime() - start);
        for (const char* typed : {"ZOOM E", "LINE 7500000,5600000 7500001,5600001 ", "ZOOM E", "LIST L", "ERASE L", "U",
                                  "LIST 7500015,5600018", "LIST W 7500000,5600000 7500009,5600009",
                                  "ORVE_LEGW 7600000,5600000", "ORVE_LEGW_ODSWIEZ", "ERASE ALL", "U"}) {
            const double begun = processorTime();
            host::test::run(std::string(typed) + "\n\n");
            std::cout << support::fill("  %9.2f ms  %s\n", (processorTime() - begun) * 1000, typed);
        }
        for (auto [what, run] :
             {std::pair("order of 200 layers", &sortLayers), std::pair("500 renamed", &renameBlocks)}) {
            const double begun = processorTime();
            run();
            std::cout << support::fill("  %9.2f ms  %s\n", (processorTime() - begun) * 1000, what);
        }
    }
}
