#include "host/dxf/build.h"

#include <algorithm>
#include <unordered_map>
#include <unordered_set>

#include "host/drawing/native_table.h"
#include "host/dxf/encoding.h"
#include "host/dxf/frame.h"
#include "host/dxf/old.h"
#include "host/dxf/repair.h"
#include "support/text.h"

namespace host::dxf {

namespace {

constexpr std::uint64_t kFirstOfUser = 0x100;  // however much the frame holds, so that listings stay the same

constexpr std::string_view kLayout = "AcDbLayout";

class Builder {
public:
    explicit Builder(Content file) : file_(std::move(file)) {}

    Built build() {
        findRoot();
        // Handles of erased objects are not given out again: what was stored with them would mean the new ones.
        drawing_->keepHandlesAbove(std::max({file_.highestHandle + 1, file_.handleSeed, kFirstOfUser}) - 1);
        for (auto& table : file_.tables) addTable(table);
        for (auto& block : file_.blocks) nameBlock(block);
        for (auto& object : file_.others) {
            // Some settings for printing are written like entities, but belong to a dictionary.
            const auto* owner = drawing_->find(object->owner);
            const bool isStray = isEntity(*object) && (!owner || owner->type == "BLOCK_RECORD");
            if (!isMisplaced(*object, isStray) && findSpaceOf(*object)) repair_.insert(std::move(object));
        }
        addFrame(*drawing_, repair_, file_);
        for (auto& block : file_.blocks) fillBlock(block);
        for (auto& entity : file_.entities) {
            if (!isSpace(entity->owner))
                entity->owner = wholeOf(*entity, 67) != 0 ? paperSpace() : drawing_->modelSpace();
            addEntity(std::move(entity));
        }
        repair_.finish();
        drawing_->foreignSections = std::move(file_.foreignSections);
        drawing_->modified = false;
        if (file_.strays) repair_.note("Attributes or vertices that belong to nothing were left out");
        if (drawing_->variable("$ACADVER")->front().rstring() < kOldestVersion)
            repair_.note(
                "This is an old kind of DXF; it will be saved as that of 2007, which old programs may not read");
        if (!file_.ended) repair_.note("The end of the file is missing; it may have been cut off");
        return {std::move(drawing_), repair_.remarks()};
    }

private:
    bool isSpace(std::uint64_t handle) {
        const auto* record = drawing_->find(handle);
        return record && host::isSpace(*record);
    }
    std::uint64_t paperSpace() { return drawing_->named("BLOCK_RECORD", GCDB_PAPER_SPACE)->handle; }

    void addTable(Content::Table& table) {
        const auto* own = drawing_->named("TABLE", nameOf(*table.head));
        if (!own) {
            if (!findGroup(*table.head, 100)) table.head->groups.push_back({100, "AcDbSymbolTable"});
            table.head->owner = 0;
            own = &repair_.insert(std::move(table.head));
        }
        for (auto& record : table.records) {
            modernizeRecord(*record);
            const auto name = nameOf(*record);
            record->owner = own->handle;
            // Several viewports of one name are one arrangement of the screen.
            const bool taken = record->type != "VPORT" && drawing_->named(record->type, name);
            // Linetypes refer by handle to the files of their shapes.
            const bool shapes = record->type == "STYLE" && (wholeOf(*record, 70) & 1) != 0;
            if ((name.empty() && !shapes) || taken || record->type != nameOf(*own) || record->type == "TABLE") {
                repair_.note("Records without a name of their own were left out", name);
                continue;
            }
            const auto& inserted = repair_.insert(std::move(record));
            spaces_.emplace(handleOf(inserted, 340), inserted.handle);
        }
    }

    // The dictionary of all others belongs to nobody, though some files name an owner. It holds that of the groups.
    void findRoot() {
        const auto isRoot = [](auto& object) { return object->type == "DICTIONARY" && object->owner == 0; };
        if (std::ranges::any_of(file_.others, isRoot)) return;
        const auto holdsGroups = [](auto& object) { return entryOf(*object, "ACAD_GROUP") != 0; };
        const auto root = std::ranges::find_if(file_.others, holdsGroups);
        if (root != file_.others.end()) (*root)->owner = 0;
    }

    // A layout names its space by handle, and the space its layout; in some files only the second holds. Answers
    // whether a layout has a space; other objects need none.
    bool findSpaceOf(Object& layout) {
        if (layout.type != "LAYOUT" || isSpace(handleOf(layout, 330, kLayout))) return true;
        const auto space = spaces_.find(layout.handle);
        if (space == spaces_.end() || !isSpace(space->second)) {
            repair_.note("Layouts without a space were left out", textOf(layout, 1, {}, kLayout));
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
        const auto* record = drawing_->named("BLOCK_RECORD", name);
        if (!record && !name.empty()) record = &repair_.addRecord(newBlock(""), name);
        block.begin->owner = record && filled_.insert(record->handle).second ? record->handle : 0;
        if (block.begin->owner == 0) repair_.note("Blocks without a name of their own were left out", name);
    }

    void fillBlock(Content::Block& block) {
        auto* record = drawing_->find(block.begin->owner);
        if (!record) return;
        for (auto& group : block.begin->groups)
            if (group.restype == 2 || group.restype == 3) group.setString(nameOf(*record));
        record->parts = {std::move(*block.begin), std::move(*block.end)};
        for (auto& part : record->parts) {
            modernizeEntity(part);
            repair_.settle(part);
            repair_.claimPart(part);
        }
        for (auto& entity : block.entities) {
            entity->owner = record->handle;
            addEntity(std::move(entity));
        }
    }

    // Tables, their records and the ends of blocks can stand neither among entities nor among other objects. `isStray`:
    // an entity among those.
    bool isMisplaced(const Object& object, bool isStray = false) {
        const bool frame = object.type == "TABLE" || object.type == "BLOCK" || object.type == "ENDBLK";
        if (!isStray && !frame && !isRecord(object)) return false;
        repair_.note("Objects in a section for others were left out");
        return true;
    }

    void addEntity(std::unique_ptr<Object> entity) {
        if (isMisplaced(*entity)) return;
        if (!gatherPoints(*entity)) repair_.note("Points that lack a coordinate have 0 there");
        modernizeEntity(*entity);
        if (entity->type == "INSERT" && nameOf(*entity).empty()) {
            repair_.note("References without a block were left out");
            return;
        }
        repair_.settle(*entity);
        if (entity->type == "ACAD_TABLE") splitCells(*entity);
        repair_.insert(std::move(entity));
    }

    Content file_;
    std::unique_ptr<Store> drawing_ = std::make_unique<Store>();
    Repair repair_{*drawing_};
    std::unordered_map<std::uint64_t, std::uint64_t> spaces_ = {};  // by the layouts that their records name
    std::unordered_set<std::uint64_t> filled_ = {};                 // block records whose content the file holds
};

}  // namespace

Built build(Content file) { return Builder(std::move(file)).build(); }

std::unique_ptr<Store> emptyStore() { return build({}).drawing; }

}  // namespace host::dxf
