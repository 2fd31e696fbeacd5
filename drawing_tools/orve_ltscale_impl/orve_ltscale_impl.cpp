#include <exception>
#include <string>

#include "host/commandline.h"
#include "host/commands.h"
#include "host/database.h"
#include "orve_boot.h"
#include "orve_texts.h"
#include "orve_ui_core.h"
#include "support/number.h"
#include "support/text.h"

// Gives all that lies on one layer of model space the same linetype scale.
namespace orve_ltscale_impl {

using namespace host;
using orve_texts::T;
using orve_ui_core::say, orve_ui_core::sayFailed;

namespace {

std::string warstwa_z_encji(gds_name en) {
    try {
        return textIn(gcdbEntGet(en), 8);
    } catch (const std::exception& error) {
        orve_boot::slad("ORVE_SKL", "nie udalo sie odczytac warstwy wskazanego obiektu", error);
        say("skl.msg_blad_odczyt_warstwy");
        return {};
    }
}

// The layer of a picked entity, else a typed one; none when the user gives up.
std::string askLayer() {
    if (const auto picked = gcedEntSel(T("skl.prompt_wskaz_obiekt")))
        if (auto layer = warstwa_z_encji(picked.value); !layer.empty()) return layer;
    const auto typed = gcedGetString(true, T("skl.prompt_nazwa_warstwy"));
    return typed ? std::string(support::trim(typed.value)) : "";
}

struct Changed {
    int layer = 0, model = 0;  // entities whose scale was set, and all that can be changed
};
Changed setScale(const GcDbBlockTableRecord& model, std::string_view layer, double scale) {
    const auto target = support::lower(layer);
    Changed count;
    for (auto& entity : model.entities(GcDb::kForWrite)) {
        ++count.model;
        if (support::lower(entity->layer()) == target && entity->setLinetypeScale(scale) == Gcad::eOk) ++count.layer;
    }
    return count;
}

void skalalinii() {
    orve_boot::zdarzenie("ORVE_SKL");
    const auto layer = askLayer();
    if (layer.empty()) return say("skl.msg_anulowano");
    const auto typed = gcedGetString(true, support::fill(T("skl.prompt_skala"), layer));
    if (!typed) return say("skl.msg_anulowano");
    const double scale = support::trim(typed.value).empty() ? 1 : support::readTyped(typed.value).value_or(0);
    if (scale <= 0) return sayFailed("skl.msg_nieprawidlowa");

    const auto blocks = gcdbWorkingDatabase()->getBlockTable(GcDb::kForRead);
    if (!blocks) return sayFailed("skl.msg_brak_tabeli_blokow");
    const auto model = blocks.value->getAt(GCDB_MODEL_SPACE, GcDb::kForRead);
    if (!model) return sayFailed("skl.msg_brak_modelu");
    const auto changed = setScale(*model.value, layer, scale);
    if (changed.layer == 0) return say("skl.msg_nie_znaleziono", {layer});
    say("skl.msg_ustawiono", {layer, support::general(scale), changed.layer, changed.model});
    say("skl.msg_regen_hint");
}

}  // namespace
}  // namespace orve_ltscale_impl

extern "C" void orve_ltscale_impl_load() {
    host::command({"ORVE_SKL", "ORVE_LTSCALELAYER", "ORVE", &orve_ltscale_impl::skalalinii});
}
