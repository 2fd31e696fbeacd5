#include "host/dxf/old.h"

#include <algorithm>
#include <array>
#include <iterator>
#include <optional>
#include <string_view>

#include "host/dxf/encoding.h"

// Old programs, and people who write a drawing by hand, leave out what newer programs need.
namespace host::dxf {

namespace {

// Groups that every entity may have; they stand behind the marker of all entities.
constexpr std::array kCommon{6, 8, 48, 60, 62, 67, 284, 347, 348, 370, 390, 410, 420, 430, 440};

// The markers of the classes below. Groups of these codes, or all when there are none, stand behind the second marker.
struct Markers {
    std::string_view first, second = {};
    std::array<int, 8> behindSecond = {};
};
struct TypeMarkers {
    std::string_view type;
    Markers markers;
};
constexpr std::array kMarkers{
    TypeMarkers{"LINE", {"AcDbLine"}},
    TypeMarkers{"LWPOLYLINE", {"AcDbPolyline"}},
    TypeMarkers{"CIRCLE", {"AcDbCircle"}},
    TypeMarkers{"ARC", {"AcDbCircle", "AcDbArc", {50, 51}}},
    TypeMarkers{"ELLIPSE", {"AcDbEllipse"}},
    TypeMarkers{"SPLINE", {"AcDbSpline"}},
    TypeMarkers{"POINT", {"AcDbPoint"}},
    TypeMarkers{"SOLID", {"AcDbTrace"}},
    TypeMarkers{"TRACE", {"AcDbTrace"}},
    TypeMarkers{"3DFACE", {"AcDbFace"}},
    TypeMarkers{"SHAPE", {"AcDbShape"}},
    TypeMarkers{"TEXT", {"AcDbText", "AcDbText", {73}}},
    TypeMarkers{"ATTDEF", {"AcDbText", "AcDbAttributeDefinition", {2, 3, 70, 73, 74}}},
    TypeMarkers{"ATTRIB", {"AcDbText", "AcDbAttribute", {2, 70, 73, 74}}},
    TypeMarkers{"MTEXT", {"AcDbMText"}},
    TypeMarkers{"HATCH", {"AcDbHatch"}},
    TypeMarkers{"INSERT", {"AcDbBlockReference"}},
    TypeMarkers{"IMAGE", {"AcDbRasterImage"}},
    TypeMarkers{"VIEWPORT", {"AcDbViewport"}},
    TypeMarkers{"BLOCK", {"AcDbBlockBegin"}},
    TypeMarkers{"ENDBLK", {"AcDbBlockEnd"}},
    TypeMarkers{"VPORT", {"AcDbViewportTableRecord"}},
    TypeMarkers{"LTYPE", {"AcDbLinetypeTableRecord"}},
    TypeMarkers{"LAYER", {"AcDbLayerTableRecord"}},
    TypeMarkers{"STYLE", {"AcDbTextStyleTableRecord"}},
    TypeMarkers{"VIEW", {"AcDbViewTableRecord"}},
    TypeMarkers{"UCS", {"AcDbUCSTableRecord"}},
    TypeMarkers{"APPID", {"AcDbRegAppTableRecord"}},
    TypeMarkers{"DIMSTYLE", {"AcDbDimStyleTableRecord"}},
    TypeMarkers{"BLOCK_RECORD", {"AcDbBlockTableRecord"}},
};

Markers markersOf(const Object& object) {
    const auto flags = wholeOf(object, 70);
    if (object.type == "POLYLINE") {
        if (flags & 8) return {"AcDb3dPolyline"};
        if (flags & 16) return {"AcDbPolygonMesh"};
        if (flags & 64) return {"AcDbPolyFaceMesh"};
        return {"AcDb2dPolyline"};
    }
    if (object.type == "VERTEX") {
        if (flags & 32) return {"AcDbVertex", "AcDb3dPolylineVertex"};
        if (flags & 64) return {"AcDbVertex", flags & 128 ? "AcDbPolyFaceMeshVertex" : "AcDbPolygonMeshVertex"};
        if (flags & 128) return {"AcDbFaceRecord"};
        return {"AcDbVertex", "AcDb2dVertex"};
    }
    if (object.type == "DIMENSION") {
        static constexpr std::array<std::string_view, 7> kinds{
            "AcDbAlignedDimension", "AcDbAlignedDimension",       "AcDb2LineAngularDimension", "AcDbDiametricDimension",
            "AcDbRadialDimension",  "AcDb3PointAngularDimension", "AcDbOrdinateDimension"};
        const auto kind = static_cast<std::size_t>(flags & 7);
        return {"AcDbDimension", kinds[kind % kinds.size()], {12, 13, 14, 15, 16, 40, 50, 52}};
    }
    const auto known = std::ranges::find(kMarkers, object.type, &TypeMarkers::type);
    return known == kMarkers.end() ? Markers{} : known->markers;
}

bool isMarker(const resbuf& group) { return group.restype == 100; }

void putMarkers(Object& object, std::string_view ofAll) {
    const auto markers = markersOf(object);
    if (markers.first.empty() && isEntity(object)) return;
    auto old = std::move(object.groups);
    if (!markers.first.empty()) std::erase_if(old, isMarker);
    auto& groups = object.groups = {{100, std::string(ofAll)}};
    auto take = [&](auto belongsHere) {
        const auto rest = std::stable_partition(old.begin(), old.end(), belongsHere);
        groups.insert(groups.end(), std::move_iterator(old.begin()), std::move_iterator(rest));
        old.erase(old.begin(), rest);
    };
    auto among = [](const auto& codes) {
        return [&codes](const resbuf& group) { return std::ranges::find(codes, group.restype) != codes.end(); };
    };
    if (ofAll == "AcDbEntity") take(among(kCommon));
    if (!markers.first.empty()) groups.push_back({100, std::string(markers.first)});
    if (!markers.second.empty()) {
        const bool all = markers.behindSecond[0] == 0;
        take([&](const resbuf& group) { return !all && !among(markers.behindSecond)(group); });
        groups.push_back({100, std::string(markers.second)});
    }
    take([](const resbuf&) { return true; });
    if (object.type == "DIMENSION" && (wholeOf(object, 70) & 7) == 0) groups.push_back({100, "AcDbRotatedDimension"});
}

// The height of a flat polyline; nothing when its vertices lie at several. Some programs write the height of a contour
// line at its vertices only.
std::optional<double> elevationOf(const Object& polyline) {
    const double own = pointOf(polyline, 10).z;
    std::optional<double> common;
    for (auto& part : polyline.parts) {
        if (part.type != "VERTEX") continue;
        const double height = pointOf(part, 10).z;
        if (height != common.value_or(height)) return {};
        common = height;
    }
    if (own == 0) return common.value_or(0);
    return common.value_or(0) == 0 || common == own ? std::optional(own) : std::nullopt;
}

// A flat polyline without fitted curves, in the form with all vertices in one object.
bool isLight(const Object& polyline) {
    return (wholeOf(polyline, 70) & ~std::int64_t{1 | 128}) == 0 && elevationOf(polyline) &&
           std::ranges::all_of(polyline.parts, [](auto& part) {
               return part.xdata.empty() && part.extensionDictionary == 0 && wholeOf(part, 70) == 0;
           });
}

void makeLight(Object& polyline) {
    static constexpr std::string_view marker = "AcDb2dPolyline";
    const double startWidth = realOf(polyline, 40, 0, marker), endWidth = realOf(polyline, 41, 0, marker);
    std::vector<resbuf> vertices;
    std::int64_t count = 0;
    for (auto& vertex : polyline.parts) {
        if (vertex.type != "VERTEX") continue;
        ++count;
        const auto point = pointOf(vertex, 10);
        const double start = realOf(vertex, 40, startWidth), end = realOf(vertex, 41, endWidth);
        vertices.push_back({10, GcGePoint2d{point.x, point.y}});
        if (start != 0 || end != 0) vertices.insert(vertices.end(), {{40, start}, {41, end}});
        if (const double bulge = realOf(vertex, 42); bulge != 0) vertices.push_back({42, bulge});
    }

    auto& groups = polyline.groups;
    const double elevation = elevationOf(polyline).value_or(0);
    std::vector<resbuf> own{{100, "AcDbPolyline"}, {90, count}, {70, wholeOf(polyline, 70, 0, marker)}};
    if (elevation != 0) own.push_back({38, elevation});
    for (const int code : {39, 210})
        if (const auto* group = findGroup(polyline, code, marker)) own.push_back(*group);
    groups.erase(std::ranges::find_if(groups, [](auto& group) { return isMarker(group) && group.rstring() == marker; }),
                 groups.end());
    groups.insert(groups.end(), own.begin(), own.end());
    groups.insert(groups.end(), vertices.begin(), vertices.end());
    polyline.type = "LWPOLYLINE";
    polyline.parts.clear();
}

// Programs that share one old library write layer and look behind the second marker.
void gatherCommon(Object& entity) {
    if (findGroup(entity, 8, "AcDbEntity") || !findGroup(entity, 8)) return;
    for (const int code : {8, 6, 62, 370, 48}) {
        const auto* group = findGroup(entity, code);
        if (!group || findGroup(entity, code, "AcDbEntity")) continue;
        auto moved = *group;
        dropGroup(entity, {}, code);
        putGroup(entity, "AcDbEntity", std::move(moved));
    }
}

}  // namespace

bool gatherPoints(Object& entity) {
    if (markersOf(entity).first.empty()) return true;  // what its numbers mean is unknown
    constexpr std::size_t kFew = 100;                  // entities with single points have no more groups
    auto& groups = entity.groups;
    bool whole = true;
    for (std::size_t i = 0; i < groups.size(); ++i) {
        const int code = groups[i].restype;
        const auto* x = std::get_if<double>(&groups[i].value);
        if (!x || !beginsPoint(code)) continue;
        const auto takeLater = [&](int wanted) -> std::optional<double> {
            if (groups.size() > kFew) return {};
            const auto from = groups.begin() + static_cast<std::ptrdiff_t>(i);
            const auto found = std::find_if(from, groups.end(), [&](auto& group) { return group.restype == wanted; });
            if (found == groups.end()) return {};
            const double value = found->rreal();
            groups.erase(found);
            return value;
        };
        const auto y = takeLater(code + 10), z = takeLater(code + 20);
        if (z)
            groups[i].value = GcGePoint3d{*x, y.value_or(0), *z};
        else
            groups[i].value = GcGePoint2d{*x, y.value_or(0)};
        whole = whole && y;
    }
    return whole;
}

void modernizeEntity(Object& entity) {
    gatherCommon(entity);
    if (std::ranges::count_if(entity.groups, isMarker) < 2 || !isEntity(entity)) putMarkers(entity, "AcDbEntity");
    for (auto& part : entity.parts) modernizeEntity(part);
    const bool sequence = entity.type == "POLYLINE" || !entity.parts.empty();
    if (sequence && (entity.parts.empty() || entity.parts.back().type != "SEQEND"))
        entity.parts.push_back({.type = "SEQEND", .groups = {{100, "AcDbEntity"}}, .fromFile = true});
    if (entity.type == "INSERT") {
        dropGroup(entity, {}, 66);
        if (sequence) putGroup(entity, {}, {66, 1});
    }
    if (entity.type == "POLYLINE" && trueClass(entity) == "GcDb2dPolyline" && isLight(entity)) makeLight(entity);
    if (entity.type == "LWPOLYLINE")  // the number is what others count on
        putGroup(entity, {}, {90, std::ranges::count(entity.groups, 10, &resbuf::restype)});
}

void modernizeRecord(Object& record) {
    if (std::ranges::count_if(record.groups, isMarker) < 2) putMarkers(record, "AcDbSymbolTableRecord");
    if (record.type != "LTYPE") return;
    std::vector<resbuf> groups;
    for (auto& group : record.groups) {
        // Every dash says whether it shows a text.
        if (!groups.empty() && groups.back().restype == 49 && group.restype != 74) groups.push_back({74, 0});
        groups.push_back(std::move(group));
    }
    if (!groups.empty() && groups.back().restype == 49) groups.push_back({74, 0});
    record.groups = std::move(groups);
}

}  // namespace host::dxf
