#include "choice.h"
#include "drawing.h"
#include "host/commandline.h"
#include "orve_downcast_core.h"
#include "orve_texts.h"
#include "orve_ui_core.h"
#include "support/format.h"

// Draws whole layers above or below others.
namespace orve_draworder_impl {

using orve_ui_core::say, orve_ui_core::sayFailed;

namespace {

constexpr std::string_view ORVE_VER = "2026-08-11";

void zastosuj_prosty(const Choice& choice) {
    const auto& [warstwa, akcja] = choice;
    const auto [ok, n, reason] = reorder_native(warstwa, akcja);
    if (reason == "brak") return say("kol.brak_obiektow", {warstwa});
    if (!ok) return sayFailed("kol.blad_nie_ustawiono", {reason});
    const auto opis = orve_texts::T(akcja == Move::kToFront ? "kol.opis_wierzch" : "kol.opis_spod");
    host::gcutPrintf(support::fill("\n=== ORVE_KOL v%s (pygcad sort-ents) ===", ORVE_VER));
    say("kol.wynik_prosty", {warstwa, opis, n});
    say("kol.gotowe_prosty");
}

void zastosuj(const Layers& kolej) {
    const auto [ok, n, reason] = apply_full_order(kolej);
    if (!ok) return sayFailed("kol.blad_ustawic", {reason});
    say("kol.banner_menedzer", {ORVE_VER, reason});
    say("kol.ustawiono", {kolej.size(), kolej.front()});
    say("kol.jesli_nie_odswiezylo");
}

// The whole order in a window; without one, a single layer.
void askAndApply(const Layers& warstwy) {
    auto kolej = warstwy;
    const auto shown = panel_menedzer(kolej);
    if (shown == support::Shown::kConfirmed) return zastosuj(kolej);
    const auto choice = shown == support::Shown::kNoDisplay ? panel(warstwy) : std::nullopt;
    return choice ? zastosuj_prosty(*choice) : say("kol.anulowano");
}

void kolejnosc() {
    const auto build = orve_downcast_core::build_num();
    if (build && *build < orve_downcast_core::BUILD_PREMIEROWY)
        return sayFailed("kol.build_za_stary", {*build, orve_downcast_core::BUILD_PREMIEROWY});
    const auto warstwy = lista_warstw();
    if (warstwy.empty()) return sayFailed("kol.brak_warstw");
    askAndApply(warstwy);
}

}  // namespace
}  // namespace orve_draworder_impl

extern "C" void orve_draworder_impl_load() {
    orve_ui_core::addQuiet({"ORVE_KOL", "ORVE_DRAWORDER", &orve_draworder_impl::kolejnosc, "kol.blad_ogolny"});
}
