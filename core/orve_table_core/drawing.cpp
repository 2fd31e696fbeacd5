#include "drawing.h"

#include "layout.h"

namespace orve_table_core {

using namespace host;

bool PREFER_NATIVE = true;

GcGePoint3d above(GcGePoint2d corner, double h) { return {corner.x, corner.y + 0.6 * kRowHeight * h}; }

Drawn rysuj_tabele(GcGePoint2d corner, const Table& table) {
    if (!isComplete(table)) return {};
    if (PREFER_NATIVE) {
        try {
            if (auto drawn = rysuj_tabele_natywna(corner, table)) return drawn;
        } catch (const std::exception&) {
            // Lines and texts may still do.
        }
    }
    return {.ok = !table.tylko_natywna && rysuj_tabele_siatka(corner, table)};
}

}  // namespace orve_table_core
