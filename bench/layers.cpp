// Orders the layers of a large drawing, as ORVE_KOL does.

#include <ctime>
#include <iostream>

#include "drawing.h"
#include "host/database.h"
#include "support/format.h"

namespace {

constexpr int kLayers = 200, kObjects = 100'000;

std::string layer(int number) { return support::fill("Warstwa %d", number); }

void draw() {
    auto layers = host::gcdbWorkingDatabase()->getLayerTable(host::GcDb::kForWrite);
    for (int i = 0; i < kLayers; ++i) {
        auto made = host::GcDbLayerTableRecord::make();
        made->setName(layer(i));
        layers->add(*made);
    }
    auto space = host::gcdbWorkingDatabase()->getCurrentSpace(host::GcDb::kForWrite);
    for (int i = 0; i < kObjects; ++i) {
        auto line = host::GcDbLine::make({7'500'000.0 + i, 5'600'000, 0}, {7'500'000.0 + i, 5'600'010, 0});
        line->setLayer(layer(i * 7 % kLayers));
        (void)space->appendGcDbEntity(*line);
    }
}

}  // namespace

int main() {
    draw();
    const auto start = std::clock();
    const auto ordered = orve_draworder_impl::apply_full_order(orve_draworder_impl::lista_warstw());
    const double seconds = static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC;
    std::cout << support::fill("%d objects on %d layers ordered in %.2f s\n", kObjects, ordered.n, seconds);
}
