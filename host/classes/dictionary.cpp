#include "host/dictionary.h"

#include <algorithm>

#include "host/classes/opening.h"
#include "host/classes/switches.h"
#include "support/number.h"

namespace host {

namespace {

constexpr std::string_view kSortTable = "AcDbSortentsTable";

std::string anonymousName(const Object& groups) {
    std::int64_t last = 0;
    for (auto& [key, handle] : entriesOf(groups))
        if (key.starts_with("*A") && key.size() < 12)
            last = std::max(last, support::readWhole(key.substr(2)).value_or(0));
    return "*A" + std::to_string(last + 1);
}

// An image without its definition shows nothing.
void eraseImagesOf(Store& drawing, const Object& definition) {
    for (auto* block : drawing.living(drawing.table("BLOCK_RECORD").members))
        for (auto* entity : drawing.living(block->members))
            if (entity->type == "IMAGE" && handleOf(*entity, 340) == definition.handle) drawing.erase(*entity);
}

}  // namespace

bool GcDbDictionary::has(std::string_view key) const { return store().living(entryOf(read(), key)) != nullptr; }

std::vector<GcDbObjectId> GcDbDictionary::ids() const {
    std::vector<GcDbObjectId> held;
    for (auto& [key, handle] : entriesOf(read()))
        if (store().living(handle)) held.push_back({store().number, handle});
    return held;
}

Result<Open<GcDbObject>> GcDbDictionary::getAt(std::string_view key, GcDb::OpenMode mode) const {
    if (auto status = fault("getAt"); status != Gcad::eOk) return status;
    return openAs<GcDbObject>({store().number, entryOf(read(), key)}, mode, Asked::kById);
}

Result<GcDbObjectId> GcDbDictionary::setAt(std::string_view key, GcDbObject& object) {
    if (auto status = fault("setAt"); status != Gcad::eOk) return status;
    if (auto status = writable(); status != Gcad::eOk) return status;
    if (key.empty()) return Gcad::eBadValue;
    if (!isNew(object)) return Gcad::eTaken;

    auto& drawing = store();
    bool ofGroups = &read() == drawing.dictionary("ACAD_GROUP");
    bool anonymous = ofGroups && key == "*";
    if (auto* old = drawing.living(entryOf(read(), key))) {
        if (ofGroups) return Gcad::eTaken;
        if (old->type == "IMAGEDEF") eraseImagesOf(drawing, *old);
        drawing.erase(*old);
    }
    auto& stored = adopt(object, read().handle);
    if (anonymous) putGroup(stored, {}, {70, 1});
    change(
        [&](Object& dictionary) { putEntry(dictionary, anonymous ? anonymousName(dictionary) : key, stored.handle); });
    return idOf(stored);
}

Open<GcDbGroup> GcDbGroup::make(std::string_view description, bool selectable) {
    return makeNew<GcDbGroup>(
        {.type = "GROUP",
         .groups = {{100, "AcDbGroup"}, {300, std::string(description)}, {70, 0}, {71, selectable ? 1 : 0}}});
}

std::string GcDbGroup::description() const { return textOf(read(), 300); }

bool GcDbGroup::has(GcDbObjectId id) const { return std::ranges::count(handlesOf(read(), 340), id.handle) > 0; }

Gcad::ErrorStatus GcDbGroup::append(std::span<const GcDbObjectId> ids) {
    if (auto status = fault("append"); status != Gcad::eOk) return status;
    return change([&](Object& group) {
        for (auto& id : ids)
            if (living(id)) group.groups.push_back({340, handleText(id.handle)});
    });
}

Open<GcDbXrecord> GcDbXrecord::make(std::span<const resbuf> groups) {
    Object record{.type = "XRECORD", .groups = {{100, "AcDbXrecord"}, {280, 1}}};
    record.groups.insert(record.groups.end(), groups.begin(), groups.end());
    return makeNew<GcDbXrecord>(std::move(record));
}

std::vector<resbuf> GcDbXrecord::groups() const { return read().groups; }

Open<GcDbSortentsTable> GcDbSortentsTable::make() {
    return makeNew<GcDbSortentsTable>({.type = "SORTENTSTABLE", .groups = {{100, std::string(kSortTable)}}});
}

Gcad::ErrorStatus GcDbSortentsTable::setBlockId(GcDbObjectId space) {
    if (!living(space, "BLOCK_RECORD")) return Gcad::eNotFound;
    return change([&](Object& table) { putGroup(table, kSortTable, {330, handleText(space.handle)}); });
}

Gcad::ErrorStatus GcDbSortentsTable::moveToTop(std::span<const GcDbObjectId> ids) {
    auto status = fault("moveToTop");
    return status == Gcad::eOk ? move(ids, true) : status;
}

Gcad::ErrorStatus GcDbSortentsTable::moveToBottom(std::span<const GcDbObjectId> ids) {
    auto status = fault("moveToBottom");
    return status == Gcad::eOk ? move(ids, false) : status;
}

Gcad::ErrorStatus GcDbSortentsTable::move(std::span<const GcDbObjectId> ids, bool up) {
    auto* space = store().living(handleOf(read(), 330));
    if (!space) return Gcad::eNotFound;
    auto& [places, lowest, highest] = opening()->order;
    return change([&](Object& table) {
        if (places.empty()) {
            auto entities = store().living(space->members);
            sortBy(table, entities);
            for (auto* entity : entities) places.emplace(entity->handle, ++highest);
        }
        std::vector<std::pair<std::int64_t, std::uint64_t>> moved;
        for (auto& id : ids)
            if (auto* entity = living(id); entity && entity->owner == space->handle)
                moved.emplace_back(places.try_emplace(id.handle, highest + 1).first->second, id.handle);
        std::ranges::sort(moved);
        if (!up) std::ranges::reverse(moved);
        for (auto& [place, handle] : moved) places[handle] = up ? ++highest : --lowest;
    });
}

}  // namespace host
