#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "host/drawing/groups.h"

namespace host::dxf {

using Section = std::pair<std::string, std::vector<resbuf>>;

using Objects = std::vector<std::unique_ptr<Object>>;  // as a drawing takes them over

// What a file holds, object by object as it came.
struct Content {
    struct Table {
        std::unique_ptr<Object> head;
        Objects records;
    };
    struct Block {
        std::unique_ptr<Object> begin, end;
        Objects entities;
    };
    std::vector<Section> variables, foreignSections;
    std::vector<Table> tables;
    std::vector<Block> blocks;
    Objects entities, others;
    bool strays = false;  // attributes and vertices that belonged to nothing
    std::uint64_t highestHandle = 0;
    std::uint64_t handleSeed = 0;  // the first one that the program which wrote the file had not given out; 0: not told
    bool ended = false;            // with the mark of the end
};

// Throws a ValueError with the line number when the text is broken. All handles are moved up by `above`.
Content read(std::string_view text, std::uint64_t above = 0);

}  // namespace host::dxf
