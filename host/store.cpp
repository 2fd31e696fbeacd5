#include "host/store.h"

#include <algorithm>
#include <array>
#include <charconv>

#include "support/text.h"

namespace host {

namespace {

// The part of an object that follows a class marker, up to the next one; the whole object without a marker.
template <class Groups> auto part(Groups& groups, std::string_view marker) {
    auto begin = groups.begin();
    if (marker.empty()) return std::pair(begin, groups.end());
    auto isMarker = [](const resbuf& group) { return group.restype == 100; };
    begin =
        std::find_if(begin, groups.end(), [&](auto& group) { return isMarker(group) && group.rstring() == marker; });
    if (begin != groups.end()) ++begin;
    return std::pair(begin, std::find_if(begin, groups.end(), isMarker));
}

std::string indexKey(std::string_view type, std::string_view name) {
    return std::string(type).append("\n").append(support::lower(name));
}

constexpr std::array kRecordTypes{"VPORT", "LTYPE", "LAYER",    "STYLE",       "VIEW",
                                  "UCS",   "APPID", "DIMSTYLE", "BLOCK_RECORD"};

}  // namespace

const resbuf* findGroup(const Object& object, int code, std::string_view marker) {
    auto [begin, end] = part(object.groups, marker);
    auto found = std::find_if(begin, end, [&](const resbuf& group) { return group.restype == code; });
    return found == end ? nullptr : &*found;
}

void putGroup(Object& object, std::string_view marker, resbuf group) {
    auto [begin, end] = part(object.groups, marker);
    auto found = std::find_if(begin, end, [&](const resbuf& old) { return old.restype == group.restype; });
    if (found == end)
        object.groups.insert(end, std::move(group));
    else
        *found = std::move(group);
}

void dropGroup(Object& object, std::string_view marker, int code) {
    auto [begin, end] = part(object.groups, marker);
    auto found = std::find_if(begin, end, [&](const resbuf& group) { return group.restype == code; });
    if (found != end) object.groups.erase(found);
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

GcGePoint3d pointOf(const Object& object, int code, GcGePoint3d otherwise, std::string_view marker) {
    auto* group = findGroup(object, code, marker);
    if (!group) return otherwise;
    if (auto* flat = std::get_if<GcGePoint2d>(&group->value)) return {flat->x, flat->y, otherwise.z};
    auto* point = std::get_if<GcGePoint3d>(&group->value);
    return point ? *point : otherwise;
}

std::uint64_t handleOf(const Object& object, int code, std::string_view marker) {
    return readHandle(textOf(object, code, {}, marker)).value_or(0);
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

void dropEntry(Object& dictionary, std::uint64_t handle) {
    auto& groups = dictionary.groups;
    auto key = std::ranges::adjacent_find(groups, [text = resbuf{0, handleText(handle)}](auto& name, auto& its) {
        return name.restype == 3 && its.value == text.value;
    });
    if (key != groups.end()) groups.erase(key, key + 2);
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
    return wanted == "GcDbText" && (own == "GcDbAttributeDefinition" || own == "GcDbAttribute");
}

Object* Store::find(std::uint64_t handle) {
    auto found = objects_.find(handle);
    return found == objects_.end() ? nullptr : found->second.get();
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

bool Store::inDefinition(const Object& object) {
    auto* owner = object.type == "BLOCK_RECORD" ? &object : find(object.owner);
    return owner && owner->type == "BLOCK_RECORD" && owner->handle != modelSpace();
}

Object& Store::change(Object& object) {
    ++edits();
    modified = true;
    if (inDefinition(object)) ++definitions;
    if (step_ != 0 && object.step != step_) {
        steps_.back().before.emplace_back(object.handle, object);
        object.step = step_;
    }
    return object;
}

Object& Store::insert(Object object, std::uint64_t owner) {
    return insert(std::make_unique<Object>(std::move(object)), owner);
}

Object& Store::insert(std::unique_ptr<Object> made, std::uint64_t owner) {
    auto& object = *made;
    if (object.handle == 0 || objects_.contains(object.handle)) object.handle = next_;
    keepHandlesAbove(object.handle);
    for (auto& inner : object.parts) {
        if (inner.handle == 0) inner.handle = next_;
        keepHandlesAbove(inner.handle);
    }
    object.owner = owner;
    object.step = step_;
    objects_.emplace(object.handle, std::move(made));
    index(object);
    auto* holder = find(owner);
    // Not everything that a table or a block record owns is a member: they have extension dictionaries, too.
    bool isMember = holder && (holder->type == "TABLE" ? object.type != "DICTIONARY"
                                                       : holder->type == "BLOCK_RECORD" && isEntity(object));
    if (isMember)
        change(*holder).members.push_back(object.handle);
    else
        (object.type == "TABLE" ? tables : others).push_back(object.handle);
    if (step_ != 0) steps_.back().made.push_back(object.handle);
    modified = true;
    return object;
}

void Store::erase(Object& object) {
    change(object);
    unindex(object);
    object.erased = true;
    if (auto* holder = find(object.owner); holder && holder->type == "DICTIONARY")
        dropEntry(change(*holder), object.handle);
    if (object.type == "ACAD_TABLE") erasePicture(*this, object);
}

void Store::rename(Object& record, std::string_view name) {
    // Which groups of other objects hold names of such records, and in which objects.
    struct Reference {
        std::string_view record, holder;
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
                                           Reference{"BLOCK_RECORD", "ACAD_TABLE", 2}};

    auto old = textOf(record, 2);
    unindex(record);
    putGroup(change(record), {}, {2, std::string(name)});
    index(record);
    for (auto& blockPart : record.parts)
        if (blockPart.type == "BLOCK")
            for (auto& group : blockPart.groups)
                if (group.restype == 2 || group.restype == 3) group.setString(std::string(name));

    auto renamed = [&](Object& holder, bool& kept, Object& whole) {
        for (auto& reference : references) {
            if (reference.record != record.type || (!reference.holder.empty() && reference.holder != holder.type))
                continue;
            for (auto& group : holder.groups) {
                if (group.restype != reference.code || textOf({.groups = {group}}, group.restype) != old) continue;
                if (!kept) change(whole);
                kept = true;
                group.setString(std::string(name));
            }
        }
    };
    for (auto& [handle, stored] : objects_) {
        auto& object = *stored;
        if (&object == &record || object.type == "TABLE" || (isRecord(object) && object.type != "LAYER")) continue;
        bool kept = false;
        renamed(object, kept, object);
        for (auto& inner : object.parts) renamed(inner, kept, object);
    }
    for (auto& [variableName, groups] : variables_)
        if ((record.type == "LAYER" && variableName == "$CLAYER") ||
            (record.type == "STYLE" && variableName == "$TEXTSTYLE") ||
            (record.type == "LTYPE" && variableName == "$CELTYPE"))
            if (!groups.empty() && groups[0].rstring() == old)
                setVariable(variableName, {{groups[0].restype, std::string(name)}});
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
    steps_.push_back({.command = std::string(command)});
}

void Store::endStep() {
    if (step_ == 0) return;
    step_ = 0;
    auto& step = steps_.back();
    if (step.made.empty() && step.before.empty() && !step.variables) steps_.pop_back();
}

std::optional<std::string> Store::undo() {
    if (steps_.empty()) return {};
    ++edits();
    auto step = std::move(steps_.back());
    steps_.pop_back();
    for (auto handle : step.made) {
        unindex(*find(handle));
        objects_.erase(handle);
    }
    for (auto& [handle, before] : step.before) unindex(*find(handle));
    for (auto& [handle, before] : step.before) {
        auto& object = *find(handle) = std::move(before);
        object.writer = false;  // it was kept while it was open
        object.readers = 0;
        index(object);
    }
    for (auto* list : {&tables, &others}) std::erase_if(*list, [&](auto handle) { return !objects_.contains(handle); });
    if (step.variables) variables_ = std::move(*step.variables);
    modified = true;
    ++definitions;
    return std::move(step.command);
}

void Store::index(const Object& object) {
    if (object.erased || !(isRecord(object) || object.type == "TABLE")) return;
    names_.try_emplace(indexKey(object.type, textOf(object, 2)), object.handle);
}

void Store::unindex(const Object& object) {
    if (!isRecord(object) && object.type != "TABLE") return;
    auto found = names_.find(indexKey(object.type, textOf(object, 2)));
    if (found != names_.end() && found->second == object.handle) names_.erase(found);
}

}  // namespace host
