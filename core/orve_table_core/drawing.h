#pragma once

#include <string_view>

#include "host/geometry.h"
#include "orve_table_core.h"

// The two forms of a table, each into model space.
namespace orve_table_core {

inline constexpr std::string_view kModule = "orve_table_core";  // in the log

Drawn rysuj_tabele_natywna(host::GcGePoint2d corner, const Table&);
bool rysuj_tabele_siatka(host::GcGePoint2d corner, const Table&);

host::GcGePoint3d above(host::GcGePoint2d corner, double h);  // where the title stands

}  // namespace orve_table_core
