#include "host/drawing/groups.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>

#include "support/text.h"

namespace host {

namespace {

// The first group of that code in the part behind a class marker, or anywhere without a marker; else the end of the
// part, and false. Behind a group 101 the codes are those of something embedded, such as the columns of a paragraph.
template <class Groups> auto search(Groups& groups, std::string_view marker, int code) {
    auto at = groups.begin();
    if (!marker.empty()) {
        at = std::find_if(at, groups.end(), [&](auto& g) { return g.restype == 100 && g.rstring() == marker; });
        if (at != groups.end()) ++at;
    }
    const auto isEnd = [&](auto& g) { return g.restype == 101 || (g.restype == 100 && !marker.empty()); };
    while (at != groups.end() && at->restype != code && !isEnd(*at)) ++at;
    return std::pair(at, at != groups.end() && at->restype == code);
}

constexpr auto kRecordTypes = std::to_array<std::string_view>(
    {"VPORT", "LTYPE", "LAYER", "STYLE", "VIEW", "UCS", "APPID", "DIMSTYLE", "BLOCK_RECORD"});

// The name of an entry and, behind it, the handle; damaged files have names alone.
bool isEntry(const resbuf& name, const resbuf& its) {
    return name.restype == 3 && its.restype != 3 && std::holds_alternative<std::string>(its.value);
}

}  // namespace

const resbuf* findGroup(const Object& object, int code, std::string_view marker) {
    auto [group, found] = search(object.groups, marker, code);
    return found ? &*group : nullptr;
}

void putGroup(Object& object, std::string_view marker, resbuf group) {
    auto [place, found] = search(object.groups, marker, group.restype);
    if (found)
        *place = std::move(group);
    else
        object.groups.insert(place, std::move(group));
}

void dropGroup(Object& object, std::string_view marker, int code) {
    auto [group, found] = search(object.groups, marker, code);
    if (found) object.groups.erase(group);
}

std::string textOf(const Object& object, int code, std::string_view otherwise, std::string_view marker) {
    auto* group = findGroup(object, code, marker);
    auto* text = group ? std::get_if<std::string>(&group->value) : nullptr;
    return text ? *text : std::string(otherwise);
}

std::string nameOf(const Object& object) { return textOf(object, 2); }

double realOf(const Object& object, int code, double otherwise, std::string_view marker) {
    auto* group = findGroup(object, code, marker);
    auto* real = group ? std::get_if<double>(&group->value) : nullptr;
    return real ? *real : otherwise;
}

std::int64_t wholeOf(const Object& object, int code, std::int64_t otherwise, std::string_view marker) {
    auto* group = findGroup(object, code, marker);
    auto* whole = group ? std::get_if<std::int64_t>(&group->value) : nullptr;
    return whole ? *whole : otherwise;
}

GcGePoint3d pointIn(const resbuf& group, GcGePoint3d otherwise) {
    if (auto* flat = std::get_if<GcGePoint2d>(&group.value)) return {flat->x, flat->y, otherwise.z};
    auto* point = std::get_if<GcGePoint3d>(&group.value);
    return point ? *point : otherwise;
}

GcGePoint3d pointOf(const Object& object, int code, GcGePoint3d otherwise, std::string_view marker) {
    auto* group = findGroup(object, code, marker);
    return group ? pointIn(*group, otherwise) : otherwise;
}

std::uint64_t handleOf(const Object& object, int code, std::string_view marker) {
    return readHandle(textOf(object, code, {}, marker)).value_or(0);
}

std::vector<std::uint64_t> handlesOf(const Object& object, int code) {
    std::vector<std::uint64_t> handles;
    for (auto& group : object.groups)
        if (group.restype == code) handles.push_back(readHandle(group.rstring()).value_or(0));
    return handles;
}

void putName(Object& record, std::string_view name) {
    putGroup(record, {}, {2, std::string(name)});
    for (auto& part : record.parts) {
        if (part.type != "BLOCK") continue;
        for (auto& group : part.groups)
            if (group.restype == 2 || group.restype == 3) group.setString(std::string(name));
        const auto otherFlags = wholeOf(part, 70) & ~std::int64_t{1};  // 1: anonymous, which others purge unasked
        putGroup(part, "AcDbBlockBegin", {70, otherFlags | (name.starts_with('*') ? 1 : 0)});
    }
}

std::vector<std::pair<std::string_view, std::uint64_t>> entriesOf(const Object& dictionary) {
    std::vector<std::pair<std::string_view, std::uint64_t>> entries;
    auto& groups = dictionary.groups;
    for (std::size_t i = 0; i + 1 < groups.size(); ++i)
        if (isEntry(groups[i], groups[i + 1]))
            entries.emplace_back(groups[i].rstring(), readHandle(groups[i + 1].rstring()).value_or(0));
    return entries;
}

std::uint64_t entryOf(const Object& dictionary, std::string_view key) {
    for (auto& [name, handle] : entriesOf(dictionary))
        if (support::sameIgnoringCase(name, key)) return handle;
    return 0;
}

void putEntry(Object& dictionary, std::string_view key, std::uint64_t handle) {
    auto& groups = dictionary.groups;
    auto old = std::ranges::adjacent_find(groups, [&](auto& name, auto& its) {
        return isEntry(name, its) && support::sameIgnoringCase(name.rstring(), key);
    });
    if (old == groups.end()) old = groups.insert(old, {{3, std::string(key)}, {350, ""}});
    old[1].setString(handleText(handle));
}

void dropEntries(Object& dictionary, const std::function<bool(std::uint64_t)>& unwanted) {
    auto& groups = dictionary.groups;
    auto kept = groups.begin();
    for (auto group = groups.begin(); group != groups.end(); ++group) {
        const bool entry = group + 1 != groups.end() && isEntry(group[0], group[1]);
        if (entry && unwanted(readHandle(group[1].rstring()).value_or(0))) {
            ++group;
            continue;
        }
        if (kept != group) *kept = std::move(*group);
        ++kept;
    }
    groups.erase(kept, groups.end());
}

bool finite(const GcGePoint3d& point) {
    return std::isfinite(point.x) && std::isfinite(point.y) && std::isfinite(point.z);
}

bool finite(std::span<const resbuf> groups) {
    struct Test {
        bool operator()(double value) const { return std::isfinite(value); }
        bool operator()(const GcGePoint2d& point) const { return std::isfinite(point.x) && std::isfinite(point.y); }
        bool operator()(const GcGePoint3d& point) const { return finite(point); }
        bool operator()(const std::string&) const { return true; }
        bool operator()(std::int64_t) const { return true; }
    };
    return std::ranges::all_of(groups, [](auto& group) { return std::visit(Test(), group.value); });
}

std::string handleText(std::uint64_t handle) {
    std::array<char, 16> digits{};
    auto end = std::to_chars(digits.data(), digits.data() + digits.size(), handle, 16).ptr;
    std::transform(digits.data(), end, digits.data(), [](char c) { return c >= 'a' ? static_cast<char>(c - 32) : c; });
    return {digits.data(), end};
}

std::optional<std::uint64_t> readHandle(std::string_view text) {
    std::uint64_t handle = 0;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), handle, 16);
    if (error != std::errc() || end != text.data() + text.size() || handle == 0) return {};
    return handle;
}

