#include "placing.h"

#include <utility>

#include "host/commandline.h"
#include "host/image.h"
#include "orve_boot.h"
#include "orve_ui_core.h"
#include "support/format.h"

namespace orve_wms_impl {

using namespace host;
using orve_ui_core::say;

namespace {

constexpr std::string_view kLayer = "ORVE_WMS";

void tell(std::string_view text) { gcutPrintf(support::fill("\n[ORVE_WMS] %s", text)); }

bool overlaps(const GcDbEntity& entity, const Area& area) {
    const auto extents = entity.getGeomExtents();
    if (!extents) return false;
    const auto min = extents.value.minPoint(), max = extents.value.maxPoint();
    return max.x >= area.minx && min.x <= area.maxx && max.y >= area.miny && min.y <= area.maxy;
}

// Whether it is gone then. A new picture of the same place may have erased it already, by taking over its name.
bool removeOne(GcDbObjectId id) {
    return orve_boot::attempt(kLayer, "nie udalo sie usunac starego podkladu", [&] {
        const auto old = gcdbOpenGcDbEntity(id, GcDb::kForWrite);
        if (old.status == Gcad::eErased) return Gcad::eOk;
        return old ? old.value->erase() : old.status;
    });
}

void removeOld(OldBasemaps& old) {
    int gone = 0, left = 0;
    for (const auto id : std::exchange(old, {})) ++(removeOne(id) ? gone : left);
    if (gone > 0) say("wms.usunieto_nakladajace", {gone});
    if (left > 0) say("wms.nie_usunieto_starego", {left});
}

}  // namespace

// What the user drew on that layer is left alone.
OldBasemaps basemapsUnder(const Area& area) {
    OldBasemaps found;
    const auto space = orve_cad_core::otworz_model_space_tryb(GcDb::kForRead);
    if (!space) throw HostError("model space cannot be read");
    for (const auto& entity : space->entities())
        if (entity->isA() == GcDbRasterImage::kClass && entity->layer() == kLayer && overlaps(*entity, area))
            found.push_back(entity->objectId());
    return found;
}

bool osadz(const Basemap& basemap, OldBasemaps& old) {
    using namespace orve_raster_core;
    const auto full = [] { return !multi_raster_ok() && ma_raster(); };
    if (full()) removeOld(old);  // such a program holds one image only
    if (full()) {
        say("wms.wiele_rastrow_niewspierane");
        return false;
    }
    orve_cad_core::zapewnij_warstwe(kLayer);
    const auto klucz = std::string(kLayer) + "_" + basemap.path.stem().string();
    const auto [ok, reason] = orve_raster_core::osadz(
        {.sciezka = basemap.path, .geo = basemap.geo, .klucz = klucz, .warstwa = kLayer, .przezroczystosc = true},
        &tell);
    if (!ok) tell(reason);
    if (ok) removeOld(old);
    return ok;
}

}  // namespace orve_wms_impl
