#include "host/dxf/frame.h"

#include <algorithm>
#include <iterator>
#include <unordered_map>

#include "frame_text.h"
#include "host/dxf/encoding.h"

namespace host::dxf {

namespace {

constexpr std::string_view kBlockRecord = "AcDbBlockTableRecord", kLayout = "AcDbLayout";

class Frame {
public:
    Frame(Store& drawing, Repair& repair, Content& file) : drawing_(drawing), repair_(repair), file_(file) {}

    void addAll() {
        addVariables();
        addClasses();
        addTables();
        addObjects();
        for (auto* object : added_) {
            for (auto& group : object->groups)
                if (kindOf(group.restype) == Kind::kHandle)
                    if (const auto handle = readHandle(group.rstring()))
                        group.setString(handleText(inDrawing(*handle)));
            if (object->type == "LAYOUT")
                putGroup(*drawing_.find(handleOf(*object, 330, kLayout)), kBlockRecord,
                         {340, handleText(object->handle)});
        }
    }

private:
    std::uint64_t add(std::unique_ptr<Object>& object, std::uint64_t owner) {
        // Only now: handles go on where the file ends when nothing of the frame is taken over.
        drawing_.keepHandlesAbove(frame_.highestHandle);
        object->fromFile = false;
        object->owner = owner;
        return added_.emplace_back(&repair_.insert(std::move(object)))->handle;
    }

    void addVariables() {
        for (auto& [name, groups] : frame_.variables) {
            auto own = std::ranges::find(file_.variables, name, &Section::first);
            if (own == file_.variables.end())
                file_.variables.emplace_back(name, std::move(groups));
            else if (own->second.empty() || own->second[0].restype != groups[0].restype)
                own->second = std::move(groups);
        }
        drawing_.setVariables(std::move(file_.variables));
    }

    // Types that are not built into every program must be announced.
    void addClasses() {
        auto& sections = file_.foreignSections;
        auto own = std::ranges::find(sections, "CLASSES", &Section::first);
        if (own == sections.end()) own = sections.emplace(sections.begin(), "CLASSES", std::vector<resbuf>());
        auto& classes = frame_.foreignSections.front().second;
        for (auto begin = classes.begin(); begin != classes.end();) {
            const auto end = std::find(begin + 1, classes.end(), *begin);
            if (std::ranges::find(own->second, begin[1]) == own->second.end())
                own->second.insert(own->second.end(), begin, end);
            begin = end;
        }
    }

    void addTables() {
        std::vector<std::uint64_t> tables;
        for (auto& [head, records] : frame_.tables) {
            const auto* own = drawing_.named("TABLE", nameOf(*head));
            const auto table = tables.emplace_back(own ? own->handle : add(head, 0));
            for (auto& record : records)
                if (const auto* known = drawing_.named(record->type, nameOf(*record)))
                    present_.emplace(record->handle, known->handle);
                else
                    add(record, table);
        }
        // In the order of the frame, because linetypes must come before layers.
        std::ranges::copy_if(drawing_.tables, std::back_inserter(tables),
                             [&](auto handle) { return std::ranges::find(tables, handle) == tables.end(); });
        drawing_.tables = std::move(tables);

        for (auto& block : frame_.blocks) {
            block.begin->owner = drawing_.named("BLOCK_RECORD", nameOf(*block.begin))->handle;
            if (std::ranges::any_of(file_.blocks, [&](auto& own) { return own.begin->owner == block.begin->owner; }))
                continue;
            drawing_.keepHandlesAbove(frame_.highestHandle);
            file_.blocks.push_back(std::move(block));
        }
    }

    void addObjects() {
        auto& objects = frame_.others;
        if (const auto* root = drawing_.rootDictionary()) present_.emplace(objects.front()->handle, root->handle);
        for (auto& object : objects)  // a space keeps its layout, whatever that is called
            if (object->type == "LAYOUT") {
                const auto* space = drawing_.find(inDrawing(handleOf(*object, 330, kLayout)));
                if (const auto* layout = drawing_.find(handleOf(*space, 340, kBlockRecord)))
                    present_.emplace(object->handle, layout->handle);
            }
        for (auto& object : objects) {
            auto* own = drawing_.find(inDrawing(object->handle));
            if (!own) {
                add(object, inDrawing(object->owner));
                continue;
            }
            for (const auto& [key, handle] : entriesOf(*object)) {
                if (present_.contains(handle)) continue;
                if (const auto known = entryOf(*own, key); drawing_.find(known))
                    present_.emplace(handle, known);
                else
                    putEntry(*own, key, handle);
            }
        }
    }

    std::uint64_t inDrawing(std::uint64_t handle) const {
        const auto found = present_.find(handle);
        return found == present_.end() ? handle : found->second;
    }

    Store& drawing_;
    Repair& repair_;
    Content& file_;
    // In a file without any handles the frame keeps its own.
    Content frame_ = read(kFrame, file_.highestHandle == 0 ? 0 : drawing_.nextHandle() - 1);
    std::unordered_map<std::uint64_t, std::uint64_t> present_ = {};  // what the drawing has in place of it, by handle
    std::vector<Object*> added_ = {};
};

}  // namespace

void addFrame(Store& drawing, Repair& repair, Content& file) { Frame(drawing, repair, file).addAll(); }

}  // namespace host::dxf