std::string trueClass(const Object& object) {
    if (object.type == "SOLID") return "GcDbSolid";
    if (object.type == "REGION") return "GcDbRegion";  // its last marker is that of all solid bodies
    if (object.type == "TABLE") {
        auto records = nameOf(object);
        if (records == "BLOCK_RECORD") return "GcDbBlockTable";
        if (records == "LAYER") return "GcDbLayerTable";
        if (records == "LTYPE") return "GcDbLinetypeTable";
        if (records == "STYLE") return "GcDbTextStyleTable";
    }
    auto last =
        std::find_if(object.groups.rbegin(), object.groups.rend(), [](auto& group) { return group.restype == 100; });
    if (last == object.groups.rend() || last->rstring().size() < 3) return "GcDbObject";
    return "Gc" + last->rstring().substr(2);
}

bool isRecord(const Object& object) { return std::ranges::find(kRecordTypes, object.type) != kRecordTypes.end(); }

bool isSpace(const Object& object) {
    const auto name = support::lower(nameOf(object));
    return object.type == "BLOCK_RECORD" && (name.starts_with("*model_space") || name.starts_with("*paper_space"));
}

bool isFixed(const Object& object) {
    static constexpr std::array<std::pair<std::string_view, std::string_view>, 7> fixed{
        {{"LAYER", "0"},
         {"LTYPE", "ByLayer"},
         {"LTYPE", "ByBlock"},
         {"LTYPE", "Continuous"},
         {"STYLE", "Standard"},
         {"BLOCK_RECORD", GCDB_MODEL_SPACE},
         {"BLOCK_RECORD", GCDB_PAPER_SPACE}}};
    return std::ranges::any_of(fixed, [&](auto& record) {
        return record.first == object.type && support::sameIgnoringCase(record.second, nameOf(object));
    });
}

