#include <algorithm>

#include "asking.h"
#include "drawing.h"
#include "host/commandline.h"
#include "orve_pipe_core.h"
#include "orve_texts.h"
#include "orve_ui_core.h"

// Draws protective pipes along cables: between two points, or where the cable crosses something.
namespace orve_pipe_impl {
namespace {

using namespace orve_pipe_core;
using orve_texts::T;
using orve_ui_core::powiedz;

struct Trasa {
    Points punkty;
    bool zlozona;                         // from several objects
    std::vector<host::gds_name> obiekty;  // that were picked for it
    bool zawiera(host::gds_name en) const { return std::ranges::find(obiekty, en) != obiekty.end(); }
};

// Cables on survey maps are chains of many pieces, so several can be picked. The same one twice would lead the route
// back over itself.
std::optional<Trasa> wskaz_trase() {
    Trasa trasa;
    std::vector<Points> odcinki;
    while (auto en = host::gcedEntSel(T("rura.prompt_trasa_multi"))) {
        auto shape = trasa.zawiera(*en) ? std::nullopt : ksztalt(*en, Ends::kOpen);
        if (!shape) continue;
        odcinki.push_back(std::move(*shape));
        trasa.obiekty.push_back(*en);
    }
    auto [punkty, ile] = sklej_trase(odcinki);
    if (ile == 0) {
        powiedz("rura.msg_brak_trasy");
        return {};
    }
    trasa.punkty = std::move(punkty);
    trasa.zlozona = ile > 1;
    if (ile < odcinki.size()) powiedz("rura.msg_pominieto", {odcinki.size() - ile});
    if (ile > 1) powiedz("rura.msg_sklejono", {ile});
    return trasa;
}

// Of a route that was put together, Enter takes the whole.
std::optional<Stretch> wskaz_wycinek(const Trasa& trasa) {
    const auto from = host::gcedGetPoint(T(trasa.zlozona ? "rura.prompt_od_calosc" : "rura.prompt_od"));
    if (trasa.zlozona && from.status == host::RTNONE) return Stretch{0, dlugosc_lamanej(trasa.punkty)};
    if (!from) return {};
    const auto to = host::gcedGetPoint(T("rura.prompt_do"));
    if (!to) return {};
    const auto station = [&](host::GcGePoint3d point) { return *dystans_wzdluz(trasa.punkty, {point.x, point.y}); };
    return Stretch{station(from.value), station(to.value)};
}

bool wstaw_rure(const Trasa& trasa, Stretch wycinek, double szer, const Label& label = {}) {
    const auto rura = buduj(trasa.punkty, wycinek, szer);
    if (rura.os.empty()) {
        powiedz("rura.msg_pusty_wycinek");
        return false;
    }
    if (!rysuj(rura, label)) {
        powiedz("rura.msg_nie_narysowano");
        return false;
    }
    powiedz("rura.msg_gotowe", {rura.dlugosc, szer});
    return true;
}

// Without a width, it is asked behind the points.
bool wstaw_wg_punktow(const Trasa& trasa, std::optional<double> szer) {
    const auto wycinek = wskaz_wycinek(trasa);
    if (!wycinek) {
        powiedz("rura.msg_anulowano");
        return false;
    }
    return wstaw_rure(trasa, *wycinek, szer ? *szer : pytaj_szerokosc());
}

// At a crossing the pointer may well hit the cable itself; its own bends are no crossings.
std::optional<Stretch> znajdz_oslone(const Trasa& trasa, host::gds_name en, const Points& przeszkoda, double zapas) {
    const auto crossed = trasa.zawiera(en) ? std::nullopt : zakres_przeciecia(trasa.punkty, przeszkoda);
    const auto oslona = crossed ? dlugosc_oslony(trasa.punkty, przeszkoda, zapas) : std::nullopt;
    if (oslona)
        powiedz("rura.msg_dlugosc_z_normy", {crossed->to - crossed->from, zapas, oslona->to - oslona->from});
    else
        powiedz("rura.msg_brak_przeciecia");
    return oslona;
}

void wstaw_oslony(const Trasa& trasa, const Parametry& p) {
    int numer = p.opisuj ? kolejny_numer(p.prefiks) : 0;
    int inserted = 0;
    while (auto en = host::gcedEntSel(T(inserted ? "rura.prompt_przeszkoda_kolejna" : "rura.prompt_przeszkoda"))) {
        const auto przeszkoda = ksztalt(*en, Ends::kRing);
        if (!przeszkoda) {
            powiedz("rura.msg_brak_przeszkody");
            inserted += wstaw_wg_punktow(trasa, p.szer);
            continue;
        }
        const auto zapas = p.tryb == Tryb::kPrzeszkodaPytaj ? pytaj_zapas() : p.zapas;
        if (!zapas) break;
        const auto oslona = znajdz_oslone(trasa, *en, *przeszkoda, *zapas);
        if (!oslona) {
            inserted += wstaw_wg_punktow(trasa, p.szer);
            continue;
        }
        const auto tekst = numer > 0 ? p.prefiks + std::to_string(numer) : "";
        if (!wstaw_rure(trasa, *oslona, p.szer, {tekst, std::max(0.6 * p.szer, 0.15)})) continue;
        ++inserted;
        if (numer > 0) ++numer;
    }
    if (inserted > 0)
        powiedz("rura.msg_ile_oslon", {inserted});
    else
        powiedz("rura.msg_anulowano");
}

void rura() {
    const auto trasa = wskaz_trase();
    if (!trasa) return;
    Parametry parametry{.szer = ostatnia_szerokosc()};
    const auto shown = panel(parametry);
    if (shown == support::Shown::kCancelled) return powiedz("rura.msg_anulowano");
    if (shown == support::Shown::kNoDisplay) {
        wstaw_wg_punktow(*trasa, {});
        return;
    }
    ostatnia_szerokosc() = parametry.szer;
    if (parametry.tryb == Tryb::kPunkty)
        wstaw_wg_punktow(*trasa, parametry.szer);
    else
        wstaw_oslony(*trasa, parametry);
}

}  // namespace
}  // namespace orve_pipe_impl

extern "C" void orve_pipe_impl_load() {
    orve_ui_core::add({"ORVE_RURA", "ORVE_PIPE", &orve_pipe_impl::rura, "rura.msg_blad"});
}
