#include "drawing.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "host/dictionary.h"
#include "host/geometry.h"
#include "orve_boot.h"
#include "orve_cad_core.h"
#include "orve_downcast_core.h"
#include "orve_texts.h"
#include "support/text.h"

namespace orve_slope_impl {

using host::GcGePoint2d, host::GcGeVector2d;

namespace {

host::GcGePoint3d inSpace(GcGePoint2d point) { return {point.x, point.y}; }

GcGeVector2d directionOf(const Slope& slope) {
    return (slope.dol - slope.gora) * (1 / host::distance(slope.gora, slope.dol));
}

// Finds points beside an arrow or a text: so many label heights forward and to the left.
struct Frame {
    GcGeVector2d forward;
    double h;
    GcGePoint2d operator()(GcGePoint2d from, double ahead, double aside) const {
        return from + forward * (ahead * h) + leftOf(forward) * (aside * h);
    }
};

// Never upside down; what stands upright reads from below, as on any plan. At national coordinates a vertical line is
// off by rounding, which must not turn its label round.
GcGeVector2d readable(GcGeVector2d direction) {
    constexpr double upright = 1e-6;
    const bool turned = direction.x < -upright || (direction.x < upright && direction.y < 0);
    return turned ? direction * -1 : direction;
}

host::Result<host::GcDbObjectId> addLabel(host::GcDbBlockTableRecord& space, const Slope& slope, double h,
                                          std::string_view etykieta) {
    const Frame beside{readable(directionOf(slope)), h};
    const auto middle = slope.gora + (slope.dol - slope.gora) * 0.5;
    const double width = 0.62 * static_cast<double>(support::length(etykieta));
    return orve_cad_core::addText(space, inSpace(beside(middle, -width / 2, 0.6)), etykieta,
                                  {.height = h, .rotation = std::atan2(beside.forward.y, beside.forward.x)});
}

constexpr std::string_view kSymbol = "ORVE spadek";  // what its group is called

host::Gcad::ErrorStatus group(std::span<const host::GcDbObjectId> ids) {
    auto groups = host::gcdbWorkingDatabase()->getGroupDictionary(host::GcDb::kForWrite);
    if (!groups) return groups.status;
    auto made = host::GcDbGroup::make(kSymbol, true);
    const auto stored = groups->setAt("*", *made);
    return stored ? made->append(ids) : stored.status;
}

// An arrow covers the line that it shows, and has no heights: picked in place of that line, it would tell another
// slope.
bool isArrow(host::GcDbObjectId id) {
    auto groups = host::gcdbWorkingDatabase()->getGroupDictionary(host::GcDb::kForRead);
    return groups && std::ranges::any_of(groups->ids(), [&](auto its) {
               const auto opened = host::gcdbOpenObject(its, host::GcDb::kForRead);
               const auto group = opened ? orve_downcast_core::as_klasa<host::GcDbGroup>(*opened.value) : std::nullopt;
               return group && group->description() == kSymbol && group->has(id);
           });
}

}  // namespace

std::optional<Ends> konce(host::gds_name en, bool withHeights) try {
    const auto id = host::gcdbGetObjectId(en);
    const auto entity = id ? host::gcdbOpenGcDbEntity(id.value, host::GcDb::kForRead) : id.status;
    const auto curve = entity ? orve_downcast_core::curveIn(*entity.value) : std::nullopt;
    if (!curve) return {};
    const Ends ends{curve->startPoint(), curve->endPoint()};
    const bool isFlat = ends.a.z == 0 && ends.b.z == 0;
    return withHeights && isFlat && isArrow(id.value) ? std::nullopt : std::optional(ends);
} catch (const std::exception& error) {
    orve_boot::slad("ORVE_SPADEK", "nie udalo sie odczytac koncow obiektu — spadku nie da sie policzyc", error);
    return {};
}

bool rysuj(host::GcDbBlockTableRecord& space, const Slope& slope, double h, std::string_view etykieta) {
    std::vector<host::GcDbObjectId> symbol;
    const auto keep = [&](const host::Result<host::GcDbObjectId>& added) {
        if (added) symbol.push_back(added.value);
    };
    const auto line = [&](GcGePoint2d from, GcGePoint2d to) {
        keep(space.appendGcDbEntity(*host::GcDbLine::make(inSpace(from), inSpace(to))));
    };
    const auto& [ratio, gora, dol] = slope;
    const Frame beside{directionOf(slope), h};
    line(gora, dol);
    keep(space.appendGcDbEntity(
        *host::GcDbSolid::make(inSpace(dol), inSpace(beside(dol, -2, 0.7)), inSpace(beside(dol, -2, -0.7)))));
    line(beside(gora, 0, 0.9), beside(gora, 0, -0.9));
    keep(addLabel(space, slope, h, etykieta));
    if (symbol.size() > 1) orve_boot::attempt("ORVE_SPADEK", "nie zgrupowalem strzalki", [&] { return group(symbol); });
    return !symbol.empty();
}

ArrowPreview::ArrowPreview(host::GcGePoint3d gora, double h)
    : high_(gora), h_(h), low_{gora.x + 3 * h, gora.y}, arrow_(nowa()) {
    setDispPrompt(orve_texts::T("spadek.jig_prompt"));
}

host::GcEdJig::DragStatus ArrowPreview::sampler() {
    host::GcGePoint3d point;
    if (const auto status = acquirePoint(point, high_); status != kNormal) return status;
    if (std::abs(point.x - low_.x) < 1e-9 && std::abs(point.y - low_.y) < 1e-9) return kNoChange;
    low_ = point;
    return kNormal;
}

bool ArrowPreview::update() {
    arrow_ = nowa();
    return true;
}

host::Open<host::GcDbPolyline> ArrowPreview::nowa() const {
    const GcGePoint2d from{high_.x, high_.y}, tip{low_.x, low_.y};
    const double length = host::distance(from, tip);
    const Frame beside{length > 1e-9 ? (tip - from) * (1 / length) : GcGeVector2d{1, 0}, h_};
    auto arrow = host::GcDbPolyline::make();
    for (const auto vertex : {from, tip, beside(tip, -2, 0.9), tip, beside(tip, -2, -0.9)})
        arrow->addVertexAt(arrow->numVerts(), vertex);
    return arrow;
}

}  // namespace orve_slope_impl
