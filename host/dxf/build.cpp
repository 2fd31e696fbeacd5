#include "host/dxf/build.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <unordered_map>
#include <unordered_set>

#include "frame.h"
#include "host/drawing/native_table.h"
#include "host/dxf/encoding.h"
#include "host/dxf/old.h"
#include "support/error.h"
#include "support/text.h"

namespace host::dxf {

namespace {

constexpr int kDeepestNesting = 32;
constexpr std::uint64_t kFirstOfUser = 0x100;  // however much the frame holds, so that listings stay the same

constexpr std::string_view kBlockRecord = "AcDbBlockTableRecord", kLayout = "AcDbLayout";

// How the records of one table spell their names, whatever the entities write.
class Names {
public:
    explicit Names(std::string_view recordType) : type_(recordType) {}

    // `missing` is asked once for each name without a record, and says what is to stand there.
    template <class Missing> const std::string& spelled(Store& drawing, const std::string& name, Missing missing) {
        if (last_ && last_->first == name) return last_->second;
        auto found = known_.find(name);
        if (found == known_.end()) {
            const auto* record = drawing.named(type_, name);
            found = known_.emplace(name, record ? nameOf(*record) : missing()).first;
        }
        last_ = &*found;
        return found->second;
    }

private:
    std::string_view type_;
    std::unordered_map<std::string, std::string> known_ = {};
    const std::pair<const std::string, std::string>* last_ = nullptr;  // most entities are like the one before
};

// What was repaired, told in one sentence for each kind, however often it happened.
class Remarks {
public:
    void add(std::string_view sentence, std::string_view name = {}) {
        auto found = std::ranges::find(kinds_, sentence, &Kind::sentence);
        if (found == kinds_.end()) found = kinds_.insert(kinds_.end(), Kind{std::string(sentence)});
        if (++found->count <= kMostNames && !name.empty())
            found->names.append(found->names.empty() ? "" : ", ").append(name);
    }
    std::vector<std::string> all() const {
        std::vector<std::string> sentences;
        for (auto& kind : kinds_) {
            auto& sentence = sentences.emplace_back(kind.sentence);
            if (kind.names.empty())
                sentence += kind.count > 1 ? " (" + std::to_string(kind.count) + ")" : "";
            else
                sentence += ": " + kind.names + (kind.count > kMostNames ? ", ..." : "");
        }
        return sentences;
    }

private:
    static constexpr int kMostNames = 10;
    struct Kind {
        std::string sentence, names = {};
        int count = 0;
    };
    std::vector<Kind> kinds_;
};

// Makes a drawing of what a file holds, puts right what would be wrong in it, and adds what every drawing has.
class Builder {
public:
    explicit Builder(Content file) : file_(std::move(file)) {
        static std::uint32_t drawings = 0;
        made_ = std::make_unique<Store>(++drawings);
    }

    std::unique_ptr<Store> build() {
        // Handles of erased objects are not given out again: what was stored with them would mean the new ones.
        made_->keepHandlesAbove(std::max({file_.highestHandle + 1, file_.handleSeed, kFirstOfUser}) - 1);
        for (auto& table : file_.tables) addTable(table);
        for (auto& block : file_.blocks) nameBlock(block);
        for (auto& object : file_.others)
            if (!isMisplaced(*object, isEntity(*object)) && findSpaceOf(*object)) insert(std::move(object));
        addFrame();
        for (auto& block : file_.blocks) fillBlock(block);
        for (auto& entity : file_.entities) {
            if (!isSpace(entity->owner)) entity->owner = wholeOf(*entity, 67) != 0 ? paperSpace() : made_->modelSpace();
            addEntity(std::move(entity));
        }
        finishBlocks();
        finishLayers();
        finishDimensionStyles();
        finishVariables();
        finishOwners();
        checkNesting();
        made_->foreignSections = std::move(file_.foreignSections);
        made_->modified = false;
        if (file_.strays) remarks.add("Attributes or vertices that belong to nothing were left out");
        if (made_->variable("$ACADVER")->front().rstring() < kOldestVersion)
            remarks.add(
                "This is an old kind of DXF; it will be saved as that of 2007, which old programs may not read");
        if (!file_.ended) remarks.add("The end of the file is missing; it may have been cut off");
        return std::move(made_);
    }

    Remarks remarks = {};

private:
    bool isSpace(std::uint64_t handle) {
        const auto* record = made_->find(handle);
        if (!record || record->type != "BLOCK_RECORD") return false;
        const auto name = support::lower(nameOf(*record));
        return name.starts_with("*model_space") || name.starts_with("*paper_space");
    }
    std::uint64_t paperSpace() { return made_->named("BLOCK_RECORD", GCDB_PAPER_SPACE)->handle; }

