#include "host/drawing/store.h"

#include <algorithm>
#include <array>
#include <ranges>

#include "support/text.h"

namespace host {

namespace {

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

}  // namespace

std::uint32_t Store::nextNumber() {
    static std::uint32_t last = 0;
    return ++last;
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
    bool isMember = holder && (holder->type == "TABLE" ? object.type == nameOf(*holder)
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
}

void Store::rename(Object& record, std::string_view name) {
    const auto old = nameOf(record);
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
    bool model = !tilemode || tilemode->empty() || tilemode->front().rint() != 0;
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
    if (const auto name = nameOf(object); !name.empty()) names_.try_emplace(indexKey(object.type, name), object.handle);
}

void Store::unindex(const Object& object) {
    if (!isRecord(object) && object.type != "TABLE") return;
    auto found = names_.find(indexKey(object.type, nameOf(object)));
    if (found != names_.end() && found->second == object.handle) names_.erase(found);
}

}  // namespace host
