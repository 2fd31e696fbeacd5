#include "host/commandline.h"
#include "host/commands.h"
#include "orve_boot.h"
#include "orve_stdlayers_core.h"
#include "orve_texts.h"
#include "support/format.h"

// The short set: the layers that a practising designer uses every day.
namespace orve_stdshort_impl {

using host::gcutPrintf;
using orve_texts::T;
using support::fill;

namespace {

void wss() try {
    orve_boot::zdarzenie("ORVE_WSS");
    auto [created, existing] = orve_stdlayers_core::utworz_short();
    gcutPrintf(fill(T("warstwy.wss_utworzono"), created, existing, orve_stdlayers_core::dane().SHORT.size()));
    gcutPrintf(T("warstwy.wss_gotowy"));
} catch (const std::exception& error) {
    orve_boot::blad("ORVE_WSS", error);
    gcutPrintf(fill(T("warstwy.wss_blad"), support::kindOf(error), error.what()));
}

}  // namespace
}  // namespace orve_stdshort_impl

extern "C" void orve_stdshort_impl_load() {
    host::command({"ORVE_WSS", "ORVE_LAYERSTD_SHORT", "ORVE", &orve_stdshort_impl::wss});
}
