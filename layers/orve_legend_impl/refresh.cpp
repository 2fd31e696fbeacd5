#include <algorithm>
#include <map>

#include "legend.h"
#include "orve_boot.h"
#include "orve_cad_core.h"
#include "orve_reactive_core.h"
#include "orve_texts.h"
#include "orve_ui_core.h"

namespace orve_legend_impl {

using namespace host;
using orve_texts::T;
using orve_ui_core::say;

namespace {

struct Found {
    Legend legend;
    Pieces pieces = {};
};

// What a piece of a legend carries: as it is or, on the first one, among the parameters of a full record.
std::optional<Legend> legendOf(const GcDbEntity& piece) {
    const auto record = orve_reactive_core::ma_nasza_xdata(piece);
    if (!record || record->typ != TYP_XD) return {};
    if (record->sygnatura.find('|') == std::string::npos) return params_unpack(record->sygnatura);
    const auto params = orve_reactive_core::czytaj_params(piece.objectId());
    const auto* packed = params.find("p");
    const auto* text = packed ? packed->as<std::string>() : nullptr;
    return text ? params_unpack(*text) : std::nullopt;
}

// By their identifiers.
std::map<std::string, Found> legendy_w_rysunku() {
    std::map<std::string, Found> legendy;
    const auto space = orve_cad_core::otworz_model_space_tryb(GcDb::kForRead);
    if (!space) return legendy;
    for (const auto& entity : space->entities())
        if (const auto legend = legendOf(*entity))
            legendy.try_emplace(legend->ident, Found{*legend}).first->second.pieces.push_back(entity->objectId());
    return legendy;
}

// Many pieces lie on the layers that they describe, which may be locked.
bool skasuj(GcDbObjectId piece) {
    return orve_boot::attempt(kModule, "nie udalo sie skasowac kawalka starej legendy", [&] {
        auto status = Gcad::eFailed;
        orve_reactive_core::zapisz_obiekt(piece, [&](GcDbObject& object) { status = object.erase(); });
        return status;
    });
}

bool refresh(const Found& found) {
    const auto& legend = found.legend;
    auto warstwy = zbierz_warstwy(legend.tylko_uzyte);
    if (warstwy.empty()) {
        const auto* scope = legend.tylko_uzyte ? "legw.odsw_zakres_uzywane" : "legw.zakres_wszystkie";
        say("legw.odsw_brak_warstw_tpl", {legend.ident, T(scope)});
        return false;
    }
    modelSpace().close();  // in a locked drawing the refresh ends here, before anything was erased
    const auto skasowane = std::ranges::count_if(found.pieces, &skasuj);
    // The old pieces made layers count as used. Where nothing else does, the legend shows these layers.
    if (auto used = zbierz_warstwy(legend.tylko_uzyte); !used.empty()) warstwy = std::move(used);
    const int drawn = wstaw_legende(legend, warstwy);
    if (drawn == 0)
        orve_ui_core::sayFailed("legw.odsw_nie_narysowano_tpl", {legend.ident});
    else
        say("legw.odsw_odswiezona_tpl", {legend.ident, warstwy.size(), skasowane, drawn});
    return drawn > 0;
}

}  // namespace

void refresh() {
    const auto legendy = legendy_w_rysunku();
    if (legendy.empty()) return say("legw.odsw_brak_legend");
    int odswiezone = 0;
    for (const auto& [ident, found] : legendy) odswiezone += refresh(found);
    if (odswiezone > 0) say("legw.odsw_gotowe_tpl", {odswiezone});
}

}  // namespace orve_legend_impl
