#include "orve_raster_core.h"

#include "host/dictionary.h"
#include "host/image.h"
#include "orve_cad_core.h"
#include "orve_downcast_core.h"
#include "support/format.h"

namespace orve_raster_core {

using namespace host;
using orve_downcast_core::as_dokladnie;
using orve_downcast_core::as_klasa;
using support::fill;

namespace {

void require(Gcad::ErrorStatus status) {
    if (status != Gcad::eOk) throw HostError(reason(status));
}

// The image is part of the drawing from the beginning, and described step by step.
void wstaw(GcDbBlockTableRecord& space, const Image& wanted, GcDbObjectId definition,
           const std::function<void(std::string_view)>& log) {
    const auto optional = [&](std::string_view name, Gcad::ErrorStatus status) {
        if (status != Gcad::eOk && log) log(fill("UWAGA: %s padlo: %s: %s", name, statusText(status), reason(status)));
    };
    const auto& [origin, u, v] = wanted.geo;
    auto image = GcDbRasterImage::make();
    require(space.appendGcDbEntity(*image).status);
    if (!wanted.warstwa.empty()) image->setLayer(wanted.warstwa);  // refused: it stays on the current one
    require(image->setImageDefId(definition));
    require(image->setOrientation({origin.x, origin.y, 0}, {u.x, u.y, 0}, {v.x, v.y, 0}));
    require(image->setDisplayOpt(GcDbRasterImage::kShow, true));
    if (!wanted.przezroczystosc) return;
    optional("setImageTransparency", image->setImageTransparency(true));
    optional("kTransparent", image->setDisplayOpt(GcDbRasterImage::kTransparent, true));
}

}  // namespace

Outcome osadz(const Image& wanted, const std::function<void(std::string_view)>& log) {
    if (!hostPresent()) return {false, "brak srodowiska CAD"};
    auto definition = GcDbRasterImageDef::make();
    definition->setSourceFileName(wanted.sciezka.string());
    if (definition->load() != Gcad::eOk || !definition->isLoaded()) return {false, "nie udalo sie wczytac obrazu"};

    auto opened = gcdbOpenObject(GcDbRasterImageDef::imageDictionary(gcdbWorkingDatabase()), GcDb::kForWrite);
    auto images = opened ? as_klasa<GcDbDictionary>(*opened.value) : std::nullopt;
    if (!images) return {false, fill("slownik obrazow niedostepny (status=%s)", statusText(opened.status))};
    // Opened before the definition is registered: without an image it would stay behind.
    auto space = orve_cad_core::otworz_model_space();
    if (!space) throw HostError("model space is not open to drawing");
    const auto registered = images->setAt(wanted.klucz, *definition);
    if (!registered)
        return {false, fill("nie udalo sie zarejestrowac obrazu (status=%s)", statusText(registered.status))};
    wstaw(*space, wanted, registered.value, log);
    return {true, "osadzono"};
}

bool multi_raster_ok() { return orve_downcast_core::build_num() >= MULTI_RASTER_SAFE_BUILD; }

bool ma_raster() {
    if (!hostPresent()) return false;
    const auto space = orve_cad_core::otworz_model_space_tryb(GcDb::kForRead);
    if (!space) throw HostError("model space cannot be read");
    for (const auto& entity : space->entities())
        if (as_dokladnie<GcDbRasterImage>(*entity)) return true;
    return false;
}

}  // namespace orve_raster_core
