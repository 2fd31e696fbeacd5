#include "host/commandline.h"
#include "orve_boot.h"
#include "orve_ui_core.h"

// ORVE_DEBUG switches the version banners of the add-on's commands on or off.
namespace orve_debug_impl {

namespace {

void orve_debug() {
    bool on = orve_boot::debug_ustaw(!orve_boot::debug_wlaczony());
    host::gcutPrintf(on ? "\n[ORVE] Tryb debug: WLACZONY - narzedzia beda pisac bannery wersji i verbose."
                        : "\n[ORVE] Tryb debug: WYLACZONY - wierszy polecen zostaje czysty (stan domyslny).");
}

}  // namespace
}  // namespace orve_debug_impl

extern "C" void orve_debug_impl_load() {
    orve_ui_core::add({"ORVE_DEBUG", "ORVE_DEBUG", &orve_debug_impl::orve_debug});
}