    Object& insert(std::unique_ptr<Object> object) {
        claimHandle(*object);
        for (auto& part : object->parts) claimPart(part);
        if (object->extensionDictionary != 0) extended_.push_back(object.get());
        const auto owner = object->owner;
        return made_->insert(std::move(object), owner);
    }

    // Who comes second with a handle gets a new one, since references mean the first.
    void claimHandle(Object& object) {
        if (object.handle == 0 || (!made_->find(object.handle) && !parts_.contains(object.handle))) return;
        object.handle = 0;
        remarks.add("Objects with the handle of another one got a new handle");
    }
    void claimPart(Object& part) {
        claimHandle(part);
        if (part.handle == 0) part.handle = made_->takeHandle();
        made_->keepHandlesAbove(part.handle);
        parts_.insert(part.handle);
        if (part.extensionDictionary != 0) extended_.push_back(&part);
    }

    void addTable(Content::Table& table) {
        const auto* own = made_->named("TABLE", nameOf(*table.head));
        if (!own) {
            if (!findGroup(*table.head, 100)) table.head->groups.push_back({100, "AcDbSymbolTable"});
            table.head->owner = 0;
            own = &insert(std::move(table.head));
        }
        for (auto& record : table.records) {
            modernizeRecord(*record);
            const auto name = nameOf(*record);
            record->owner = own->handle;
            // Several viewports of one name are one arrangement of the screen.
            const bool taken = record->type != "VPORT" && made_->named(record->type, name);
            // Linetypes refer by handle to the files of their shapes.
            const bool shapes = record->type == "STYLE" && (wholeOf(*record, 70) & 1) != 0;
            if ((name.empty() && !shapes) || taken || record->type != nameOf(*own) || record->type == "TABLE") {
                remarks.add("Records without a name of their own were left out", name);
                continue;
            }
            const auto& inserted = insert(std::move(record));
            spaces_.emplace(handleOf(inserted, 340), inserted.handle);
        }
    }

    // A layout names its space by handle, and the space its layout; in some files only the second holds. Answers
    // whether a layout has a space; other objects need none.
    bool findSpaceOf(Object& layout) {
        if (layout.type != "LAYOUT" || isSpace(handleOf(layout, 330, kLayout))) return true;
        const auto space = spaces_.find(layout.handle);
        if (space == spaces_.end() || !isSpace(space->second)) {
            remarks.add("Layouts without a space were left out", textOf(layout, 1, {}, kLayout));
            return false;
        }
        putGroup(layout, kLayout, {330, handleText(space->second)});
        return true;
    }

    // Makes sure that there is a record for each block, so that blocks can refer to later ones.
    void nameBlock(Content::Block& block) {
        auto name = nameOf(*block.begin);
        // What the spaces are called in the oldest files.
        if (support::sameIgnoringCase(name, "$MODEL_SPACE")) name = GCDB_MODEL_SPACE;
        if (support::sameIgnoringCase(name, "$PAPER_SPACE")) name = GCDB_PAPER_SPACE;
        const auto* record = made_->named("BLOCK_RECORD", name);
        if (!record && !name.empty()) record = &addRecord(newBlock(""), name);
        block.begin->owner = record && filled_.insert(record->handle).second ? record->handle : 0;
        if (block.begin->owner == 0) remarks.add("Blocks without a name of their own were left out", name);
    }

    void fillBlock(Content::Block& block) {
        auto* record = made_->find(block.begin->owner);
        if (!record) return;
        for (auto& group : block.begin->groups)
            if (group.restype == 2 || group.restype == 3) group.setString(nameOf(*record));
        record->parts = {std::move(*block.begin), std::move(*block.end)};
        for (auto& part : record->parts) {
            modernizeEntity(part);
            settle(part);
            claimPart(part);
        }
        for (auto& entity : block.entities) {
            entity->owner = record->handle;
            addEntity(std::move(entity));
        }
    }

    // A record of which the file knows only the name, as new ones are.
    Object& addRecord(Object fresh, const std::string& name) {
        auto record = std::make_unique<Object>(std::move(fresh));
        record->fromFile = true;
        record->owner = made_->table(record->type).handle;
        putGroup(*record, {}, {2, name});
        for (auto& part : record->parts)
            if (part.type == "BLOCK") putGroup(part, {}, {2, name});
        return insert(std::move(record));
    }

