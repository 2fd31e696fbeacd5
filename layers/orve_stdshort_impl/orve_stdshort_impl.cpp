#include "orve_stdlayers_core.h"
#include "orve_ui_core.h"

// The short set: the layers that a practising designer uses every day.
namespace orve_stdshort_impl {

using orve_ui_core::say;

namespace {

void wss() {
    auto [created, existing] = orve_stdlayers_core::utworz_short();
    say("warstwy.wss_utworzono", {created, existing, orve_stdlayers_core::dane().SHORT.size()});
    say("warstwy.wss_gotowy");
}

}  // namespace
}  // namespace orve_stdshort_impl

extern "C" void orve_stdshort_impl_load() {
    orve_stdlayers_core::dane();
    orve_ui_core::add({"ORVE_WSS", "ORVE_LAYERSTD_SHORT", &orve_stdshort_impl::wss, "warstwy.wss_blad"});
}
