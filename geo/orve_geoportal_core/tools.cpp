#include <algorithm>

#include "host/commandline.h"
#include "orve_cad_core.h"
#include "parcels.h"
#include "support/format.h"
#include "support/text.h"

namespace orve_geoportal_core {
namespace {

using support::fill;

struct Label {
    GcGePoint2d at;
    std::string text;
    double height;
};

void require(const host::Result<host::GcDbObjectId>& added) {
    if (added.status != host::Gcad::eOk) throw host::HostError("nothing can be drawn: " + host::reason(added.status));
}

// When the layer cannot be made, the user has been told, and the current one serves.
void rysuj(std::string_view warstwa, const std::vector<Polygon>& polygons, const std::optional<Label>& etykieta = {}) {
    const std::string_view layer = orve_cad_core::zapewnij_warstwe(warstwa) ? warstwa : "";
    auto space = orve_cad_core::otworz_model_space();
    if (!space) throw host::HostError("nothing can be drawn: model space does not open");
    for (const auto& polygon : polygons)
        for (const auto& ring : polygon) {
            const auto outline = orve_cad_core::closedPolyline(ring);
            if (!layer.empty()) outline->setLayer(layer);
            require(space->appendGcDbEntity(*outline));
        }
    if (etykieta)
        require(orve_cad_core::addText(*space, {etykieta->at.x, etykieta->at.y, 0}, etykieta->text,
                                       {.height = etykieta->height, .layer = layer}));
}

Label label(const Found& parcel, double area) {
    const auto& ring = parcel.polygons.front().front();
    const auto [left, right] = std::ranges::minmax(ring, {}, &GcGePoint2d::x);
    const auto [low, high] = std::ranges::minmax(ring, {}, &GcGePoint2d::y);
    const double height = 0.05 * std::max(right.x - left.x, high.y - low.y);
    GcGePoint2d sum;
    for (const auto& point : ring) sum = {sum.x + point.x, sum.y + point.y};
    const auto count = static_cast<double>(ring.size());
    return {{sum.x / count, sum.y / count}, fill("dz. %s  P=%.0f m2", parcel.numer, area), height == 0 ? 2 : height};
}

void tell(std::string_view tag, std::string_view line) { host::gcutPrintf(fill("\n[%s] %s", tag, line)); }

// A point in no grid is asked about all the same, but explains why nothing was found.
void tellNothing(std::string_view tag, GcGePoint2d point, std::string_view otherwise) {
    const auto powod = ocen_punkt(point).powod;
    tell(tag, powod.empty() ? otherwise : powod);
}

bool stopped(std::string_view tag, GcGePoint2d point) {
    const auto powod = powod_zamiany_osi(point, tag);
    if (powod) host::gcutPrintf(*powod);
    return powod.has_value();
}

// Nothing leaves the reason in `cause`.
std::optional<double> height(GcGePoint2d point, int srid, std::string& cause) {
    GcGePoint2d there;
    try {
        there = do_1992(point, srid);
    } catch (const std::exception& error) {
        cause = fill("transform %s: %s", support::kindOf(error), error.what());
        return std::nullopt;
    }
    // The service calls the northing x.
    const auto reply = http(fill("%s?request=GetHByXY&x=%.3f&y=%.3f", serviceAddresses().NMT, there.y, there.x));
    cause = fill("NMT bez danych w tym punkcie (odpowiedź: %s) — poza pokryciem albo zła strefa",
                 support::cut(support::trim(reply), 40));
    return h_z_nmt(reply);
}

}  // namespace

std::optional<GcGePoint2d> pick(std::string_view prompt) {
    const auto answer = host::gcedGetPoint(prompt);
    if (answer.status != host::RTNORM) return std::nullopt;
    return GcGePoint2d{answer.value.x, answer.value.y};
}

void do_dzialki(GcGePoint2d point) {
    constexpr std::string_view kTag = "Działki";
    if (stopped(kTag, point)) return;
    const auto parcel = findAt(point, uldk);
    if (!parcel)
        return tellNothing(kTag, point, "w tym punkcie ULDK nie zwrócił działki (droga, woda albo teren bez EGiB).");
    const double area = pole_netto(parcel->polygons);
    rysuj("ORVE_DZIALKI", parcel->polygons, label(*parcel, area));
    tell(kTag, fill("%s  P=%.0f m2  (układ rysunku: %s)", parcel->numer, area, uklad_nazwa(parcel->srid)));
}

void do_budynki(GcGePoint2d point) {
    constexpr std::string_view kTag = "Budynki";
    if (stopped(kTag, point)) return;
    const auto building = findAt(point, [](GcGePoint2d sent, int srid) {
        return ParcelText{uldk_geom("GetBuildingByXY", sent, srid), ""};
    });
    if (!building || !building->holds)
        return tellNothing(kTag, point, "w tym punkcie nie ma budynku (kliknij na budynek).");
    rysuj("ORVE_BUDYNKI", building->polygons);
    tell(kTag, fill("obrys budynku narysowany (układ rysunku: %s).", uklad_nazwa(building->srid)));
}

void do_wysokosc(GcGePoint2d point) {
    constexpr std::string_view kTag = "Wysokość";
    if (stopped(kTag, point)) return;
    std::string cause;
    for (const int srid : srid_candidates(point))
        if (const auto h = height(point, srid, cause)) {
            rysuj("ORVE_WYSOKOSC", {}, Label{point, fill("H=%.2f", *h), 3});
            return tell(kTag, fill("H=%.2f m  (układ rysunku: %s)", *h, uklad_nazwa(srid)));
        }
    tellNothing(kTag, point, fill("brak wiarygodnej rzędnej: %s", cause));
}

}  // namespace orve_geoportal_core
