#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>
#include <vector>

#include "host/drawing/groups.h"
#include "host/object.h"
#include "host/values.h"

// The inside of the host: the drawing, and what the classes of the other headers need of it. Only files of host/
// include this.
namespace host {

struct Curve;  // see curves.h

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

// One drawing.
class Store {
public:
    explicit Store(std::uint32_t drawing) : number(drawing) {}

    const std::uint32_t number;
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
    void erase(Object&);  // and its entry in a dictionary, or its picture if it is a table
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

    int opened = 0;  // objects that are open now

private:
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

Store& store();                             // the current drawing; throws HostError when the host is off
void replaceStore(std::unique_ptr<Store>);  // by another drawing, ready to be used
std::unique_ptr<Store> emptyStore();        // what a new drawing holds

// Where the entities of a space are drawn, by handle, as they were moved since their sort table was opened.
struct DrawOrder {
    std::unordered_map<std::uint64_t, std::int64_t> places = {};
    std::int64_t lowest = 0, highest = 0;
};
void closingSortTable(Store&, Object& table, const DrawOrder&);  // writes it down

// One opened object, shared by all views on it. A new object belongs to its opening until a drawing takes it.
struct Opening {
    Object* object = nullptr;
    std::unique_ptr<Object> fresh = {};
    std::uint32_t drawing = 0;
    GcDb::OpenMode mode = GcDb::kForRead;
    bool closed = false;
    struct {
        std::shared_ptr<const Curve> shape;
        std::uint32_t revision;
    } curve = {};  // as it was asked for last
    DrawOrder order = {};

    Opening() = default;
    Opening(const Opening&) = delete;
    Opening& operator=(const Opening&) = delete;
    ~Opening() { close(); }
    void close() noexcept;
};

enum class Asked { kById, kByName };  // what is asked for by name is never degraded

// Opens an object as T; the caller knows that it is one.
Result<std::shared_ptr<Opening>> openShared(GcDbObjectId, GcDb::OpenMode);
bool handedOutDegraded(const Object&);
template <class T> Result<Open<T>> openAs(GcDbObjectId id, GcDb::OpenMode mode, Asked asked) {
    auto opening = openShared(id, mode);
    if (!opening) return opening.status;
    const bool degraded = asked == Asked::kById && handedOutDegraded(*opening.value->object);
    return Open<T>(GcDbObject(std::move(opening.value), degraded).as<T>());
}
// A new object that is in no drawing yet.
template <class T> Open<T> makeNew(Object object) {
    auto opening = std::make_shared<Opening>();
    opening->fresh = std::make_unique<Object>(std::move(object));
    opening->object = opening->fresh.get();
    opening->mode = GcDb::kForWrite;
    return Open<T>(GcDbObject(std::move(opening)).as<T>());
}
// Moves a new object into the drawing; its views stay valid, and it stays open for write.
Object& adopt(GcDbObject&, std::uint64_t owner);
bool isNew(const GcDbObject&);

GcDbObjectId idOf(const Object&);
Object* living(GcDbObjectId);  // null for what was erased, or belongs to another drawing
Object* living(GcDbObjectId, std::string_view type);

// An entity of the current layer, as new ones are: `type` "LINE", `groups` behind the markers of its classes.
Object newEntity(std::string_view type, std::vector<resbuf> groups);
Object newBlock(std::string_view name);  // the record of an empty definition
// Whether a space or definition would, with a reference to that block, show itself.
bool wouldContainItself(Store&, std::uint64_t space, const Object& block);
std::string currentTextStyle();
Result<std::string> textStyleName(GcDbObjectId);

// Brings entities of a space, given in order of creation, into the order of drawing, the lowest first.
void sortByDrawing(Store&, const Object& space, std::vector<Object*>& entities);
std::vector<std::uint64_t> groupMembers(Store&, const Object& group);  // the living ones, in its own order

// A native table keeps the groups of its cells apart, so that each is found at once. The reader of files calls
// `splitCells` for every ACAD_TABLE; its writer and gcdbEntGet show `allGroups`, which are the same again.
void splitCells(Object& table);
std::vector<resbuf> allGroups(const Object&);
// Called when a table that was open for write closes: draws the picture that other programs show, if it has none.
void closingTable(Store&, Object& table);
void erasePicture(Store&, Object& table);

// What a test ordered for this call: eOk when nothing; throws when it is to throw.
Gcad::ErrorStatus fault(std::string_view call);
struct Switches {
    bool present = true, treatAsOpened = false, locked = false;
    std::optional<int> build = 260827;
};
Switches& switches();

}  // namespace host
