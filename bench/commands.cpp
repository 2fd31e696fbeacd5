// Times of single commands in drawings of growing size. What touches one object should take no longer in a large one.

#include <ctime>
#include <iostream>

#include "host/database.h"
#include "host/testing.h"
#include "support/format.h"

namespace {

constexpr double kEast = 7'500'000, kNorth = 5'600'000;

double processorTime() { return static_cast<double>(std::clock()) / CLOCKS_PER_SEC; }

// Lines, texts, polylines and references to a block, in rows.
void fill(int count) {
    host::test::reset();
    auto& drawing = *host::gcdbWorkingDatabase();
    auto block = host::GcDbBlockTableRecord::make();
    block->setName("Studnia");
    drawing.getBlockTable(host::GcDb::kForWrite)->add(*block);
    (void)block->appendGcDbEntity(*host::GcDbCircle::make({}, {0, 0, 1}, 0.5));
    const auto well = block->objectId();
    auto space = drawing.getCurrentSpace(host::GcDb::kForWrite);
    for (int i = 0; i < count; ++i) {
        const int row = i / 1000, column = i % 1000;
        const double x = kEast + column * 3, y = kNorth + row * 3;
        const auto entity = [&]() -> host::Open<host::GcDbEntity> {
            if (i % 4 == 0) return host::GcDbLine::make({x, y, 0}, {x + 2, y + 1, 0});
            if (i % 4 == 1) return host::GcDbText::make({x, y, 0}, "123.45");
            if (i % 4 == 2) return host::GcDbBlockReference::make({x, y, 0}, well);
            auto polyline = host::GcDbPolyline::make();
            for (int k = 0; k < 4; ++k) polyline->addVertexAt(k, {x + k, y + k % 2});
            return polyline;
        }();
        (void)space->appendGcDbEntity(*entity);
    }
}

}  // namespace

int main() {
    for (const int count : {10'000, 100'000, 1'000'000}) {
        const double start = processorTime();
        fill(count);
        std::cout << support::fill("%d objects, made in %.2f s\n", count, processorTime() - start);
        for (const char* typed : {"ZOOM E", "LINE 7500000,5600000 7500001,5600001 ", "ZOOM E", "LIST L", "ERASE L", "U",
                                  "LIST 7500015,5600018", "LIST W 7500000,5600000 7500009,5600009", "ERASE ALL", "U"}) {
            const double begun = processorTime();
            host::test::run(std::string(typed) + "\n\n");
            std::cout << support::fill("  %9.2f ms  %s\n", (processorTime() - begun) * 1000, typed);
        }
    }
}
