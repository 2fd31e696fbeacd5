#include "host/dxf/repair.h"

#include <algorithm>
#include <array>

#include "support/error.h"

namespace host::dxf {

namespace {

constexpr int kDeepestNesting = 32, kMostNames = 10;

bool isLineWeight(std::int64_t hundredths) {
    return (hundredths >= -3 && hundredths < 0) ||
           (hundredths >= 0 && hundredths <= 211 && lineWeight(static_cast<int>(hundredths)));
}

bool showsBlock(const Object& entity) { return entity.type == "INSERT" || entity.type == "ACAD_TABLE"; }

}  // namespace

Object& Repair::insert(std::unique_ptr<Object> object) {
    claimHandle(*object);
    for (auto& part : object->parts) claimPart(part);
    if (object->extensionDictionary != 0) extended_.push_back(object.get());
    const auto owner = object->owner;
    return drawing_.insert(std::move(object), owner);
}

Object& Repair::addRecord(Object fresh, const std::string& name) {
    auto record = std::make_unique<Object>(std::move(fresh));
    record->fromFile = true;
    record->owner = drawing_.table(record->type).handle;
    putGroup(*record, {}, {2, name});
    for (auto& part : record->parts)
        if (part.type == "BLOCK") putGroup(part, {}, {2, name});
    return insert(std::move(record));
}

void Repair::claimHandle(Object& object) {
    if (object.handle == 0 || (!drawing_.find(object.handle) && !parts_.contains(object.handle))) return;
    object.handle = 0;
    note("Objects with the handle of another one got a new handle");
}

void Repair::claimPart(Object& part) {
    claimHandle(part);
    if (part.handle == 0) part.handle = drawing_.takeHandle();
    drawing_.keepHandlesAbove(part.handle);
    parts_.insert(part.handle);
    if (part.extensionDictionary != 0) extended_.push_back(&part);
}

// `missing` is asked once for each name without a record, and says what is to stand there.
void Repair::respell(resbuf& group, Names& names, auto missing) {
    const auto& name = group.rstring();
    if (!names.last || names.last->first != name) {
        auto found = names.known.find(name);
        if (found == names.known.end()) {
            const auto* record = drawing_.named(names.recordType, name);
            found = names.known.emplace(name, record ? nameOf(*record) : missing()).first;
        }
        names.last = &*found;
    }
    if (names.last->second != name) group.setString(names.last->second);
}

void Repair::settle(Object& entity) {
    auto& groups = entity.groups;
    bool common = false, ofCells = false, onLayer = false;
    auto kept = groups.begin();
    for (auto& group : groups) {
        if (group.restype == 100) {
            common = group.rstring() == "AcDbEntity";
            ofCells = group.rstring() == "AcDbTable";  // whose group 2 is text
        }
        if (common && !settleCommon(group)) continue;
        if (common && group.restype == 8) onLayer = true;
        const bool isName = group.restype == 3 || group.restype == 7 || (group.restype == 2 && !ofCells);
        if (!common && isName) settleOwn(entity.type, group);
        if (&*kept != &group) *kept = std::move(group);
        ++kept;
    }
    groups.erase(kept, groups.end());
    if (!onLayer) putGroup(entity, "AcDbEntity", {8, "0"});
    for (auto& part : entity.parts) settle(part);
    if (showsBlock(entity)) shows_[entity.owner].insert(nameOf(entity));
}

bool Repair::settleCommon(resbuf& group) {
    switch (group.restype) {
        case 6:
            respell(group, linetypes_, [&] {
                note("Unknown linetypes became ByLayer", group.rstring());
                return std::string();
            });
            return !group.rstring().empty();
        case 8:
            respell(group, layers_, [&]() -> std::string {
                if (group.rstring().empty()) return "0";
                note("Missing layers were added", group.rstring());
                addRecord(newLayer(), group.rstring());
                return group.rstring();
            });
            return true;
        case 62: return group.rint() >= 0 && group.rint() <= 256;
        case 67: return false;  // follows from the space that holds the entity
        case 370: return isLineWeight(group.rint());
        default: return true;
    }
}

void Repair::settleOwn(std::string_view type, resbuf& group) {
    static constexpr std::array texts{"TEXT", "MTEXT", "ATTDEF", "ATTRIB", "ACAD_TABLE"};
    static constexpr std::array dimensions{"DIMENSION", "LEADER", "TOLERANCE"};
    if (group.restype == 7 && std::ranges::find(texts, type) != texts.end())
        respell(group, styles_, [&] {
            note("Unknown text styles became Standard", group.rstring());
            return nameOf(*drawing_.named("STYLE", "Standard"));
        });
    if (group.restype == 3 && std::ranges::find(dimensions, type) != dimensions.end())
        respell(group, dimensionStyles_, [&] {
            note("Unknown dimension styles became Standard", group.rstring());
            return nameOf(*drawing_.named("DIMSTYLE", "Standard"));
        });
    if (group.restype == 2 && (type == "INSERT" || type == "ACAD_TABLE") && !group.rstring().empty())
        respell(group, blocks_, [&] {
            note("Missing blocks were added without content", group.rstring());
            return textOf(addRecord(newBlock(""), group.rstring()), 2);
        });
}

void Repair::finishBlocks() {
    for (const auto handle : drawing_.table("BLOCK_RECORD").members) {
        auto& record = *drawing_.find(handle);
        if (!record.parts.empty()) continue;
        record.parts = newBlock("").parts;
        putGroup(record.parts.front(), {}, {2, nameOf(record)});
        for (auto& part : record.parts) claimPart(part);
    }
}

void Repair::finishLayers() {
    for (const auto handle : drawing_.table("LAYER").members) {
        auto& layer = *drawing_.find(handle);
        const auto* linetype = drawing_.named("LTYPE", textOf(layer, 6));
        putGroup(layer, {}, {6, linetype ? nameOf(*linetype) : "Continuous"});
        const auto colour = wholeOf(layer, 62, 7);
        if (colour < -255 || colour == 0 || colour > 255) putGroup(layer, {}, {62, 7});
        if (!isLineWeight(wholeOf(layer, 370, -3))) putGroup(layer, {}, {370, -3});
    }
}

// The oldest files name the blocks of arrows, and without the underscore that these begin with now.
void Repair::finishDimensionStyles() {
    for (const auto handle : drawing_.table("DIMSTYLE").members) {
        auto& groups = drawing_.find(handle)->groups;
        auto isName = [](const resbuf& group) { return group.restype >= 5 && group.restype <= 7; };
        for (auto& group : groups) {
            if (!isName(group)) continue;
            const auto* arrow = drawing_.named("BLOCK_RECORD", group.rstring());
            if (!arrow) arrow = drawing_.named("BLOCK_RECORD", "_" + group.rstring());
            if (arrow) group = {group.restype + 337, handleText(arrow->handle)};
        }
        std::erase_if(groups, isName);
    }
}

void Repair::finishVariables() {
    for (const auto& [variable, code, type, usual] :
         {std::tuple("$CLAYER", 8, "LAYER", "0"), std::tuple("$TEXTSTYLE", 7, "STYLE", "Standard")}) {
        const auto* record = drawing_.named(type, drawing_.variable(variable)->front().rstring());
        drawing_.setVariable(variable, {{code, record ? nameOf(*record) : usual}});
    }
}

void Repair::finishOwners() {
    for (auto* object : extended_) {
        auto* dictionary = drawing_.find(object->extensionDictionary);
        if (!dictionary)
            object->extensionDictionary = 0;
        else if (!drawing_.find(dictionary->owner))
            dictionary->owner = object->handle;
    }
    // Before there were owners in the file, only the dictionaries told.
    const auto* root = drawing_.rootDictionary();
    for (const auto handle : drawing_.others) {
        auto& dictionary = *drawing_.find(handle);
        if (dictionary.type.find("DICTIONARY") == std::string::npos) continue;
        dropEntries(dictionary, [&](auto entry) { return !drawing_.find(entry); });
        for (const auto& [key, entry] : entriesOf(dictionary))
            if (auto* object = drawing_.find(entry); object && object != root && !drawing_.find(object->owner))
                object->owner = handle;
    }
}

// Whatever follows references could otherwise run for ever.
void Repair::checkNesting() {
    std::unordered_map<std::uint64_t, int> depths;
    std::vector<std::uint64_t> around;
    auto depth = [&](auto& self, std::uint64_t block) -> int {
        if (const auto known = depths.find(block); known != depths.end()) return known->second;
        const auto above = static_cast<int>(around.size());
        int deepest = 0;
        around.push_back(block);
        if (const auto shown = shows_.find(block); shown != shows_.end() && above <= kDeepestNesting)
            for (const auto& name : shown->second) {
                const auto* inner = drawing_.named("BLOCK_RECORD", name);
                if (!inner) continue;  // a table without a picture
                if (std::ranges::find(around, inner->handle) != around.end())
                    dropReferences(block, name);
                else
                    deepest = std::max(deepest, 1 + self(self, inner->handle));
            }
        around.pop_back();
        if (above + deepest > kDeepestNesting)
            throw support::ValueError("The block \"" + nameOf(*drawing_.find(block)) + "\" is nested too deeply");
        return depths[block] = deepest;
    };
    for (const auto block : drawing_.table("BLOCK_RECORD").members) depth(depth, block);
}

void Repair::dropReferences(std::uint64_t block, const std::string& shown) {
    for (const auto handle : drawing_.find(block)->members)
        if (auto& entity = *drawing_.find(handle); showsBlock(entity) && nameOf(entity) == shown) entity.erased = true;
    note("References that showed a block within itself were left out", shown);
}

void Repair::finish() {
    finishBlocks();
    finishLayers();
    finishDimensionStyles();
    finishVariables();
    finishOwners();
    checkNesting();
}

void Repair::note(std::string_view sentence, std::string_view name) {
    auto found = std::ranges::find(remarks_, sentence, &Remark::sentence);
    if (found == remarks_.end()) found = remarks_.insert(remarks_.end(), Remark{std::string(sentence)});
    if (++found->count <= kMostNames && !name.empty())
        found->names.append(found->names.empty() ? "" : ", ").append(name);
}

std::vector<std::string> Repair::remarks() const {
    std::vector<std::string> sentences;
    for (auto& kind : remarks_) {
        auto& sentence = sentences.emplace_back(kind.sentence);
        if (kind.names.empty())
            sentence += kind.count > 1 ? " (" + std::to_string(kind.count) + ")" : "";
        else
            sentence += ": " + kind.names + (kind.count > kMostNames ? ", ..." : "");
    }
    return sentences;
}

}  // namespace host::dxf
