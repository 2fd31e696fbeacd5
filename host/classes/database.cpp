#include "host/database.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <unordered_set>

#include "host/dictionary.h"
#include "host/drawing/extents.h"
#include "host/drawing/store.h"
#include "support/text.h"

namespace host {

namespace {

template <class Record> constexpr std::string_view kRecordType = "";
template <> constexpr std::string_view kRecordType<GcDbBlockTableRecord> = "BLOCK_RECORD";
template <> constexpr std::string_view kRecordType<GcDbLayerTableRecord> = "LAYER";
template <> constexpr std::string_view kRecordType<GcDbLinetypeTableRecord> = "LTYPE";
template <> constexpr std::string_view kRecordType<GcDbTextStyleTableRecord> = "STYLE";

constexpr std::string_view kLayer = "AcDbLayerTableRecord", kLinetype = "AcDbLinetypeTableRecord",
                           kStyle = "AcDbTextStyleTableRecord", kBlock = "AcDbBlockTableRecord";

bool validName(std::string_view name, bool anonymousAllowed) {
    if (anonymousAllowed && name.starts_with('*')) name.remove_prefix(1);
    return !name.empty() && name.size() <= 255 && name.find_first_of("<>/\\\":;?*|=`") == name.npos &&
           std::ranges::none_of(name, [](char c) { return static_cast<unsigned char>(c) < 0x20 || c == 0x7f; });
}

template <class Table>
Result<Open<Table>> openTable(std::string_view call, std::string_view recordType, GcDb::OpenMode mode) {
    if (auto status = fault(call); status != Gcad::eOk) return status;
    return openAs<Table>(idOf(store().table(recordType)), mode, Asked::kByName);
}

Object newRecord(std::string_view type, std::string_view marker, std::vector<resbuf> more) {
    Object record{.type = std::string(type),
                  .groups = {{100, "AcDbSymbolTableRecord"}, {100, std::string(marker)}, {2, ""}}};
    record.groups.insert(record.groups.end(), more.begin(), more.end());
    return record;
}

// The handles of the layers that entities lie on, as of the last generateUsageData.
struct Usage {
    std::uint32_t drawing = 0;
    std::unordered_set<std::uint64_t> layers = {};
};
Usage& usage() {
    static Usage last;
    return last;
}

bool leadsTo(Store& drawing, const Object* block, std::uint64_t wanted, std::unordered_set<std::uint64_t>& seen) {
    if (!block || block->handle == wanted) return block != nullptr;
    if (!seen.insert(block->handle).second) return false;
    return std::ranges::any_of(drawing.living(block->members), [&](auto* entity) {
        return entity->type == "INSERT" &&
               leadsTo(drawing, drawing.named("BLOCK_RECORD", nameOf(*entity)), wanted, seen);
    });
}

// Lengths and places in the groups of an entity. Those of types that are not here are unknown: they can only be
// compared between equal origins.
struct Measures {
    std::string_view type;
    int lastPoint;  // groups 10 up to this one are points that move with the entity
    int length;     // a real group that is one; other reals are ratios, angles and so on
};
const Measures* measuresOf(const Object& entity) {
    static constexpr std::array<Measures, 14> known{{{"LINE", 11, 0},
                                                     {"CIRCLE", 10, 40},
                                                     {"ARC", 10, 40},
                                                     {"LWPOLYLINE", 10, 0},
                                                     {"ELLIPSE", 10, 0},
                                                     {"SPLINE", 11, 0},
                                                     {"POINT", 10, 0},
                                                     {"MTEXT", 10, 40},
                                                     {"TEXT", 11, 40},
                                                     {"ATTDEF", 11, 40},
                                                     {"INSERT", 10, 0},
                                                     {"IMAGE", 10, 0},
                                                     {"SOLID", 13, 0},
                                                     {"HATCH", 11, 0}}};
    auto found = std::ranges::find(known, entity.type, &Measures::type);
    const bool flat = pointOf(entity, 210, {0, 0, 1}) == GcGePoint3d{0, 0, 1};
    return found != known.end() && flat ? found : nullptr;
}

bool isPoint(const resbuf& group) {
    return std::holds_alternative<GcGePoint2d>(group.value) || std::holds_alternative<GcGePoint3d>(group.value);
}

// The boundary of a clipped reference hangs on it, in objects that nobody here reads.
bool mayBeClipped(const Object& entity) { return entity.type == "INSERT" && entity.extensionDictionary != 0; }

bool sameGroups(const Object& a, const Object& b, const GcGeVector3d& shift, double tolerance) {
    if (a.type != b.type || a.groups.size() != b.groups.size() || a.parts.size() != b.parts.size()) return false;
    if (mayBeClipped(a) || mayBeClipped(b)) return false;
    const auto* measures = measuresOf(a);
    if (shift != GcGeVector3d{} && (!measures || !a.parts.empty())) return false;

    const double rounding = std::min(tolerance, 1e-6);  // of ratios and angles: a millimetre over a kilometre
    auto same = [&](const resbuf& one, const resbuf& other) {
        if (one.restype != other.restype || one.value.index() != other.value.index()) return false;
        if (one.restype == 330) return true;  // what a hatch was drawn from: nobody sees that
        if (auto* real = std::get_if<double>(&one.value)) {
            const bool length = measures && one.restype == measures->length;
            return std::abs(*real - other.rreal()) <= (length ? tolerance : rounding);
        }
        if (!isPoint(one)) return one.value == other.value;
        const bool place = measures && one.restype <= measures->lastPoint;
        const auto from = pointIn(one), to = pointIn(other);
        const auto by = place ? shift : GcGeVector3d{};
        const double apart =
            std::max({std::abs(from.x + by.x - to.x), std::abs(from.y + by.y - to.y), std::abs(from.z + by.z - to.z)});
        return apart <= (place ? tolerance : rounding);
    };
    return std::ranges::equal(a.groups, b.groups, same) &&
           std::ranges::equal(a.parts, b.parts,
                              [&](auto& one, auto& other) { return sameGroups(one, other, shift, tolerance); });
}

}  // namespace

bool wouldContainItself(Store& drawing, std::uint64_t space, const Object& block) {
    std::unordered_set<std::uint64_t> seen;
    return space != drawing.modelSpace() && leadsTo(drawing, &block, space, seen);
}

Gcad::ErrorStatus GcDbObject::setName(std::string_view name) {
    if (auto status = writable(); status != Gcad::eOk) return status;
    if (auto status = fault("setName"); status != Gcad::eOk) return status;
    auto& record = read();
    if (!validName(name, record.type == "BLOCK_RECORD")) return Gcad::eBadValue;
    if (isNew(*this)) return change([&](Object& fresh) { putName(fresh, name); });
    if (isFixed(record)) return Gcad::eReadOnly;
    auto* taken = store().named(record.type, name);
    if (taken && taken != &record) return Gcad::eTaken;
    store().rename(*opening()->object, name);
    return Gcad::eOk;
}

// Symbol tables

template <class Record> bool GcDbSymbolTable<Record>::has(std::string_view name) const {
    read();
    return store().named(kRecordType<Record>, name) != nullptr;
}

template <class Record>
Result<Open<Record>> GcDbSymbolTable<Record>::getAt(std::string_view name, GcDb::OpenMode mode) const {
    if (auto status = fault("getAt"); status != Gcad::eOk) return status;
    read();
    auto* record = store().named(kRecordType<Record>, name);
    if (!record) return Gcad::eNotFound;
    return openAs<Record>(idOf(*record), mode, Asked::kByName);
}

template <class Record> Result<GcDbObjectId> GcDbSymbolTable<Record>::getObjIdAt(std::string_view name) const {
    read();
    auto* record = store().named(kRecordType<Record>, name);
    if (!record) return Gcad::eNotFound;
    return idOf(*record);
}

template <class Record> Gcad::ErrorStatus GcDbSymbolTable<Record>::add(Record& record) {
    if (auto status = fault("add"); status != Gcad::eOk) return status;
    if (auto status = writable(); status != Gcad::eOk) return status;
    if (!isNew(record)) return Gcad::eTaken;
    auto name = nameOf(record.read());
    if (name.empty()) return Gcad::eBadValue;
    if (store().named(kRecordType<Record>, name)) return Gcad::eTaken;
    adopt(record, read().handle);
    return Gcad::eOk;
}

template <class Record> std::vector<std::string> GcDbSymbolTable<Record>::names() const {
    std::vector<std::string> all;
    for (auto* record : store().living(read().members))
        if (auto name = nameOf(*record); !name.empty()) all.push_back(std::move(name));  // files of shapes have none
    return all;
}

template class GcDbSymbolTable<GcDbBlockTableRecord>;
template class GcDbSymbolTable<GcDbLayerTableRecord>;
template class GcDbSymbolTable<GcDbLinetypeTableRecord>;
template class GcDbSymbolTable<GcDbTextStyleTableRecord>;

void GcDbLayerTable::generateUsageData() {
    auto& drawing = store();
    std::unordered_set<std::string> names;
    for (auto* block : drawing.living(drawing.table("BLOCK_RECORD").members)) {
        if (nameOf(*block).starts_with("*T")) continue;  // pictures of native tables
        for (auto* entity : drawing.living(block->members)) {
            names.insert(textOf(*entity, 8));
            for (auto& part : entity->parts)
                if (part.type == "ATTRIB") names.insert(textOf(part, 8));
        }
    }
    usage() = {.drawing = drawing.number};
    for (auto& name : names)
        if (auto* layer = drawing.named("LAYER", name)) usage().layers.insert(layer->handle);
}

// Layers

Open<GcDbLayerTableRecord> GcDbLayerTableRecord::make() {
    return makeNew<GcDbLayerTableRecord>(
        newRecord("LAYER", kLayer, {{70, 0}, {62, 7}, {6, "Continuous"}, {290, 1}, {370, -3}}));
}

Gcad::ErrorStatus GcDbLayerTableRecord::setColor(const GcCmColor& color) {
    if (!color.isByColor() && (color.colorIndex() < 1 || color.colorIndex() > 255)) return Gcad::eBadValue;
    return change([&](Object& layer) {
        bool off = wholeOf(layer, 62) < 0;
        std::int64_t index = color.isByColor() ? 7 : color.colorIndex();
        putGroup(layer, kLayer, {62, off ? -index : index});
        if (color.isByColor())
            putGroup(layer, kLayer, {420, color.red() << 16 | color.green() << 8 | color.blue()});
        else
            dropGroup(layer, kLayer, 420);
    });
}

Gcad::ErrorStatus GcDbLayerTableRecord::setLineWeight(GcDb::LineWeight width) {
    return change([&](Object& layer) { putGroup(layer, kLayer, {370, static_cast<int>(width)}); });
}

Gcad::ErrorStatus GcDbLayerTableRecord::setLinetypeObjectId(GcDbObjectId id) {
    auto* linetype = living(id, "LTYPE");
    if (!linetype) return Gcad::eNotFound;
    const auto name = nameOf(*linetype);
    if (name == "ByLayer" || name == "ByBlock") return Gcad::eWrongKind;  // only objects refer to something else
    return change([&](Object& layer) { putGroup(layer, kLayer, {6, name}); });
}

Gcad::ErrorStatus GcDbLayerTableRecord::setIsPlottable(bool plotted) {
    return change([&](Object& layer) { putGroup(layer, kLayer, {290, plotted ? 1 : 0}); });
}

Gcad::ErrorStatus GcDbLayerTableRecord::setIsLocked(bool locked) {
    return change([&](Object& layer) {
        auto others = wholeOf(layer, 70) & ~std::int64_t{4};
        putGroup(layer, kLayer, {70, others | (locked ? 4 : 0)});
    });
}

GcCmColor GcDbLayerTableRecord::color() const {
    GcCmColor color;
    color.setColorIndex(static_cast<int>(std::abs(wholeOf(read(), 62, 7))));
    if (findGroup(read(), 420)) {
        auto rgb = static_cast<int>(wholeOf(read(), 420));
        color.setRGB(rgb >> 16 & 255, rgb >> 8 & 255, rgb & 255);
    }
    return color;
}

GcDb::LineWeight GcDbLayerTableRecord::lineWeight() const {
    return static_cast<GcDb::LineWeight>(wholeOf(read(), 370, -3));
}

GcDbObjectId GcDbLayerTableRecord::linetypeObjectId() const {
    auto* linetype = store().named("LTYPE", textOf(read(), 6));
    return linetype ? idOf(*linetype) : GcDbObjectId{};
}

std::string GcDbLayerTableRecord::description() const {
    auto data = xData("AcAecLayerStandard");
    std::erase_if(data, [](auto& item) { return item.restype != 1000; });
    return data.size() < 2 ? std::string() : data[1].rstring();
}

bool GcDbLayerTableRecord::isPlottable() const {
    return wholeOf(read(), 290, 1) != 0 && !support::sameIgnoringCase(nameOf(read()), "Defpoints");
}

bool GcDbLayerTableRecord::isInUse() const {
    return usage().drawing == store().number && usage().layers.contains(read().handle);
}

bool GcDbLayerTableRecord::isLocked() const { return (wholeOf(read(), 70) & 4) != 0; }

// Text styles and linetypes

Open<GcDbTextStyleTableRecord> GcDbTextStyleTableRecord::make() {
    return makeNew<GcDbTextStyleTableRecord>(newRecord(
        "STYLE", kStyle, {{70, 0}, {40, 0.0}, {41, 1.0}, {50, 0.0}, {71, 0}, {42, 2.5}, {3, "txt"}, {4, ""}}));
}

Gcad::ErrorStatus GcDbTextStyleTableRecord::setFileName(std::string_view font) {
    return change([&](Object& style) { putGroup(style, kStyle, {3, std::string(font)}); });
}

Open<GcDbLinetypeTableRecord> GcDbLinetypeTableRecord::make() {
    return makeNew<GcDbLinetypeTableRecord>(
        newRecord("LTYPE", kLinetype, {{70, 0}, {3, ""}, {72, 65}, {73, 0}, {40, 0.0}}));
}

Gcad::ErrorStatus GcDbLinetypeTableRecord::setAsciiDescription(std::string_view text) {
    return change([&](Object& linetype) { putGroup(linetype, kLinetype, {3, std::string(text)}); });
}

Gcad::ErrorStatus GcDbLinetypeTableRecord::setDashes(std::span<const Dash> dashes) {
    double length = 0;
    std::vector<resbuf> groups;
    for (auto& dash : dashes) {
        length += std::abs(dash.length);
        groups.push_back({49, dash.length});
        groups.push_back({74, dash.text.empty() ? 0 : 2});
        if (dash.text.empty()) continue;
        groups.insert(groups.end(), {{75, 0},
                                     {340, handleText(dash.style.handle)},
                                     {46, dash.scale},
                                     {50, dash.rotation},
                                     {44, dash.offset.x},
                                     {45, dash.offset.y},
                                     {9, dash.text}});
    }
    if (!finite(groups)) return Gcad::eBadValue;
    return change([&](Object& linetype) {
        putGroup(linetype, kLinetype, {73, static_cast<std::int64_t>(dashes.size())});
        putGroup(linetype, kLinetype, {40, length});
        auto total = std::ranges::find(linetype.groups, 40, &resbuf::restype);
        linetype.groups.erase(total + 1, linetype.groups.end());
        linetype.groups.insert(linetype.groups.end(), groups.begin(), groups.end());
    });
}

double GcDbLinetypeTableRecord::patternLength() const { return realOf(read(), 40); }

// Spaces and block definitions

Object newBlock(std::string_view name) {
    auto record = newRecord("BLOCK_RECORD", kBlock, {});
    record.parts = {
        {.type = "BLOCK",
         .groups = {{100, "AcDbEntity"}, {8, "0"}, {100, "AcDbBlockBegin"}, {2, ""}, {70, 0}, {10, GcGePoint3d{}}}},
        {.type = "ENDBLK", .groups = {{100, "AcDbEntity"}, {8, "0"}, {100, "AcDbBlockEnd"}}}};
    putName(record, name);
    return record;
}

Open<GcDbBlockTableRecord> GcDbBlockTableRecord::make() { return makeNew<GcDbBlockTableRecord>(newBlock("")); }

Gcad::ErrorStatus GcDbBlockTableRecord::setOrigin(const GcGePoint3d& origin) {
    if (!finite(origin)) return Gcad::eBadValue;
    return change([&](Object& record) {
        for (auto& part : record.parts)
            if (part.type == "BLOCK") putGroup(part, "AcDbBlockBegin", {10, origin});
    });
}

GcGePoint3d GcDbBlockTableRecord::origin() const {
    const auto& parts = read().parts;
    const auto begin = std::ranges::find(parts, "BLOCK", &Object::type);
    return begin == parts.end() ? GcGePoint3d{} : pointOf(*begin, 10);
}

Result<GcDbObjectId> GcDbBlockTableRecord::appendGcDbEntity(GcDbEntity& entity) {
    if (auto status = fault("appendGcDbEntity"); status != Gcad::eOk) return status;
    if (auto status = writable(); status != Gcad::eOk) return status;
    if (!isNew(entity)) return Gcad::eTaken;
    const auto space = read().handle;
    auto& content = entity.read();
    if (!finite(content.groups)) return Gcad::eBadValue;
    if (content.type == "INSERT") {
        auto* block = store().named("BLOCK_RECORD", nameOf(content));
        if (!block) return Gcad::eNotFound;
        if (wouldContainItself(store(), space, *block)) return Gcad::eBadValue;
    }
    return idOf(adopt(entity, space));
}

EntityRange GcDbBlockTableRecord::entities(GcDb::OpenMode mode) const {
    auto drawing = store().number;
    std::vector<GcDbObjectId> ids;
    ids.reserve(read().members.size());
    for (auto handle : read().members) ids.push_back({drawing, handle});
    return {std::move(ids), mode};
}

EntityRange::Iterator& EntityRange::Iterator::operator++() {
    entity_.close();
    entity_ = {};
    while (!entity_ && next_ < range_->ids_.size())
        if (auto opened = openAs<GcDbEntity>(range_->ids_[next_++], range_->mode_, Asked::kById))
            entity_ = std::move(opened.value);
    return *this;
}

bool sameContent(const GcDbBlockTableRecord& a, const GcDbBlockTableRecord& b, double tolerance) {
    const auto drawn = [](const Object& record) {
        auto entities = store().living(record.members);
        sortByDrawing(store(), record, entities);
        return entities;
    };
    const auto from = a.origin(), to = b.origin();
    const GcGeVector3d shift{to.x - from.x, to.y - from.y, to.z - from.z};
    return std::ranges::equal(drawn(a.read()), drawn(b.read()),
                              [&](auto* one, auto* other) { return sameGroups(*one, *other, shift, tolerance); });
}

// The drawing

GcDbDatabase* gcdbWorkingDatabase() {
    static GcDbDatabase current;
    store();  // throws when there is no host
    return &current;
}

Result<Open<GcDbBlockTable>> GcDbDatabase::getBlockTable(GcDb::OpenMode mode) {
    return openTable<GcDbBlockTable>("getBlockTable", "BLOCK_RECORD", mode);
}
Result<Open<GcDbLayerTable>> GcDbDatabase::getLayerTable(GcDb::OpenMode mode) {
    return openTable<GcDbLayerTable>("getLayerTable", "LAYER", mode);
}
Result<Open<GcDbLinetypeTable>> GcDbDatabase::getLinetypeTable(GcDb::OpenMode mode) {
    return openTable<GcDbLinetypeTable>("getLinetypeTable", "LTYPE", mode);
}
Result<Open<GcDbTextStyleTable>> GcDbDatabase::getTextStyleTable(GcDb::OpenMode mode) {
    return openTable<GcDbTextStyleTable>("getTextStyleTable", "STYLE", mode);
}

Result<Open<GcDbDictionary>> GcDbDatabase::getGroupDictionary(GcDb::OpenMode mode) {
    if (auto status = fault("getGroupDictionary"); status != Gcad::eOk) return status;
    return openAs<GcDbDictionary>(idOf(*store().dictionary("ACAD_GROUP")), mode, Asked::kByName);
}

Result<Open<GcDbBlockTableRecord>> GcDbDatabase::getCurrentSpace(GcDb::OpenMode mode) {
    if (auto status = fault("getCurrentSpace"); status != Gcad::eOk) return status;
    return openAs<GcDbBlockTableRecord>(currentSpaceId(), mode, Asked::kByName);
}

GcDbObjectId GcDbDatabase::currentSpaceId() const { return {store().number, store().currentSpace()}; }

GcGePoint3d GcDbDatabase::extmin() const {
    return extents(store(), *store().find(store().modelSpace())).value_or(GcDbExtents()).minPoint();
}
GcGePoint3d GcDbDatabase::extmax() const {
    return extents(store(), *store().find(store().modelSpace())).value_or(GcDbExtents()).maxPoint();
}

std::string GcDbDatabase::getFilename() const { return store().file; }

}  // namespace host
