#include "orve_cad_core.h"

namespace orve_cad_core {

using namespace host;

namespace {

Result<GcDbObjectId> find() {
    auto styles = gcdbWorkingDatabase()->getTextStyleTable(GcDb::kForRead);
    return styles ? styles->getObjIdAt(STYL_PL) : styles.status;
}

}  // namespace

std::optional<GcDbObjectId> styl_pl() {
    if (!hostPresent()) return {};
    if (auto known = find()) return *known;
    auto styles = gcdbWorkingDatabase()->getTextStyleTable(GcDb::kForWrite);
    if (!styles) return {};
    auto rec = GcDbTextStyleTableRecord::make();
    rec->setName(STYL_PL);
    rec->setFileName("Arial.ttf");
    if (styles->add(*rec) != Gcad::eOk) return {};
    return rec->objectId();
}

Result<GcDbObjectId> addText(GcDbBlockTableRecord& space, GcGePoint3d at, std::string_view text, const TextLook& look) {
    auto entity = GcDbText::make(at, text);
    nadaj_styl_pl(*entity);
    entity->setHeight(look.height);
    entity->setRotation(look.rotation);
    if (!look.layer.empty()) entity->setLayer(look.layer);
    return space.appendGcDbEntity(*entity);
}

double textHeight() { return sysvar("TEXTSIZE", 2.5); }

}  // namespace orve_cad_core
