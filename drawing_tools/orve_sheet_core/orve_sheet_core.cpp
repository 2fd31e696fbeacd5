#include "orve_sheet_core.h"

#include "support/format.h"
#include "support/selftest.h"

namespace orve_sheet_core {

std::optional<host::GcGePoint3d> rog_prawy_dolny(const host::GcDbDatabase* /*db*/, double /*margines*/) { return {}; }

namespace {

static_assert(MARGINES_DOMYSLNY > 0);

// Holds the empty answer fast: whoever changes that answer must decide what becomes of the title blocks.
support::SelfTest selftest() {
    support::SelfTest test;
    test.settled(host::hostPresent() ? 3 : 4);
    for (const double margines : {0.0, 1e9, -5.0})
        test.check(!rog_prawy_dolny(nullptr, margines),
                   support::fill("rog_prawy_dolny(margines=%s) zwraca None", margines));
    test.check(!rog_prawy_dolny(), "rog_prawy_dolny() bez argumentow zwraca None");
    return test;
}

}  // namespace
}  // namespace orve_sheet_core

extern "C" int orve_sheet_core_selftest() { return orve_sheet_core::selftest().printSummary("orve_sheet_core"); }
