#pragma once

#include <optional>

#include "host/database.h"

// Where on a sheet a title block belongs.
namespace orve_sheet_core {

inline constexpr double MARGINES_DOMYSLNY = 10;

// The lower right corner of the sheet. Nothing for any sheet at present: layouts do not tell their size reliably, and a
// title block is better put at 0,0, with a word to the user, than at a guess.
std::optional<host::GcGePoint3d> rog_prawy_dolny(const host::GcDbDatabase* db = nullptr,
                                                 double margines = MARGINES_DOMYSLNY);

}  // namespace orve_sheet_core