    // Tables, their records and the ends of blocks can stand neither among entities nor among other objects.
    bool isMisplaced(const Object& object, bool otherwise = false) {
        const bool frame = object.type == "TABLE" || object.type == "BLOCK" || object.type == "ENDBLK";
        if (!otherwise && !frame && !isRecord(object)) return false;
        remarks.add("Objects in a section for others were left out");
        return true;
    }

    void addEntity(std::unique_ptr<Object> entity) {
        if (isMisplaced(*entity)) return;
        if (!gatherPoints(*entity)) remarks.add("Points that lack a coordinate have 0 there");
        modernizeEntity(*entity);
        if (entity->type == "INSERT" && nameOf(*entity).empty()) {
            remarks.add("References without a block were left out");
            return;
        }
        settle(*entity);
        if (entity->type == "INSERT" || entity->type == "ACAD_TABLE") shows_[entity->owner].insert(nameOf(*entity));
        if (entity->type == "ACAD_TABLE") splitCells(*entity);
        insert(std::move(entity));
    }

    // Makes an entity refer only to what is there, and by the right spelling.
    void settle(Object& entity) {
        auto& groups = entity.groups;
        bool common = false, onLayer = false;
        auto kept = groups.begin();
        for (auto& group : groups) {
            if (group.restype == 100) common = group.rstring() == "AcDbEntity";
            if (common && !settleCommon(group)) continue;
            if (common && group.restype == 8) onLayer = true;
            if (!common && (group.restype == 2 || group.restype == 3 || group.restype == 7))
                settleOwn(entity.type, group);
            if (&*kept != &group) *kept = std::move(group);
            ++kept;
        }
        groups.erase(kept, groups.end());
        if (!onLayer) putGroup(entity, "AcDbEntity", {8, "0"});
        for (auto& part : entity.parts) settle(part);
    }

