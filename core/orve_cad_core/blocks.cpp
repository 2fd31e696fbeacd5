#include <algorithm>
#include <cmath>

#include "orve_cad_core.h"

namespace orve_cad_core {

using namespace host;

namespace {

GcGePoint3d flat(GcGePoint2d point) { return {point.x, point.y, 0}; }

Open<GcDbEntity> make(const Line& line) {
    auto entity = GcDbLine::make(flat(line.from), flat(line.to));
    if (line.ltscale != 0) entity->setLinetypeScale(line.ltscale);
    return entity;
}

Open<GcDbEntity> make(const Poly& poly) {
    auto entity = GcDbPolyline::make();
    for (auto vertex : poly.vertices) entity->addVertexAt(entity->numVerts(), vertex, 0, poly.szer, poly.szer);
    return entity;
}

Open<GcDbEntity> make(const Arc& arc) { return GcDbArc::make(flat(arc.centre), arc.radius, arc.from, arc.to); }

Open<GcDbEntity> make(const Circle& circle) { return GcDbCircle::make(flat(circle.centre), {0, 0, 1}, circle.radius); }

bool fill(GcDbBlockTableRecord& block, const std::vector<Op>& ops, std::string_view layer) {
    return std::ranges::all_of(ops, [&](auto& op) {
        auto entity = ent_z_op(op);
        entity->setLayer(layer);
        return block.appendGcDbEntity(*entity).status == Gcad::eOk;
    });
}

}  // namespace

Open<GcDbBlockTableRecord> otworz_model_space_tryb(GcDb::OpenMode mode) {
    if (!hostPresent()) return {};
    auto blocks = gcdbWorkingDatabase()->getBlockTable(GcDb::kForRead);
    if (!blocks) return {};
    return blocks->getAt(GCDB_MODEL_SPACE, mode).value;
}

Open<GcDbBlockTableRecord> otworz_model_space() { return otworz_model_space_tryb(GcDb::kForWrite); }

Open<GcDbEntity> ent_z_op(const Op& op) {
    if (!hostPresent()) return {};
    return std::visit([](auto& kind) { return make(kind); }, op);
}

Open<GcDbPolyline> closedPolyline(std::span<const GcGePoint2d> ring) {
    auto polyline = GcDbPolyline::make();
    for (int i = 0; const auto corner : ring) polyline->addVertexAt(i++, corner);
    polyline->setClosed(true);
    return polyline;
}

std::optional<GcDbObjectId> zapewnij_blok(std::string_view nazwa, const std::vector<Op>& ops_local, const Block& made) {
    if (!hostPresent()) return {};
    auto blocks = gcdbWorkingDatabase()->getBlockTable(GcDb::kForWrite);
    if (!blocks) return {};
    if (auto known = blocks->getObjIdAt(nazwa)) return *known;

    auto block = GcDbBlockTableRecord::make();
    block->setName(nazwa);
    block->setOrigin(flat(made.baza));
    if (blocks->add(*block) != Gcad::eOk) return {};
    try {
        if (fill(*block, ops_local, made.warstwa_geom)) return block->objectId();
    } catch (...) {
        block->erase();
        throw;
    }
    block->erase();  // the next call would take half a block for the whole
    return {};
}

bool wstaw_ref(GcDbBlockTableRecord& space, GcDbObjectId blkId, const Reference& reference) {
    if (!hostPresent()) return false;
    auto entity = GcDbBlockReference::make(flat(reference.pos), blkId);
    entity->setRotation(reference.rot);
    if (std::abs(reference.skala - 1) > 1e-9) entity->setScaleFactors(GcGeScale3d(reference.skala));
    if (!reference.warstwa.empty()) entity->setLayer(reference.warstwa);
    return space.appendGcDbEntity(*entity).status == Gcad::eOk;
}

}  // namespace orve_cad_core
