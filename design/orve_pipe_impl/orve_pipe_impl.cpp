#include <algorithm>

#include "asking.h"
#include "drawing.h"
#include "host/commandline.h"
#include "host/commands.h"
#include "orve_pipe_core.h"
#include "orve_texts.h"
#include "orve_ui_core.h"

// Draws protective pipes along cables: between two points, or where the cable crosses something.
namespace orve_pipe_impl {
namespace {

using namespace orve_pipe_core;
using orve_texts::T;
using orve_ui_core::say, orve_ui_core::sayFailed;

struct Route {
    Points points;
    bool isJoined;                       // from several objects
    std::vector<host::gds_name> picked;  // the objects
    bool contains(host::gds_name en) const { return std::ranges::find(picked, en) != picked.end(); }
};

// Cables on survey maps are chains of many pieces, so several can be picked. The same one twice would lead the route
// back over itself.
std::optional<Route> pickRoute() {
    Route route;
    std::vector<Points> pieces;
    while (auto en = host::gcedEntSel(T("rura.prompt_trasa_multi"))) {
        if (route.contains(*en)) continue;
        route.picked.push_back(*en);
        if (auto shape = shapeOf(*en, Ends::kOpen)) pieces.push_back(std::move(*shape));
    }
    auto [points, count] = sklej_trase(pieces);
    if (count == 0) {
        if (!route.picked.empty()) host::commandFailed();
        say("rura.msg_brak_trasy");
        return {};
    }
    route.points = std::move(points);
    route.isJoined = count > 1;
    if (count < pieces.size()) say("rura.msg_pominieto", {pieces.size() - count});
    if (count > 1) say("rura.msg_sklejono", {count});
    return route;
}

// Of a route that was put together, Enter takes the whole.
std::optional<Stretch> pickStretch(const Route& route) {
    const auto from = host::gcedGetPoint(T(route.isJoined ? "rura.prompt_od_calosc" : "rura.prompt_od"));
    if (route.isJoined && from.status == host::RTNONE) return Stretch{0, dlugosc_lamanej(route.points)};
    if (!from) return {};
    const auto to = host::gcedGetPoint(T("rura.prompt_do"));
    if (!to) return {};
    const auto station = [&](host::GcGePoint3d point) { return *dystans_wzdluz(route.points, {point.x, point.y}); };
    return Stretch{station(from.value), station(to.value)};
}

bool insertPipe(const Route& route, Stretch stretch, double szer, const Label& label = {}) {
    const auto pipe = buduj(route.points, stretch, szer);
    if (pipe.os.empty()) {
        sayFailed("rura.msg_pusty_wycinek");
        return false;
    }
    if (!rysuj(pipe, label)) {
        sayFailed("rura.msg_nie_narysowano");
        return false;
    }
    say("rura.msg_gotowe", {pipe.dlugosc, szer});
    return true;
}

// Without a width, it is asked behind the points.
bool insertBetweenPoints(const Route& route, std::optional<double> szer) {
    if (const auto stretch = pickStretch(route)) return insertPipe(route, *stretch, szer ? *szer : pytaj_szerokosc());
    say("rura.msg_anulowano");
    return false;
}

// At a crossing the pointer may well hit the cable itself; its own bends are no crossings.
std::optional<Stretch> findCasing(const Route& route, host::gds_name en, const Points& obstacle, double zapas) {
    const auto crossed = route.contains(en) ? std::nullopt : zakres_przeciecia(route.points, obstacle);
    const auto casing = crossed ? dlugosc_oslony(route.points, obstacle, zapas) : std::nullopt;
    if (casing)
        say("rura.msg_dlugosc_z_normy", {crossed->to - crossed->from, zapas, casing->to - casing->from});
    else
        say("rura.msg_brak_przeciecia");
    return casing;
}

void insertCasings(const Route& route, const Options& p) {
    int number = p.opisuj ? kolejny_numer(p.prefiks) : 0;
    int inserted = 0;
    while (auto en = host::gcedEntSel(T(inserted ? "rura.prompt_przeszkoda_kolejna" : "rura.prompt_przeszkoda"))) {
        const auto obstacle = shapeOf(*en, Ends::kRing);
        if (!obstacle) {
            say("rura.msg_brak_przeszkody");
            inserted += insertBetweenPoints(route, p.szer);
            continue;
        }
        const auto zapas = p.tryb == Mode::kAskEachMargin ? pytaj_zapas() : p.zapas;
        if (!zapas) break;
        const auto casing = findCasing(route, *en, *obstacle, *zapas);
        if (!casing) {
            inserted += insertBetweenPoints(route, p.szer);
            continue;
        }
        const auto text = number > 0 ? p.prefiks + std::to_string(number) : "";
        if (!insertPipe(route, *casing, p.szer, {text, std::max(0.6 * p.szer, 0.15)})) continue;
        ++inserted;
        if (number > 0) ++number;
    }
    if (inserted > 0)
        say("rura.msg_ile_oslon", {inserted});
    else
        say("rura.msg_anulowano");
}

void rura() {
    const auto route = pickRoute();
    if (!route) return;
    Options options{.szer = lastWidth()};
    const auto shown = panel(options);
    if (shown == support::Shown::kCancelled) return say("rura.msg_anulowano");
    if (shown == support::Shown::kNoDisplay) {
        insertBetweenPoints(*route, {});
        return;
    }
    lastWidth() = options.szer;
    if (options.tryb == Mode::kBetweenPoints)
        insertBetweenPoints(*route, options.szer);
    else
        insertCasings(*route, options);
}

}  // namespace
}  // namespace orve_pipe_impl

extern "C" void orve_pipe_impl_load() {
    orve_ui_core::add({"ORVE_RURA", "ORVE_PIPE", &orve_pipe_impl::rura, "rura.msg_blad"});
}
