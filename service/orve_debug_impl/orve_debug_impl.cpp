#include "host/commandline.h"
#include "host/commands.h"
#include "orve_boot.h"
#include "support/error.h"

// ORVE_DEBUG switches the version banners of the add-on's commands on or off.
namespace orve_debug_impl {

namespace {

void orve_debug() try {
    orve_boot::zdarzenie("ORVE_DEBUG");
    bool on = orve_boot::debug_ustaw(!orve_boot::debug_wlaczony());
    host::gcutPrintf(on ? "\n[ORVE] Tryb debug: WLACZONY - narzedzia beda pisac bannery wersji i verbose."
                        : "\n[ORVE] Tryb debug: WYLACZONY - wierszy polecen zostaje czysty (stan domyslny).");
} catch (const std::exception& error) {
    orve_boot::blad("ORVE_DEBUG", error);
    host::gcutPrintf("\n[ORVE_DEBUG BLAD] " + support::kindOf(error) + ": " + error.what());
}

}  // namespace
}  // namespace orve_debug_impl

extern "C" void orve_debug_impl_load() {
    host::command({"ORVE_DEBUG", "ORVE_DEBUG", "ORVE", &orve_debug_impl::orve_debug});
}
