#include "host/commands.h"
#include "orve_boot.h"
#include "orve_stdlayers_core.h"
#include "orve_ui_core.h"
#include "support/error.h"

// The full set of layers by trades. The dialogue itself belongs to the core.
namespace orve_stdfull_impl {

namespace {

void vev() try {
    orve_boot::zdarzenie("ORVE_VEV");
    orve_stdlayers_core::generuj();
} catch (const std::exception& error) {
    orve_boot::blad("ORVE_VEV", error);
    orve_ui_core::sayFailed("warstwy.vev_blad_ogolny", {orve_stdlayers_core::W, support::kindOf(error), error.what()});
}

}  // namespace
}  // namespace orve_stdfull_impl

extern "C" void orve_stdfull_impl_load() {
    orve_stdlayers_core::dane();
    host::command({"ORVE_VEV", "ORVE_LAYERSTD_FULL", "ORVE", &orve_stdfull_impl::vev});
}
