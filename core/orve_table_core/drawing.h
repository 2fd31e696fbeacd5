#pragma once

#include <exception>
#include <string_view>

#include "host/values.h"
#include "orve_boot.h"
#include "orve_table_core.h"

// The two forms of a table, each into model space.
namespace orve_table_core {

Drawn rysuj_tabele_natywna(host::GcGePoint2d corner, const Table&);
bool rysuj_tabele_siatka(host::GcGePoint2d corner, const Table&);

// The title of either form, and the texts of the second.
host::Result<host::GcDbObjectId> addText(host::GcDbBlockTableRecord& space, host::GcGePoint2d, std::string_view text,
                                         double h);
host::GcGePoint2d above(host::GcGePoint2d corner, double h);

void slad(std::string_view co, auto&& powod) { orve_boot::slad("orve_table_core", co, powod); }

// A step that a table can do without: when it fails, that is logged and no more.
void attempt(std::string_view co, auto step) {
    try {
        if (const auto status = step(); status != host::Gcad::eOk) slad(co, host::statusText(status));
    } catch (const std::exception& error) {
        slad(co, error);
    }
}

}  // namespace orve_table_core
