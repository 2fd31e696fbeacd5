#include "area.h"
#include "host/commandline.h"
#include "host/commands.h"
#include "orve_geoportal_core.h"
#include "orve_ui_core.h"
#include "run.h"
#include "support/format.h"

namespace orve_wms_impl {
namespace {

using host::gcutPrintf;
using orve_ui_core::say;
using support::fill;

std::optional<Area> areaOfLink(const ServiceChoice& choice) {
    if (choice.zakladka.empty()) return {};
    const auto [srid, isBlank] = uklad_rysunku(choice.wybor);
    const auto [area, reason] = obszar_z_zakladki(choice.zakladka, srid);
    if (!area) {
        gcutPrintf(fill("\n[ORVE_WMS] %s", reason));
        say("wms.wskaz_obszar_recznie");
        return {};
    }
    say("wms.obszar_z_zakladki");
    if (isBlank) say("wms.pusty_zakladka");
    return area;
}

void orve_wms() {
    const auto choice = okno();
    if (!choice) return say("wms.anulowano");
    auto area = areaOfLink(*choice);
    if (!area) area = obszar_od_prostokata();
    if (!area) return say("wms.anulowano_brak_obszaru");
    if (wykonaj(choice->wybor, *area, choice->px, basemapsUnder(*area)) == 0) host::commandFailed();
}

constexpr double kSide = 400;

// Closed before any server is asked, so that it stays whatever they answer.
void drawFrame(const Area& area) {
    const auto space = orve_cad_core::otworz_model_space();
    const auto frame = orve_cad_core::closedPolyline(orve_cad_core::cornersOf(area));
    const bool drawn = space && space->appendGcDbEntity(*frame) &&
                       orve_cad_core::addText(*space, {area.minx, area.maxy + 10, 0},
                                              fill("RAMKA ODNIESIENIA %.0f x %.0f m", kSide, kSide), {.height = 15});
    if (!drawn) throw host::HostError("model space is not open to drawing");
}

void orve_wms_test() {
    gcutPrintf("\n[ORVE_WMS_TEST] Wskaz punkt w terenie (rysunek w ukladzie PL-2000 lub PL-1992).");
    const auto centre = orve_geoportal_core::pick("\nSrodek testu: ");
    if (!centre) return gcutPrintf("\nAnulowano.");
    const auto area = obszar_od_srodka(*centre, kSide);
    drawFrame(area);
    gcutPrintf(
        fill("\n[TEST] Ramka odniesienia %.0f x %.0f m narysowana. Teraz osadzam WMS — ma ja WYPELNIC.", kSide, kSide));
    const int n = wykonaj({{usluga("ortofoto"), usluga("dzialki")}}, area, 1024);
    if (n == 0) host::commandFailed();
    gcutPrintf(fill("\n[ORVE_WMS_TEST] Osadzono %d/2 podklady. SPRAWDZ WZROKOWO:", n));
    gcutPrintf("\n  - ortofoto ma DOKLADNIE wypelnic ramke (nie mniejsze/wieksze) = skala OK,");
    gcutPrintf("\n  - granice+numery dzialek maja siedziec na ortofoto = os N,E + 302 OK.");
    gcutPrintf("\n  Jesli raster nie pokrywa ramki -> zapisz o ile (skala), to bug klasy TABELKA/GEORASTER.");
}

}  // namespace
}  // namespace orve_wms_impl

extern "C" void orve_wms_impl_load() {
    orve_ui_core::addQuiet({"ORVE_WMS", "ORVE_WMS", &orve_wms_impl::orve_wms, "wms.blad_ogolny"});
    orve_ui_core::addQuiet({"ORVE_WMS_TEST", "ORVE_WMS_TEST", &orve_wms_impl::orve_wms_test});
}
