#pragma once

#include <cstdint>
#include <filesystem>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <unordered_map>
#include <unordered_set>
#include <utility>
#include <vector>

#include "host/drawing/groups.h"

namespace host {

// Some programs give out random handles of 64 bits. They are kept, and new ones go on from the highest of the others.
// The limit is no round number, so that what follows one counts, too.
inline constexpr std::uint64_t kHighestCounted = (std::uint64_t{1} << 60) + (std::uint64_t{1} << 40);

// Tells whether a file is still the same.
struct FileStamp {
    std::filesystem::file_time_type written = {};
    std::uintmax_t size = 0;
    bool operator==(const FileStamp&) const = default;
};
FileStamp stampOf(const std::filesystem::path&);  // empty when there is no such file

// Boxes that extents.cpp has measured. They are kept until something changes: views, picks and windows ask after every
// command, and each reference asks for its block.
struct BlockBoxes {
    std::uint64_t definitions = 0;  // the change that they belong to; see Store
    std::unordered_map<std::uint64_t, std::optional<GcDbExtents>> byHandle = {};
};
struct SpaceBoxes {
    struct Seen {
        std::uint64_t handle = 0;
        Object* entity = nullptr;
        std::uint32_t revision = 0;
        bool isBeside = false;  // the box, beside the insertion point of its symbol
        std::optional<GcDbExtents> box = {};
    };
    std::uint64_t space = 0, edits = 0, definitions = 0;
    std::vector<Seen> entities = {};  // by their places among its members
    GcDbExtents all = {};
};

// One drawing: its objects, and what undo needs to take commands back.
class Store {
public:
    const std::uint32_t number = nextNumber();
    std::string file = {};     // absolute path, "" before it was saved
    FileStamp fileStamp = {};  // of that file, as it was opened or saved here
    bool modified = false;     // since it was made, opened or saved; undo can lead back there
    void markSaved();

    Object* find(std::uint64_t handle);  // erased ones, too
    Object* living(std::uint64_t handle);
    std::vector<Object*> living(const std::vector<std::uint64_t>& handles);  // the others are passed over
    // A living record of a symbol table, "LAYER", "BLOCK_RECORD" and so on; letter case is ignored.
    Object* named(std::string_view recordType, std::string_view name);
    Object& table(std::string_view recordType);  // made when the drawing has none
    Object* rootDictionary();                    // the one that holds all others
    Object* dictionary(std::string_view key);    // of the root dictionary, made when it is missing

    Object& change(Object&);  // keeps its state before the running command, once
    // Puts an object into the drawing under the next handle, or its own when it brings a free one; then its parts. A
    // table or block record that owns it takes it among its members.
    Object& insert(std::unique_ptr<Object>, std::uint64_t owner);
    Object& insert(Object, std::uint64_t owner);
    void erase(Object&);                                 // and its entry in a dictionary
    void rename(Object& record, std::string_view name);  // and in all that refer to it by name
    std::uint64_t nextHandle();                          // the one that the next object gets
    std::uint64_t takeHandle() {
        next_ = nextHandle() + 1;
        return next_ - 1;
    }
    void keepHandlesAbove(std::uint64_t handle) {
        if (handle < kHighestCounted) next_ = std::max(next_, handle + 1);
    }

    std::uint64_t modelSpace();    // handles of block records
    std::uint64_t currentSpace();  // the one that the user works in

    // Header variables, "$CLAYER" and so on, each with its groups.
    const std::vector<resbuf>* variable(std::string_view name) const;
    void setVariable(std::string_view name, std::vector<resbuf> groups);
    const auto& variables() const { return variables_; }
    void setVariables(std::vector<std::pair<std::string, std::vector<resbuf>>> all) { variables_ = std::move(all); }

    std::vector<std::uint64_t> tables = {};  // in the order of the file
    // All objects that stand under no table or block: dictionaries, layouts, groups and so on, in order of creation.
    std::vector<std::uint64_t> others = {};
    // Sections that nobody here reads, kept as they came: name and groups.
    std::vector<std::pair<std::string, std::vector<resbuf>>> foreignSections = {};

    // Rise with every change, and with every one inside a block definition, so that what was measured can be kept until
    // then.
    std::uint64_t edits = 0, definitions = 0;

    void beginStep(std::string_view command);
    void endStep();                     // a step that changed nothing is dropped
    std::optional<std::string> undo();  // the command that was taken back

    // What the program knows about it while it is open.
    int opened = 0;  // objects that are open now
    std::vector<gds_name> picked = {};
    std::uint64_t editsWhenPicked = 0;
    std::set<gds_name> highlighted = {};
    GcGePoint3d lastPoint = {};                         // that was typed, for those that begin with @
    std::optional<GcDbExtents> window = {};             // that ZOOM shows; nothing: everything
    std::unordered_set<std::uint64_t> usedLayers = {};  // as of the last generateUsageData
    BlockBoxes blockBoxes = {};
    SpaceBoxes spaceBoxes = {};

private:
    static std::uint32_t nextNumber();

    struct Step {
        std::string command;
        std::uint32_t number = 0;
        std::vector<std::uint64_t> made = {}, erased = {};
        std::vector<Object> before = {};  // without members
        std::optional<std::vector<std::pair<std::string, std::vector<resbuf>>>> variables = {};
    };
    // Objects that hold the name of a record. Those found are kept, since commands rename many records in a row.
    std::vector<Object*> holdersOf(std::string_view recordType, const std::string& name);
    struct {
        std::string recordType = {};
        std::unordered_map<std::string, std::vector<std::uint64_t>> byName = {};
        std::vector<std::uint64_t> changed = {};  // since then: to be looked at again
    } holders_ = {};
    void index(const Object&);
    void unindex(const Object&);
    void markChanged(Object&);
    std::vector<std::uint64_t>& listOf(const Object&);

    std::unordered_map<std::uint64_t, std::unique_ptr<Object>> objects_;  // addresses never change
    std::unordered_map<std::string, std::uint64_t> names_;
    std::vector<std::pair<std::string, std::vector<resbuf>>> variables_;
    std::vector<Step> steps_;
    std::uint32_t step_ = 0;  // number of the running step; 0: none
    std::uint32_t lastStep_ = 0;
    std::uint32_t savedStep_ = 0;  // the last one before the drawing was saved
    std::uint64_t next_ = 1;
    std::uint64_t model_ = 0;  // found once: model space stays as long as its drawing
};

}  // namespace host
