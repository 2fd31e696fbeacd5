#include "layers.h"

#include "orve_boot.h"
#include "orve_cad_core.h"
#include "orve_ui_core.h"
#include "support/format.h"

namespace orve_cad_core {

using namespace host;

namespace {

void nadaj(GcDbLayerTableRecord& rec, const Layer& layer) {
    GcCmColor color;
    if (auto& rgb = layer.rgb)
        color.setRGB((*rgb)[0], (*rgb)[1], (*rgb)[2]);
    else
        color.setColorIndex(layer.kolor_idx);
    rec.setColor(color);
    if (auto width = layer.lw_mm ? lineWeightOf(*layer.lw_mm) : std::nullopt) rec.setLineWeight(*width);
}

Gcad::ErrorStatus ensure(std::string_view nazwa, const Layer& layer) {
    auto layers = gcdbWorkingDatabase()->getLayerTable(GcDb::kForWrite);
    if (!layers) return layers.status;
    if (!layers->has(nazwa)) {
        auto rec = GcDbLayerTableRecord::make();
        rec->setName(nazwa);
        nadaj(*rec, layer);
        return layers->add(*rec);
    }
    if (layer.przekoloruj)
        if (auto rec = layers->getAt(nazwa, GcDb::kForWrite)) nadaj(**rec, layer);
    return Gcad::eOk;
}

}  // namespace

std::set<std::string>& reportedLayers() {
    struct Told {
        std::set<std::string> layers;
    };
    return thisRun<Told>().layers;
}

bool powiedz_o_warstwie(const std::string& nazwa) {
    bool isNew = reportedLayers().insert(nazwa).second;
    if (isNew && hostPresent()) orve_ui_core::say("cad.warstwa_niezalozona", {nazwa});
    return isNew;
}

bool zapewnij_warstwe(std::string_view nazwa, const Layer& layer) {
    if (!hostPresent()) return false;
    auto status = ensure(nazwa, layer);
    if (status == Gcad::eOk) return true;
    orve_boot::slad("orve_cad_core", "zapewnij_warstwe",
                    support::fill("tablica warstw niedostepna do zapisu (status %s) — warstwa '%s' NIE powstala; "
                                  "obiekty trafia na warstwe 0",
                                  statusText(status), nazwa));
    powiedz_o_warstwie(std::string(nazwa));
    return false;
}

}  // namespace orve_cad_core
