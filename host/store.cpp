#include "host/store.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>
#include <ranges>

#include "support/text.h"

namespace host {

namespace {

// The first group of that code in the part behind a class marker, or anywhere without a marker; else the end of the
// part, and false.
template <class Groups> auto search(Groups& groups, std::string_view marker, int code) {
    auto at = groups.begin();
    if (!marker.empty()) {
        at = std::find_if(at, groups.end(), [&](auto& g) { return g.restype == 100 && g.rstring() == marker; });
        if (at != groups.end()) ++at;
    }
    while (at != groups.end() && at->restype != code && (marker.empty() || at->restype != 100)) ++at;
    return std::pair(at, at != groups.end() && at->restype == code);
}

std::string indexKey(std::string_view type, std::string_view name) {
    return std::string(type).append("\n").append(support::lower(name));
}

// Calls edit(resbuf&) for each group in which the object holds the name of a record of that type.
template <class Edit> void forEachName(std::string_view recordType, Object& object, Edit&& edit) {
    struct Reference {
        std::string_view record, holder;  // no holder: all objects
        int code;
    };
    static constexpr std::array references{Reference{"LAYER", "", 8},
                                           Reference{"LTYPE", "", 6},
                                           Reference{"STYLE", "TEXT", 7},
                                           Reference{"STYLE", "MTEXT", 7},
                                           Reference{"STYLE", "ATTDEF", 7},
                                           Reference{"STYLE", "ATTRIB", 7},
                                           Reference{"STYLE", "ACAD_TABLE", 7},
                                           Reference{"BLOCK_RECORD", "INSERT", 2},
                                           Reference{"BLOCK_RECORD", "ACAD_TABLE", 2},
                                           Reference{"BLOCK_RECORD", "DIMENSION", 2}};
    const auto look = [&](std::string_view type, std::vector<resbuf>& groups) {
        for (auto& group : groups)
            if (std::holds_alternative<std::string>(group.value) &&
                std::ranges::any_of(references, [&](auto& reference) {
                    return reference.code == group.restype && reference.record == recordType &&
                           (reference.holder.empty() || reference.holder == type);
                }))
                edit(group);
    };
    look(object.type, object.groups);
    for (auto& part : object.parts) look(part.type, part.groups);
    for (auto& cell : object.cells) look(object.type, cell);
}

constexpr auto kRecordTypes = std::to_array<std::string_view>(
    {"VPORT", "LTYPE", "LAYER", "STYLE", "VIEW", "UCS", "APPID", "DIMSTYLE", "BLOCK_RECORD"});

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
        if (auto* handle = std::get_if<std::string>(&groups[i + 1].value); handle && groups[i].restype == 3)
            entries.emplace_back(groups[i].rstring(), readHandle(*handle).value_or(0));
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
        return name.restype == 3 && std::holds_alternative<std::string>(its.value) &&
               support::sameIgnoringCase(name.rstring(), key);
    });
    if (old == groups.end()) old = groups.insert(old, {{3, std::string(key)}, {350, ""}});
    old[1].setString(handleText(handle));
}

void dropEntries(Object& dictionary, const std::function<bool(std::uint64_t)>& unwanted) {
    auto& groups = dictionary.groups;
    auto kept = groups.begin();
    for (auto group = groups.begin(); group != groups.end(); ++group) {
        const auto* handle = group + 1 == groups.end() ? nullptr : std::get_if<std::string>(&group[1].value);
        if (group->restype == 3 && handle && unwanted(readHandle(*handle).value_or(0))) {
            ++group;
            continue;
        }
        if (kept != group) *kept = std::move(*group);
        ++kept;
    }
    groups.erase(kept, groups.end());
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
        auto records = textOf(object, 2);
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
        return record.first == object.type && support::sameIgnoringCase(record.second, textOf(object, 2));
    });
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

Object* Store::find(std::uint64_t handle) {
    auto found = objects_.find(handle);
    return found == objects_.end() ? nullptr : found->second.get();
}

FileStamp stampOf(const std::filesystem::path& path) {
    std::error_code missing;
    FileStamp stamp{std::filesystem::last_write_time(path, missing), 0};
    if (missing) return {};
    stamp.size = std::filesystem::file_size(path, missing);
    return stamp;
}

// The running command saves and changes nothing, so its step will be gone.
void Store::markSaved() {
    const auto before = steps_.size() - (step_ == 0 ? 0 : 1);
    savedStep_ = before == 0 ? 0 : steps_[before - 1].number;
    modified = false;
}

