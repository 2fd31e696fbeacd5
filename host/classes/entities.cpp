#include "host/entities.h"

#include <cmath>
#include <numbers>

#include "host/database.h"
#include "host/drawing/extents.h"
#include "host/drawing/plane.h"
#include "host/drawing/store.h"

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

std::string currentTextStyle() {
    auto* style = hostPresent() ? store().variable("$TEXTSTYLE") : nullptr;
    return style && !style->empty() ? style->front().rstring() : "Standard";
}

Result<std::string> textStyleName(GcDbObjectId id) {
    auto* style = living(id, "STYLE");
    if (!style) return Gcad::eNotFound;
    return nameOf(*style);
}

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
