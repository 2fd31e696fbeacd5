#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <unordered_set>
#include <utility>
#include <vector>

#include "host/drawing/store.h"

namespace host::dxf {

// What a file holds enters its new drawing through here, and what would be wrong there is put right.
class Repair {
public:
    explicit Repair(Store& drawing) : drawing_(drawing) {}

    // Under the owner that it names, and the handle that it brings. Who comes second with one gets a new one, since
    // references mean the first.
    Object& insert(std::unique_ptr<Object>);
    void claimPart(Object& part);                              // the same for a part of an object that is there
    Object& addRecord(Object fresh, const std::string& name);  // of which the file knows only the name
    void settle(Object& entity);  // makes it refer only to what is there, and by the right spelling
    void finish();  // gives records and owners what they lack; throws a ValueError when blocks are nested too deeply

    void note(std::string_view sentence, std::string_view name = {});
    std::vector<std::string> remarks() const;  // one sentence for each kind, however often it happened

private:
    // How the records of one table spell their names, whatever the entities write.
    struct Names {
        std::string_view recordType;
        std::unordered_map<std::string, std::string> known = {};
        const std::pair<const std::string, std::string>* last = nullptr;  // most entities are like the one before
    };
    void respell(resbuf& group, Names&, auto missing);
    bool settleCommon(resbuf&);  // answers whether the group stays
    void settleOwn(std::string_view type, resbuf&);
    void claimHandle(Object&);
    void finishBlocks();
    void finishLayers();
    void finishDimensionStyles();
    void finishVariables();
    void finishOwners();
    void checkNesting();
    void dropReferences(std::uint64_t block, const std::string& shown);

    Store& drawing_;
    Names layers_{"LAYER"}, linetypes_{"LTYPE"}, styles_{"STYLE"}, dimensionStyles_{"DIMSTYLE"},
        blocks_{"BLOCK_RECORD"};
    std::unordered_set<std::uint64_t> parts_ = {};  // handles of parts, which the drawing does not look up
    std::unordered_map<std::uint64_t, std::unordered_set<std::string>> shows_ = {};  // names of the blocks in a block
    std::vector<Object*> extended_ = {};  // objects with an extension dictionary
    struct Remark {
        std::string sentence, names = {};
        int count = 0;
    };
    std::vector<Remark> remarks_ = {};
};

}  // namespace host::dxf