std::uint64_t Store::nextHandle() {
    while (objects_.contains(next_)) ++next_;
    return next_;
}

Object* Store::living(std::uint64_t handle) {
    auto* object = find(handle);
    return object && !object->erased ? object : nullptr;
}

std::vector<Object*> Store::living(const std::vector<std::uint64_t>& handles) {
    std::vector<Object*> found;
    found.reserve(handles.size());
    for (auto handle : handles)
        if (auto* object = living(handle)) found.push_back(object);
    return found;
}

Object* Store::named(std::string_view recordType, std::string_view name) {
    auto found = names_.find(indexKey(recordType, name));
    return found == names_.end() ? nullptr : find(found->second);
}

Object& Store::table(std::string_view recordType) {
    if (auto* found = named("TABLE", recordType)) return *found;
    return insert({.type = "TABLE", .groups = {{2, std::string(recordType)}, {100, "AcDbSymbolTable"}}}, 0);
}

Object* Store::rootDictionary() {
    auto root = std::ranges::find_if(others, [&](auto handle) {
        auto* object = find(handle);
        return object && object->type == "DICTIONARY" && object->owner == 0;
    });
    return root == others.end() ? nullptr : find(*root);
}

Object* Store::dictionary(std::string_view key) {
    auto* root = rootDictionary();
    if (!root) root = &insert({.type = "DICTIONARY", .groups = {{100, "AcDbDictionary"}, {281, 1}}}, 0);
    if (auto* found = find(entryOf(*root, key)); found && !found->erased) return found;
    auto& made = insert({.type = "DICTIONARY", .groups = {{100, "AcDbDictionary"}, {281, 1}}}, root->handle);
    putEntry(change(*root), key, made.handle);
    return &made;
}

// Marks as out of date what was worked out from the object.
void Store::markChanged(Object& object) {
    ++object.revision;
    ++edits;
    if (!holders_.recordType.empty()) holders_.changed.push_back(object.handle);
    modified = true;
    auto* owner = object.type == "BLOCK_RECORD" ? &object : find(object.owner);
    if (owner && owner->type == "BLOCK_RECORD" && owner->handle != modelSpace()) ++definitions;
}

Object& Store::change(Object& object) {
    markChanged(object);
    if (step_ != 0 && object.step != step_) {
        auto members = std::exchange(object.members, {});  // undo finds out by itself which were there
        steps_.back().before.push_back(object);
        object.members = std::move(members);
        object.step = step_;
    }
    return object;
}

// Where a stored object is listed. Not everything that a table or a block record owns is a member: they have extension
// dictionaries, too.
std::vector<std::uint64_t>& Store::listOf(const Object& object) {
    auto* holder = find(object.owner);
    bool isMember = holder && (holder->type == "TABLE" ? object.type == textOf(*holder, 2)
                                                       : holder->type == "BLOCK_RECORD" && isEntity(object));
    if (isMember) return holder->members;
    return object.type == "TABLE" ? tables : others;
}

Object& Store::insert(Object object, std::uint64_t owner) {
    return insert(std::make_unique<Object>(std::move(object)), owner);
}

Object& Store::insert(std::unique_ptr<Object> made, std::uint64_t owner) {
    auto& object = *made;
    if (object.handle == 0 || objects_.contains(object.handle)) object.handle = takeHandle();
    keepHandlesAbove(object.handle);
    for (auto& inner : object.parts) {
        if (inner.handle == 0) inner.handle = takeHandle();
        keepHandlesAbove(inner.handle);
    }
    object.owner = owner;
    object.step = step_;
    objects_.emplace(object.handle, std::move(made));
    index(object);
    listOf(object).push_back(object.handle);
    if (step_ != 0) steps_.back().made.push_back(object.handle);
    markChanged(object);
    return object;
}

void Store::erase(Object& object) {
    markChanged(object);
    if (step_ != 0) steps_.back().erased.push_back(object.handle);
    unindex(object);
    object.erased = true;
    if (auto* holder = find(object.owner); holder && holder->type == "DICTIONARY")
        dropEntries(change(*holder), [&](auto entry) { return entry == object.handle; });
    if (object.type == "ACAD_TABLE") erasePicture(*this, object);
}

