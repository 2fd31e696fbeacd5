#include "host/entities.h"

#include <cmath>
#include <numbers>

#include "host/classes/opening.h"
#include "host/classes/switches.h"
#include "host/drawing/curves.h"
#include "host/drawing/extents.h"
#include "host/drawing/plane.h"

namespace host {

namespace {

constexpr double degrees(double radians) { return radians * 180 / std::numbers::pi; }

// A reference to a dynamic block shows an anonymous variant, whose record names the definition by its handle.
Object* originalOf(GcDbObjectId reference) {
    const auto* insert = living(reference, "INSERT");
    const auto* variant = insert ? store().named("BLOCK_RECORD", nameOf(*insert)) : nullptr;
    if (!variant) return nullptr;
    for (auto& [application, data] : variant->xdata)
        if (application == "AcDbBlockRepBTag")
            for (auto& group : data)
                if (group.restype == 1005) return store().living(readHandle(group.rstring()).value_or(0));
    return nullptr;
}

}  // namespace

std::string GcDbEntity::layer() const { return textOf(read(), 8); }

Gcad::ErrorStatus GcDbEntity::setLayer(std::string_view name) {
    auto* layer = store().named("LAYER", name);
    if (!layer) return Gcad::eNotFound;
    return change([&](Object& entity) { putGroup(entity, "AcDbEntity", {8, nameOf(*layer)}); });
}

Gcad::ErrorStatus GcDbEntity::setColorIndex(int index) {
    if (index < 0 || index > 256) return Gcad::eBadValue;
    return change([&](Object& entity) {
        dropGroup(entity, "AcDbEntity", 420);
        if (index == 256)
            dropGroup(entity, "AcDbEntity", 62);
        else
            putGroup(entity, "AcDbEntity", {62, index});
    });
}

Gcad::ErrorStatus GcDbEntity::setLinetype(std::string_view name) {
    auto* linetype = store().named("LTYPE", name);
    if (!linetype) return Gcad::eNotFound;
    auto spelled = nameOf(*linetype);
    return change([&](Object& entity) {
        if (spelled == "ByLayer")
            dropGroup(entity, "AcDbEntity", 6);
        else
            putGroup(entity, "AcDbEntity", {6, spelled});
    });
}

Gcad::ErrorStatus GcDbEntity::setLinetypeScale(double scale) {
    if (!(scale > 0) || !std::isfinite(scale)) return Gcad::eBadValue;
    return change([&](Object& entity) {
        if (scale == 1)
            dropGroup(entity, "AcDbEntity", 48);
        else
            putGroup(entity, "AcDbEntity", {48, scale});
    });
}

Result<GcDbExtents> GcDbEntity::getGeomExtents() const {
    if (auto status = fault("getGeomExtents"); status != Gcad::eOk) return status;
    auto box = extents(store(), read());
    if (!box) return Gcad::eNoExtents;
    return *box;
}

GcDbObjectId GcDbEntity::blockId() const {
    auto owner = read().owner;
    return owner == 0 ? GcDbObjectId{} : GcDbObjectId{store().number, owner};
}

// Callers ask for many points of one curve in a row.
const Curve& GcDbCurve::curve() const {
    auto& entity = read();
    auto& last = opening()->curve;
    if (!last.shape || last.revision != entity.revision)
        last = {std::make_shared<Curve>(curveOf(entity)), entity.revision};
    return *last.shape;
}

Result<double> GcDbCurve::getStartParam() const {
    auto& curve = this->curve();
    if (curve.pieces.empty()) return Gcad::eWrongKind;
    return curve.pieces.front().from;
}

Result<double> GcDbCurve::getEndParam() const {
    auto& curve = this->curve();
    if (curve.pieces.empty()) return Gcad::eWrongKind;
    return curve.pieces.back().to;
}

Result<double> GcDbCurve::getDistAtParam(double parameter) const {
    if (auto status = fault("getDistAtParam"); status != Gcad::eOk) return status;
    auto* piece = curve().pieceAt(parameter);
    if (!piece) return Gcad::eBadValue;
    return piece->before + piece->lengthTo(piece->shareOf(parameter));
}

Result<double> GcDbCurve::getArea() const {
    if (auto status = fault("getArea"); status != Gcad::eOk) return status;
    auto& curve = this->curve();
    if (!curve.closed || curve.pieces.empty()) return Gcad::eWrongKind;
    return curve.area();
}

Result<GcGePoint3d> GcDbCurve::getPointAtParam(double parameter) const {
    auto* piece = curve().pieceAt(parameter);
    if (!piece) return Gcad::eBadValue;
    return piece->at(piece->shareOf(parameter));
}

Result<GcGePoint3d> GcDbCurve::getPointAtDist(double distance) const {
    if (auto status = fault("getPointAtDist"); status != Gcad::eOk) return status;
    auto& pieces = curve().pieces;
    if (pieces.empty() || !(distance >= 0)) return Gcad::eBadValue;
    double length = pieces.back().before + pieces.back().length;
    if (distance > length * (1 + 1e-9)) return Gcad::eBadValue;  // callers that add up steps end a little beyond
    auto& piece = *std::prev(std::ranges::upper_bound(pieces, distance, {}, &Piece::before));
    return piece.at(piece.shareAt(distance - piece.before));
}

Result<GcGeVector3d> GcDbCurve::getFirstDeriv(double parameter) const {
    auto* piece = curve().pieceAt(parameter);
    if (!piece) return Gcad::eBadValue;
    return piece->direction(piece->shareOf(parameter));
}

GcGePoint3d GcDbCurve::startPoint() const {
    auto& curve = this->curve();
    return curve.pieces.empty() ? pointOf(read(), 10) : curve.pieces.front().start;
}

GcGePoint3d GcDbCurve::endPoint() const {
    auto& curve = this->curve();
    return curve.pieces.empty() ? pointOf(read(), 10) : curve.pieces.back().end;
}

bool GcDbCurve::isClosed() const { return curve().closed; }

Open<GcDbLine> GcDbLine::make(GcGePoint3d from, GcGePoint3d to) {
    return makeNew<GcDbLine>(newEntity("LINE", {{100, "AcDbLine"}, {10, from}, {11, to}}));
}

Open<GcDbArc> GcDbArc::make(GcGePoint3d centre, double radius, double from, double to) {
    return makeNew<GcDbArc>(newEntity(
        "ARC",
        {{100, "AcDbCircle"}, {10, centre}, {40, radius}, {100, "AcDbArc"}, {50, degrees(from)}, {51, degrees(to)}}));
}

Open<GcDbCircle> GcDbCircle::make(GcGePoint3d centre, GcGeVector3d normal, double radius) {
    auto circle = newEntity("CIRCLE", {{100, "AcDbCircle"}, {10, GcGePoint3d{}}, {40, radius}});
    setNormal(circle, "AcDbCircle", normal);
    putGroup(circle, "AcDbCircle", {10, Plane(circle).fromWorld(centre)});
    return makeNew<GcDbCircle>(std::move(circle));
}

Open<GcDbPolyline> GcDbPolyline::make() {
    return makeNew<GcDbPolyline>(newEntity("LWPOLYLINE", {{100, "AcDbPolyline"}, {90, 0}, {70, 0}}));
}

Gcad::ErrorStatus GcDbPolyline::addVertexAt(int index, GcGePoint2d point, double bulge, double startWidth,
                                            double endWidth) {
    int count = numVerts();
    std::vector<resbuf> vertex{{10, point}};
    if (startWidth != 0 || endWidth != 0) vertex.insert(vertex.end(), {{40, startWidth}, {41, endWidth}});
    if (bulge != 0) vertex.push_back({42, bulge});
    if (index < 0 || index > count || !finite(vertex)) return Gcad::eBadValue;
    return change([&](Object& polyline) {
        auto place = polyline.groups.end();
        if (index < count) {
            place = polyline.groups.begin();
            for (int passed = -1;; ++place)
                if (place->restype == 10 && ++passed == index) break;
        }
        polyline.groups.insert(place, vertex.begin(), vertex.end());
        putGroup(polyline, "AcDbPolyline", {90, count + 1});
    });
}

Gcad::ErrorStatus GcDbPolyline::setClosed(bool closed) {
    return change([&](Object& polyline) {
        auto others = wholeOf(polyline, 70) & ~std::int64_t{1};
        putGroup(polyline, "AcDbPolyline", {70, others | (closed ? 1 : 0)});
    });
}

int GcDbPolyline::numVerts() const { return static_cast<int>(wholeOf(read(), 90)); }

Result<GcGePoint3d> GcDbPolyline::getPointAt(int index) const {
    if (auto status = fault("getPointAt"); status != Gcad::eOk) return status;
    auto& vertices = curve().vertices;
    if (index < 0 || std::cmp_greater_equal(index, vertices.size())) return Gcad::eBadValue;
    return Plane(read()).toWorld(vertices[static_cast<std::size_t>(index)].point);
}

Result<double> GcDbHatch::getArea() const {
    auto boundaries = boundariesOf(read());
    auto isPolyline = [](const Curve& boundary) { return !boundary.vertices.empty(); };
    if (boundaries.empty() || !std::ranges::all_of(boundaries, isPolyline)) return Gcad::eWrongKind;
    return filledArea(boundaries);
}

// The shape of these is known to the program that made them only.
Result<double> GcDbRegion::getArea() const { return Gcad::eWrongKind; }
Result<double> GcDbMPolygon::getArea() const { return Gcad::eWrongKind; }

Open<GcDbPoint> GcDbPoint::make(GcGePoint3d position) {
    return makeNew<GcDbPoint>(newEntity("POINT", {{100, "AcDbPoint"}, {10, position}}));
}

GcGePoint3d GcDbPoint::position() const { return pointOf(read(), 10); }

Open<GcDbSolid> GcDbSolid::make(GcGePoint3d a, GcGePoint3d b, GcGePoint3d c) {
    return makeNew<GcDbSolid>(newEntity("SOLID", {{100, "AcDbTrace"}, {10, a}, {11, b}, {12, c}, {13, c}}));
}

Open<GcDbText> GcDbText::make(GcGePoint3d position, std::string_view text) {
    return makeNew<GcDbText>(newEntity("TEXT", {{100, "AcDbText"},
                                                {10, position},
                                                {40, 2.5},
                                                {1, std::string(text)},
                                                {7, currentTextStyle()},
                                                {50, 0.0},
                                                {100, "AcDbText"}}));
}

Gcad::ErrorStatus GcDbText::setHeight(double height) {
    if (!(height > 0) || !std::isfinite(height)) return Gcad::eBadValue;
    return change([&](Object& text) { putGroup(text, "AcDbText", {40, height}); });
}

Gcad::ErrorStatus GcDbText::setRotation(double radians) {
    if (auto status = fault("setRotation"); status != Gcad::eOk) return status;
    if (!std::isfinite(radians)) return Gcad::eBadValue;
    return change([&](Object& text) { putGroup(text, "AcDbText", {50, degrees(radians)}); });
}

Gcad::ErrorStatus GcDbText::setTextStyle(GcDbObjectId id) {
    auto style = textStyleName(id);
    if (!style) return style.status;
    return change([&](Object& text) { putGroup(text, "AcDbText", {7, *style}); });
}

std::string GcDbText::textString() const { return textOf(read(), 1); }

Gcad::ErrorStatus GcDbMText::setTextStyle(GcDbObjectId id) {
    auto style = textStyleName(id);
    if (!style) return style.status;
    return change([&](Object& text) { putGroup(text, "AcDbMText", {7, *style}); });
}

Open<GcDbBlockReference> GcDbBlockReference::make(GcGePoint3d position, GcDbObjectId block) {
    auto* record = hostPresent() ? living(block, "BLOCK_RECORD") : nullptr;
    return makeNew<GcDbBlockReference>(
        newEntity("INSERT", {{100, "AcDbBlockReference"}, {2, record ? nameOf(*record) : ""}, {10, position}}));
}

Gcad::ErrorStatus GcDbBlockReference::setRotation(double radians) {
    if (!std::isfinite(radians)) return Gcad::eBadValue;
    return change([&](Object& reference) { putGroup(reference, {}, {50, degrees(radians)}); });
}

Gcad::ErrorStatus GcDbBlockReference::setScaleFactors(const GcGeScale3d& scale) {
    if (!finite({scale.x, scale.y, scale.z}) || scale.x == 0 || scale.y == 0 || scale.z == 0) return Gcad::eBadValue;
    return change([&](Object& reference) {
        for (auto [code, factor] : {std::pair(41, scale.x), std::pair(42, scale.y), std::pair(43, scale.z)})
            putGroup(reference, {}, {code, factor});
    });
}

Gcad::ErrorStatus GcDbBlockReference::setNormal(GcGeVector3d normal) {
    if (!finite({normal.x, normal.y, normal.z}) || normal == GcGeVector3d{}) return Gcad::eBadValue;
    auto place = position();
    return change([&](Object& reference) {
        host::setNormal(reference, {}, normal);
        putGroup(reference, {}, {10, Plane(reference).fromWorld(place)});
    });
}

GcGePoint3d GcDbBlockReference::position() const { return Plane(read()).toWorld(pointOf(read(), 10)); }

bool GcDbDynBlockReference::isDynamicBlock() const { return originalOf(reference_) != nullptr; }

GcDbObjectId GcDbDynBlockReference::dynamicBlockTableRecord() const {
    const auto* original = originalOf(reference_);
    return original ? idOf(*original) : GcDbObjectId{};
}

}  // namespace host
