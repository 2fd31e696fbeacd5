#include "host/database.h"

#include <algorithm>
#include <cmath>

#include "host/classes/opening.h"
#include "host/classes/switches.h"
#include "host/dictionary.h"
#include "host/drawing/blocks.h"
#include "host/drawing/extents.h"
#include "host/drawing/groups.h"
#include "host/drawing/linetypes.h"
#include "support/text.h"

namespace host {

namespace {

template <class Record> constexpr std::string_view kRecordType = "";
template <> constexpr std::string_view kRecordType<GcDbBlockTableRecord> = "BLOCK_RECORD";
template <> constexpr std::string_view kRecordType<GcDbLayerTableRecord> = "LAYER";
template <> constexpr std::string_view kRecordType<GcDbLinetypeTableRecord> = "LTYPE";
template <> constexpr std::string_view kRecordType<GcDbTextStyleTableRecord> = "STYLE";

constexpr std::string_view kLayer = "AcDbLayerTableRecord", kLinetype = "AcDbLinetypeTableRecord",
                           kStyle = "AcDbTextStyleTableRecord";

template <class Table>
Result<Open<Table>> openTable(std::string_view call, std::string_view recordType, GcDb::OpenMode mode) {
    if (auto status = fault(call); status != Gcad::eOk) return status;
    return openAs<Table>(idOf(store().table(recordType)), mode, Asked::kByName);
}

}  // namespace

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

// Only what a space shows counts: neither blocks that were never inserted nor samples that stand in tables alone.
void GcDbLayerTable::generateUsageData() {
    auto& drawing = store();
    auto blocks = drawing.living(drawing.table("BLOCK_RECORD").members);
    std::erase_if(blocks, [](auto* block) { return !isSpace(*block); });
    std::unordered_set<const Object*> found;
    std::unordered_set<std::string> names;
    for (std::size_t i = 0; i < blocks.size(); ++i)  // and those that they refer to
        for (auto* entity : drawing.living(blocks[i]->members)) {
            names.insert(textOf(*entity, 8));
            for (auto& part : entity->parts)
                if (part.type == "ATTRIB") names.insert(textOf(part, 8));
            if (entity->type != "INSERT" && !entity->type.ends_with("DIMENSION")) continue;
            if (auto* block = drawing.named("BLOCK_RECORD", nameOf(*entity)); block && found.insert(block).second)
                blocks.push_back(block);
        }
    drawing.usedLayers.clear();
    for (auto& name : names)
        if (auto* layer = drawing.named("LAYER", name)) drawing.usedLayers.insert(layer->handle);
}

// Layers

Open<GcDbLayerTableRecord> GcDbLayerTableRecord::make() { return makeNew<GcDbLayerTableRecord>(newLayer()); }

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

bool GcDbLayerTableRecord::isInUse() const { return store().usedLayers.contains(read().handle); }

bool GcDbLayerTableRecord::isLocked() const { return (wholeOf(read(), 70) & 4) != 0; }

// Text styles and linetypes

Open<GcDbTextStyleTableRecord> GcDbTextStyleTableRecord::make() {
    return makeNew<GcDbTextStyleTableRecord>(newRecord(
        "STYLE", kStyle, {{70, 0}, {40, 0.0}, {41, 1.0}, {50, 0.0}, {71, 0}, {42, 2.5}, {3, "txt"}, {4, ""}}));
}

Gcad::ErrorStatus GcDbTextStyleTableRecord::setFileName(std::string_view font) {
    return change([&](Object& style) { putGroup(style, kStyle, {3, std::string(font)}); });
}

double GcDbTextStyleTableRecord::textSize() const { return realOf(read(), 40); }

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

Open<GcDbBlockTableRecord> GcDbBlockTableRecord::make() { return makeNew<GcDbBlockTableRecord>(newBlock("")); }

Gcad::ErrorStatus GcDbBlockTableRecord::setOrigin(const GcGePoint3d& origin) {
    if (!finite(origin)) return Gcad::eBadValue;
    return change([&](Object& record) {
        for (auto& part : record.parts)
            if (part.type == "BLOCK") putGroup(part, "AcDbBlockBegin", {10, origin});
    });
}

GcGePoint3d GcDbBlockTableRecord::origin() const { return originOf(read()); }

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
    return sameContent(store(), a.read(), b.read(), tolerance);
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

Gcad::ErrorStatus GcDbDatabase::loadLineTypeFile(std::string_view linetype, std::string_view file) {
    if (auto status = fault("loadLineTypeFile"); status != Gcad::eOk) return status;
    if (file != "gcadiso.lin" && file != "gcad.lin") return Gcad::eNotFound;
    const auto usual = usualLinetype(linetype);
    if (!usual) return Gcad::eNotFound;
    auto table = getLinetypeTable(GcDb::kForWrite);
    if (!table) return table.status;
    std::vector<Dash> dashes;
    for (const double length : usual->lengths) dashes.push_back({length});
    auto record = GcDbLinetypeTableRecord::make();
    record->setName(usual->name);
    record->setAsciiDescription(usual->description);
    record->setDashes(dashes);
    return table->add(*record);
}

}  // namespace host