int lastPlaceOf(const Object& entity) {
    static constexpr auto known = std::to_array<std::pair<std::string_view, int>>(
        {{"LINE", 11},       {"CIRCLE", 10},      {"ARC", 10},         {"ELLIPSE", 10},       {"SPLINE", 11},
         {"LWPOLYLINE", 10}, {"POLYLINE", 10},    {"VERTEX", 10},      {"MLINE", 11},         {"XLINE", 10},
         {"RAY", 10},        {"POINT", 10},       {"TEXT", 11},        {"ATTDEF", 11},        {"ATTRIB", 11},
         {"MTEXT", 10},      {"INSERT", 10},      {"ACAD_TABLE", 10},  {"SHAPE", 10},         {"SOLID", 13},
         {"TRACE", 13},      {"3DFACE", 13},      {"MESH", 10},        {"HATCH", 11},         {"MPOLYGON", 10},
         {"LEADER", 10},     {"TOLERANCE", 10},   {"DIMENSION", 16},   {"ARC_DIMENSION", 17}, {"IMAGE", 10},
         {"WIPEOUT", 10},    {"PDFUNDERLAY", 10}, {"DWFUNDERLAY", 10}, {"DGNUNDERLAY", 10},   {"SEQEND", 10}});
    const auto found = std::ranges::find(known, entity.type, &std::pair<std::string_view, int>::first);
    return found == known.end() ? 0 : found->second;
}

bool isEntity(const Object& object) {
    return std::ranges::any_of(object.groups,
                               [](auto& group) { return group.restype == 100 && group.rstring() == "AcDbEntity"; });
}

bool isKindOf(const Object& object, std::string_view wanted) {
    if (wanted == "GcDbObject") return true;
    if (wanted == "GcDbEntity") return isEntity(object);
    auto own = trueClass(object);
    if (own == wanted) return true;
    if (wanted == "GcDbCurve") {
        static constexpr std::array curves{"GcDbLine",       "GcDbArc",        "GcDbCircle",  "GcDbPolyline",
                                           "GcDb2dPolyline", "GcDb3dPolyline", "GcDbEllipse", "GcDbSpline"};
        return std::ranges::find(curves, own) != curves.end();
    }
    if (wanted == "GcDbBlockReference") return own == "GcDbMInsertBlock";  // in rows and columns
    return wanted == "GcDbText" && (own == "GcDbAttributeDefinition" || own == "GcDbAttribute");
}

Object newRecord(std::string_view type, std::string_view marker, std::vector<resbuf> more) {
    Object record{.type = std::string(type),
                  .groups = {{100, "AcDbSymbolTableRecord"}, {100, std::string(marker)}, {2, ""}}};
    record.groups.insert(record.groups.end(), more.begin(), more.end());
    return record;
}

Object newLayer() {
    return newRecord("LAYER", "AcDbLayerTableRecord", {{70, 0}, {62, 7}, {6, "Continuous"}, {290, 1}, {370, -3}});
}

Object newBlock(std::string_view name) {
    auto record = newRecord("BLOCK_RECORD", "AcDbBlockTableRecord", {});
    record.parts = {
        {.type = "BLOCK",
         .groups = {{100, "AcDbEntity"}, {8, "0"}, {100, "AcDbBlockBegin"}, {2, ""}, {70, 0}, {10, GcGePoint3d{}}}},
        {.type = "ENDBLK", .groups = {{100, "AcDbEntity"}, {8, "0"}, {100, "AcDbBlockEnd"}}}};
    putName(record, name);
    return record;
}

}  // namespace host