void Store::rename(Object& record, std::string_view name) {
    const auto old = textOf(record, 2);
    unindex(record);
    putName(change(record), name);
    index(record);

    for (auto* object : holdersOf(record.type, old)) {
        forEachName(record.type, *object, [&](resbuf& group) {
            if (group.rstring() != old) return;
            change(*object);
            group.setString(std::string(name));
        });
    }
    for (auto& [variableName, groups] : variables_)
        if ((record.type == "LAYER" && variableName == "$CLAYER") ||
            (record.type == "STYLE" && variableName == "$TEXTSTYLE") ||
            (record.type == "LTYPE" && variableName == "$CELTYPE"))
            if (!groups.empty() && groups[0].rstring() == old)
                setVariable(variableName, {{groups[0].restype, std::string(name)}});
}

std::vector<Object*> Store::holdersOf(std::string_view recordType, const std::string& name) {
    const auto note = [&](Object& object) {
        forEachName(recordType, object, [&](resbuf& group) {
            auto& handles = holders_.byName[group.rstring()];
            if (handles.empty() || handles.back() != object.handle) handles.push_back(object.handle);
        });
    };
    if (holders_.recordType != recordType) {
        holders_ = {.recordType = std::string(recordType)};
        for (auto& [handle, object] : objects_) note(*object);
    }
    for (auto handle : std::exchange(holders_.changed, {}))
        if (auto* object = find(handle)) note(*object);
    const auto found = holders_.byName.find(name);
    return found == holders_.byName.end() ? std::vector<Object*>() : living(found->second);
}

std::uint64_t Store::modelSpace() {
    if (model_ == 0)
        if (auto* space = named("BLOCK_RECORD", GCDB_MODEL_SPACE)) model_ = space->handle;
    return model_;
}

std::uint64_t Store::currentSpace() {
    auto* tilemode = variable("$TILEMODE");
    bool model = !tilemode || tilemode->empty() || tilemode->front().rint() != 0 || switches().viewport;
    auto* space = model ? nullptr : named("BLOCK_RECORD", GCDB_PAPER_SPACE);
    return space ? space->handle : modelSpace();
}

const std::vector<resbuf>* Store::variable(std::string_view name) const {
    auto found = std::ranges::find(variables_, name, [](auto& entry) -> std::string_view { return entry.first; });
    return found == variables_.end() ? nullptr : &found->second;
}

void Store::setVariable(std::string_view name, std::vector<resbuf> groups) {
    if (auto* old = variable(name); old && *old == groups) return;
    modified = true;
    if (step_ != 0 && !steps_.back().variables) steps_.back().variables = variables_;
    auto found = std::ranges::find(variables_, name, [](auto& entry) -> std::string_view { return entry.first; });
    if (found == variables_.end())
        variables_.emplace_back(name, std::move(groups));
    else
        found->second = std::move(groups);
}

void Store::beginStep(std::string_view command) {
    step_ = ++lastStep_;
    steps_.push_back({.command = std::string(command), .number = step_});
}

void Store::endStep() {
    if (step_ == 0) return;
    step_ = 0;
    holders_ = {};
    auto& step = steps_.back();
    if (step.made.empty() && step.erased.empty() && step.before.empty() && !step.variables) steps_.pop_back();
}

std::optional<std::string> Store::undo() {
    if (steps_.empty()) return {};
    auto step = std::move(steps_.back());
    steps_.pop_back();
    for (auto handle : step.made | std::views::reverse) {
        auto& object = *find(handle);
        unindex(object);
        markChanged(object);
        auto& list = listOf(object);
        list.erase(std::ranges::find(list | std::views::reverse, handle).base() - 1);
        objects_.erase(handle);
    }
    for (auto& before : step.before) unindex(*find(before.handle));
    for (auto& before : step.before) {
        auto& object = *find(before.handle);
        before.members = std::move(object.members);
        before.revision = object.revision;
        object = std::move(before);
        object.writer = false;  // it was kept while it was open
        index(object);
        markChanged(object);
    }
    for (auto handle : step.erased)
        if (auto* object = find(handle)) {
            object->erased = false;
            index(*object);
            markChanged(*object);
        }
    if (step.variables) variables_ = std::move(*step.variables);
    modified = (steps_.empty() ? 0 : steps_.back().number) != savedStep_;
    return std::move(step.command);
}

void Store::index(const Object& object) {
    if (object.erased || !(isRecord(object) || object.type == "TABLE")) return;
    if (const auto name = textOf(object, 2); !name.empty())
        names_.try_emplace(indexKey(object.type, name), object.handle);
}

void Store::unindex(const Object& object) {
    if (!isRecord(object) && object.type != "TABLE") return;
    auto found = names_.find(indexKey(object.type, textOf(object, 2)));
    if (found != names_.end() && found->second == object.handle) names_.erase(found);
}

}  // namespace host
