#include "host/commands.h"
#include "orve_boot.h"
#include "orve_stdlayers_core.h"
#include "orve_ui_core.h"
#include "support/error.h"

// The short set: the layers that a practising designer uses every day.
namespace orve_stdshort_impl {

using orve_ui_core::powiedz;

namespace {

void wss() try {
    orve_boot::zdarzenie("ORVE_WSS");
    auto [created, existing] = orve_stdlayers_core::utworz_short();
    powiedz("warstwy.wss_utworzono", {created, existing, orve_stdlayers_core::dane().SHORT.size()});
    powiedz("warstwy.wss_gotowy");
} catch (const std::exception& error) {
    orve_boot::blad("ORVE_WSS", error);
    powiedz("warstwy.wss_blad", {support::kindOf(error), error.what()});
}

}  // namespace
}  // namespace orve_stdshort_impl

extern "C" void orve_stdshort_impl_load() {
    host::command({"ORVE_WSS", "ORVE_LAYERSTD_SHORT", "ORVE", &orve_stdshort_impl::wss});
}
