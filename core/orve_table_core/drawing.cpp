#include "drawing.h"

#include "layout.h"

namespace orve_table_core {

using namespace host;

bool PREFER_NATIVE = true;

Result<GcDbObjectId> addText(GcDbBlockTableRecord& space, GcGePoint2d point, std::string_view text, double h) {
    auto entity = GcDbText::make({point.x, point.y, 0}, text);
    orve_cad_core::nadaj_styl_pl(*entity);
    entity->setHeight(h);
    return space.appendGcDbEntity(*entity);
}

GcGePoint2d above(GcGePoint2d corner, double h) { return {corner.x, corner.y + 0.6 * kRowHeight * h}; }

Drawn rysuj_tabele(GcGePoint2d corner, const Table& table) {
    if (!isComplete(table.kolumny)) return {};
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
