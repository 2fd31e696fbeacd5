#include <algorithm>
#include <map>
#include <vector>

#include "host/entdata.h"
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

// A legend and its copies: whoever copies one copies its records, too.
struct Found {
    Legend legend;
    Pieces pieces = {};
    std::vector<GcGePoint2d> places = {};  // where the legend and its copies stand now
};

// What the first piece carries besides its sources.
std::optional<Legend> legendOf(GcDbObjectId first) {
    const auto params = orve_reactive_core::czytaj_params(first);
    const auto* packed = params.find("p");
    const auto* text = packed ? packed->as<std::string>() : nullptr;
    return text ? params_unpack(*text) : std::nullopt;
}

// Where a legend stands whose first piece is the table or the title. The groups are read, since old programs tell no
// position of objects from files.
std::optional<GcGePoint2d> placeBy(const GcDbEntity& first, double th) {
    const auto groups = gcdbEntGet(*gcdbHandEnt(first.getGcDbHandle())).value();
    const auto found = std::ranges::find(groups, 10, &resbuf::restype);
    const auto* place = found == groups.end() ? nullptr : std::get_if<GcGePoint3d>(&found->value);
    if (!place) return {};
    return GcGePoint2d{place->x, place->y - (textIn(groups, 0) == "TEXT" ? kTitleRise * th : 0)};
}

// By all that a legend was drawn with: older versions gave those that a script inserted at once the same identifier.
std::map<std::string, Found> legendy_w_rysunku() {
    std::map<std::string, Found> legendy;
    const auto space = orve_cad_core::otworz_model_space_tryb(GcDb::kForRead);
    if (!space) return legendy;
    for (const auto& entity : space->entities()) {
        const auto record = orve_reactive_core::ma_nasza_xdata(*entity);
        if (!record || record->typ != TYP_XD) continue;
        const bool isFirst = record->sygnatura.find('|') != std::string::npos;
        const auto legend = isFirst ? legendOf(entity->objectId()) : params_unpack(record->sygnatura);
        if (!legend) continue;
        auto& found = legendy.try_emplace(params_pack(*legend), Found{*legend}).first->second;
        found.pieces.push_back(entity->objectId());
        if (const auto place = isFirst ? placeBy(*entity, legend->th) : std::nullopt) found.places.push_back(*place);
    }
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

// Draws a legend and its copies where they stand; answers how many.
std::size_t refresh(const Found& found) {
    auto legend = found.legend;
    const auto ident = legend.ident;
    const auto warstwy = zbierz_warstwy(legend.tylko_uzyte);
    if (warstwy.empty()) {
        const auto* scope = legend.tylko_uzyte ? "legw.odsw_zakres_uzywane" : "legw.zakres_wszystkie";
        say("legw.odsw_brak_warstw_tpl", {ident, T(scope)});
        return 0;
    }
    modelSpace().close();  // in a locked drawing the refresh ends here, before anything was erased
    const auto skasowane = std::ranges::count_if(found.pieces, &skasuj);
    const auto places = found.places.empty() ? std::vector{legend.pt} : found.places;
    int drawn = 0;
    for (const auto place : places) {
        if (drawn > 0) legend.ident = newIdent();  // a copy is a legend of its own from now on
        legend.pt = place;
        drawn += wstaw_legende(legend, warstwy);
    }
    if (drawn == 0)
        orve_ui_core::sayFailed("legw.odsw_nie_narysowano_tpl", {ident});
    else
        say("legw.odsw_odswiezona_tpl", {ident, warstwy.size(), skasowane, drawn});
    return drawn > 0 ? places.size() : 0;
}

}  // namespace

void refresh() {
    const auto legendy = legendy_w_rysunku();
    if (legendy.empty()) return say("legw.odsw_brak_legend");
    std::size_t odswiezone = 0;
    for (const auto& [params, found] : legendy) odswiezone += refresh(found);
    if (odswiezone > 0) say("legw.odsw_gotowe_tpl", {odswiezone});
}

}  // namespace orve_legend_impl
