#include "run.h"

#include <algorithm>
#include <functional>

#include "area.h"
#include "download.h"
#include "host/commandline.h"
#include "orve_geoportal_core.h"
#include "orve_ui_core.h"
#include "picture.h"
#include "support/error.h"
#include "support/format.h"
#include "support/http.h"

namespace orve_wms_impl {

using orve_ui_core::say;

namespace {

// Services that the grid does not fit would answer with a white picture.
std::optional<int> gridOf(const Selection& wybor, const Area& area) {
    const host::GcGePoint2d centre{(area.minx + area.maxx) / 2, (area.miny + area.maxy) / 2};
    if (const auto srid = marketGrid(wybor, centre.x)) return srid;
    const auto [srid, reason] = orve_geoportal_core::ocen_punkt(centre);
    if (!srid) host::gcutPrintf(support::fill("\n[WMS] %s", reason));
    return srid;
}

// No answer can be the fault of the service or of the network here.
void explainSilence(std::string_view opis) {
    const auto works = siec_dziala();
    if (!works) return say("wms.nie_polaczono_usluga", {opis});
    if (!*works) return say("wms.brak_polaczenia_siec");
    say("wms.usluga_nie_odpowiada_siec_ok", {opis});
    say("wms.awaria_geoportalu");
}

using Fetch = std::function<std::optional<Basemap>()>;

std::optional<Basemap> fetched(std::string_view opis, const Fetch& pobierz) {
    try {
        return pobierz();
    } catch (const support::HttpError& error) {
        if (error.fault == support::HttpFault::kDropped)
            say("wms.serwer_zerwal_polaczenie");
        else if (error.fault == support::HttpFault::kNoAnswer)
            explainSilence(opis);
        else
            say("wms.pobieranie_nieudane", {error.kind(), error.what()});
    } catch (const std::exception& error) {
        say("wms.pobieranie_nieudane", {support::kindOf(error), error.what()});
    }
    return {};
}

}  // namespace

int wykonaj(const Selection& wybor, const Area& area, int px, OldBasemaps old) {
    const double footprint = area.maxx - area.minx;
    if (!(footprint > 0 && area.maxy > area.miny)) {
        say("wms.pusty_obszar");
        return 0;
    }
    const auto srid = gridOf(wybor, area);
    if (!srid) return 0;

    int ile = 0;
    const auto place = [&](std::string_view opis, int edge, const Fetch& pobierz) {
        const auto basemap = fetched(opis, pobierz);
        if (!basemap) return false;
        zapisz_world_file(basemap->path, basemap->geo, edge);
        if (!osadz(*basemap, old)) return false;
        ++ile;
        say("wms.osadzam", {opis, footprint, edge});
        return true;
    };

    auto services = wybor.services;
    std::ranges::stable_partition(services, [](auto* usluga) { return !usluga->wms.transp; });
    for (const auto* usluga : services) {
        const int edge = std::min(px, max_px(usluga->klucz));
        if (!place(usluga->opis, edge, [&] { return pobierz(*usluga, area, edge, *srid); })) continue;
        if (usluga->klucz == "dzialki") say("wms.numery_obrazek");
        if (!usluga->atrybucja.empty()) say("wms.zrodlo_podkladu", {usluga->atrybucja});
    }
    if (wybor.own) place("wlasny URL", px, [&] { return pobierz_url(*wybor.own, area, px, *srid); });
    if (ile > 0) say("wms.gotowe", {ile, orve_geoportal_core::uklad_nazwa(*srid)});
    return ile;
}

}  // namespace orve_wms_impl