    // Answers whether the group stays.
    bool settleCommon(resbuf& group) {
        switch (group.restype) {
            case 6:
                respell(group, linetypes_, [&] {
                    remarks.add("Unknown linetypes became ByLayer", group.rstring());
                    return std::string();
                });
                return !group.rstring().empty();
            case 8:
                respell(group, layers_, [&]() -> std::string {
                    if (group.rstring().empty()) return "0";
                    remarks.add("Missing layers were added", group.rstring());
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

    void settleOwn(std::string_view type, resbuf& group) {
        static constexpr std::array texts{"TEXT", "MTEXT", "ATTDEF", "ATTRIB", "ACAD_TABLE"};
        static constexpr std::array dimensions{"DIMENSION", "LEADER", "TOLERANCE"};
        if (group.restype == 7 && std::ranges::find(texts, type) != texts.end())
            respell(group, styles_, [&] {
                remarks.add("Unknown text styles became Standard", group.rstring());
                return nameOf(*made_->named("STYLE", "Standard"));
            });
        if (group.restype == 3 && std::ranges::find(dimensions, type) != dimensions.end())
            respell(group, dimensionStyles_, [&] {
                remarks.add("Unknown dimension styles became Standard", group.rstring());
                return nameOf(*made_->named("DIMSTYLE", "Standard"));
            });
        if (group.restype == 2 && type == "INSERT")
            respell(group, blocks_, [&] {
                remarks.add("Missing blocks were added without content", group.rstring());
                return textOf(addRecord(newBlock(""), group.rstring()), 2);
            });
    }

    void respell(resbuf& group, Names& names, auto missing) {
        const auto& name = names.spelled(*made_, group.rstring(), missing);
        if (name != group.rstring()) group.setString(name);
    }

    static bool isLineWeight(std::int64_t hundredths) {
        return (hundredths >= -3 && hundredths < 0) ||
               (hundredths >= 0 && hundredths <= 211 && lineWeight(static_cast<int>(hundredths)));
    }

    // What every drawing holds, and what the drawing has in place of it, by its handle in the frame.
    struct Frame {
        Content content;
        std::unordered_map<std::uint64_t, std::uint64_t> present = {};
        std::vector<Object*> added = {};

        std::uint64_t inDrawing(std::uint64_t handle) const {
            const auto found = present.find(handle);
            return found == present.end() ? handle : found->second;
        }
    };
    void addFrame();
    std::uint64_t add(Frame&, std::unique_ptr<Object>&, std::uint64_t owner);
    void addVariables(Frame&);
    void addClasses(Frame&);
    void addTables(Frame&);
    void addObjects(Frame&);

    void finishBlocks();
    void finishLayers();
    void finishDimensionStyles();
    void finishVariables();
    void finishOwners();
    void checkNesting();

    Content file_;
    std::unique_ptr<Store> made_;
    Names layers_{"LAYER"}, linetypes_{"LTYPE"}, styles_{"STYLE"}, dimensionStyles_{"DIMSTYLE"},
        blocks_{"BLOCK_RECORD"};
    std::unordered_map<std::uint64_t, std::uint64_t> spaces_ = {};  // by the layouts that their records name
    std::unordered_set<std::uint64_t> parts_ = {};   // handles of parts, which the drawing does not look up
    std::unordered_set<std::uint64_t> filled_ = {};  // block records whose content the file holds
    std::unordered_map<std::uint64_t, std::unordered_set<std::string>> shows_ = {};  // names of the blocks in a block
    std::vector<Object*> extended_ = {};  // objects with an extension dictionary
};

// What every drawing holds comes from one file, as far as the drawing has it not already.
void Builder::addFrame() {
    // In a file without any handles the frame keeps its own.
    Frame frame{read(kFrame, file_.highestHandle == 0 ? 0 : made_->nextHandle() - 1)};
    addVariables(frame);
    addClasses(frame);
    addTables(frame);
    addObjects(frame);
    for (auto* object : frame.added) {
        for (auto& group : object->groups)
            if (kindOf(group.restype) == Kind::kHandle)
                if (const auto handle = readHandle(group.rstring()))
                    group.setString(handleText(frame.inDrawing(*handle)));
        if (object->type == "LAYOUT")
            putGroup(*made_->find(handleOf(*object, 330, kLayout)), kBlockRecord, {340, handleText(object->handle)});
    }
}

std::uint64_t Builder::add(Frame& frame, std::unique_ptr<Object>& object, std::uint64_t owner) {
    // Only now: handles go on where the file ends when nothing of the frame is taken over.
    made_->keepHandlesAbove(frame.content.highestHandle);
    object->fromFile = false;
    object->owner = owner;
    return frame.added.emplace_back(&insert(std::move(object)))->handle;
}

void Builder::addVariables(Frame& frame) {
    for (auto& [name, groups] : frame.content.variables) {
        auto own = std::ranges::find(file_.variables, name, &Section::first);
        if (own == file_.variables.end())
            file_.variables.emplace_back(name, std::move(groups));
        else if (own->second.empty() || own->second[0].restype != groups[0].restype)
            own->second = std::move(groups);
    }
    made_->setVariables(std::move(file_.variables));
}

// Types that are not built into every program must be announced.
void Builder::addClasses(Frame& frame) {
    auto& sections = file_.foreignSections;
    auto own = std::ranges::find(sections, "CLASSES", &Section::first);
    if (own == sections.end()) own = sections.emplace(sections.begin(), "CLASSES", std::vector<resbuf>());
    auto& classes = frame.content.foreignSections.front().second;
    for (auto begin = classes.begin(); begin != classes.end();) {
        const auto end = std::find(begin + 1, classes.end(), *begin);
        if (std::ranges::find(own->second, begin[1]) == own->second.end())
            own->second.insert(own->second.end(), begin, end);
        begin = end;
    }
}

void Builder::addTables(Frame& frame) {
    std::vector<std::uint64_t> tables;
    for (auto& [head, records] : frame.content.tables) {
        const auto* own = made_->named("TABLE", nameOf(*head));
        const auto table = tables.emplace_back(own ? own->handle : add(frame, head, 0));
        for (auto& record : records)
            if (const auto* known = made_->named(record->type, nameOf(*record)))
                frame.present.emplace(record->handle, known->handle);
            else
                add(frame, record, table);
    }
    // In the order of the frame, because linetypes must come before layers.
    std::ranges::copy_if(made_->tables, std::back_inserter(tables),
                         [&](auto handle) { return std::ranges::find(tables, handle) == tables.end(); });
    made_->tables = std::move(tables);

    for (auto& block : frame.content.blocks)
        if (!filled_.contains(made_->named("BLOCK_RECORD", nameOf(*block.begin))->handle)) {
            made_->keepHandlesAbove(frame.content.highestHandle);
            nameBlock(block);
            file_.blocks.push_back(std::move(block));
        }
}

void Builder::addObjects(Frame& frame) {
    auto& objects = frame.content.others;
    if (const auto* root = made_->rootDictionary()) frame.present.emplace(objects.front()->handle, root->handle);
    for (auto& object : objects)  // a space keeps its layout, whatever that is called
        if (object->type == "LAYOUT") {
            const auto* space = made_->find(frame.inDrawing(handleOf(*object, 330, kLayout)));
            if (const auto* layout = made_->find(handleOf(*space, 340, kBlockRecord)))
                frame.present.emplace(object->handle, layout->handle);
        }
    for (auto& object : objects) {
        auto* own = made_->find(frame.inDrawing(object->handle));
        if (!own) {
            add(frame, object, frame.inDrawing(object->owner));
            continue;
        }
        for (const auto& [key, handle] : entriesOf(*object)) {
            if (frame.present.contains(handle)) continue;
            if (const auto known = entryOf(*own, key); made_->find(known))
                frame.present.emplace(handle, known);
            else
                putEntry(*own, key, handle);
        }
    }
}

void Builder::finishBlocks() {
    for (const auto handle : made_->table("BLOCK_RECORD").members) {
        auto& record = *made_->find(handle);
        if (!record.parts.empty()) continue;
        record.parts = newBlock("").parts;
        putGroup(record.parts.front(), {}, {2, nameOf(record)});
        for (auto& part : record.parts) claimPart(part);
    }
}

void Builder::finishLayers() {
    for (const auto handle : made_->table("LAYER").members) {
        auto& layer = *made_->find(handle);
        const auto* linetype = made_->named("LTYPE", textOf(layer, 6));
        putGroup(layer, {}, {6, linetype ? nameOf(*linetype) : "Continuous"});
        const auto colour = wholeOf(layer, 62, 7);
        if (colour < -255 || colour == 0 || colour > 255) putGroup(layer, {}, {62, 7});
        if (!isLineWeight(wholeOf(layer, 370, -3))) putGroup(layer, {}, {370, -3});
    }
}

// The oldest files name the blocks of arrows, and without the underscore that these begin with now.
void Builder::finishDimensionStyles() {
    for (const auto handle : made_->table("DIMSTYLE").members) {
        auto& groups = made_->find(handle)->groups;
        auto isName = [](const resbuf& group) { return group.restype >= 5 && group.restype <= 7; };
        for (auto& group : groups) {
            if (!isName(group)) continue;
            const auto* arrow = made_->named("BLOCK_RECORD", group.rstring());
            if (!arrow) arrow = made_->named("BLOCK_RECORD", "_" + group.rstring());
            if (arrow) group = {group.restype + 337, handleText(arrow->handle)};
        }
        std::erase_if(groups, isName);
    }
}

void Builder::finishVariables() {
    for (const auto& [variable, code, type, usual] :
         {std::tuple("$CLAYER", 8, "LAYER", "0"), std::tuple("$TEXTSTYLE", 7, "STYLE", "Standard")}) {
        const auto* record = made_->named(type, made_->variable(variable)->front().rstring());
        made_->setVariable(variable, {{code, record ? nameOf(*record) : usual}});
    }
}

void Builder::finishOwners() {
    for (auto* object : extended_) {
        auto* dictionary = made_->find(object->extensionDictionary);
        if (!dictionary)
            object->extensionDictionary = 0;
        else if (!made_->find(dictionary->owner))
            dictionary->owner = object->handle;
    }
    // Before there were owners in the file, only the dictionaries told.
    const auto* root = made_->rootDictionary();
    for (const auto handle : made_->others) {
        auto& dictionary = *made_->find(handle);
        if (dictionary.type.find("DICTIONARY") == std::string::npos) continue;
        dropEntries(dictionary, [&](auto entry) { return !made_->find(entry); });
        for (const auto& [key, entry] : entriesOf(dictionary))
            if (auto* object = made_->find(entry); object != root && !made_->find(object->owner))
                object->owner = handle;
    }
}

// Whatever follows references could otherwise run for ever.
void Builder::checkNesting() {
    std::unordered_map<std::uint64_t, int> depths;
    auto depth = [&](auto& self, std::uint64_t block, int above) -> int {
        if (const auto known = depths.find(block); known != depths.end()) return known->second;
        int deepest = 0;
        if (const auto shown = shows_.find(block); shown != shows_.end() && above <= kDeepestNesting)
            for (const auto& name : shown->second)
                if (const auto* inner = made_->named("BLOCK_RECORD", name))
                    deepest = std::max(deepest, 1 + self(self, inner->handle, above + 1));
        if (above + deepest > kDeepestNesting)
            throw support::ValueError("The block \"" + nameOf(*made_->find(block)) +
                                      "\" contains itself, or is nested too deeply");
        return depths[block] = deepest;
    };
    for (const auto& [block, shown] : shows_) depth(depth, block, 0);
}

}  // namespace

Built build(Content file) {
    Builder builder(std::move(file));
    auto drawing = builder.build();
    return {std::move(drawing), builder.remarks.all()};
}

std::unique_ptr<Store> emptyStore() { return build({}).drawing; }

}  // namespace host::dxf
