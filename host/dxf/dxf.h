#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "host/drawing/store.h"

// The text form of drawing files, for what reads and writes them.
namespace host::dxf {

inline constexpr std::size_t kLargestFile = 2'000'000'000;  // that is opened; it takes some five times the memory

enum class Kind : std::uint8_t { kText, kHandle, kReal, kWhole };
inline constexpr int kHighestCode = 1071;
Kind kindOf(int code);  // of the value that a group of that code holds

// Groups that can begin a point; its y and z follow under the code plus 10 and plus 20.
constexpr bool beginsPoint(int code) {
    return (code >= 10 && code <= 18) || (code >= 110 && code <= 112) || (code >= 210 && code <= 213) ||
           (code >= 1010 && code <= 1013);
}

// A text as it stands in the file. Control characters would end the line there: they become "^J" and so on, a caret
// "^ ", and broken pieces of UTF-8 U+FFFD.
void appendEscaped(std::string& file, std::string_view text);
std::string unescaped(std::string_view inFile);

// Extended data hold texts of at most 255 bytes. A longer one stands there in several groups, each filled with as many
// whole characters as fit. So two groups are one text exactly when the first character of the second would have fitted
// into the first no more; where two texts of their own would look like that, an empty one more stands between them.
class Pieces {
public:
    static constexpr std::size_t kLongest = 255;
    bool continues(std::string_view inFile) const;  // whether this next group would belong to the text before it
    void passed(std::string_view inFile) {
        if (!inFile.empty()) last_ = inFile.size() > kLongest ? 0 : inFile.size();
    }
    static std::size_t fitting(std::string_view inFile);  // bytes of the whole characters that fit into one group

private:
    std::size_t last_ = 0;  // bytes of the last group that was not empty
};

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
// The first version whose texts are UTF-8, and the oldest that is written.
inline constexpr std::string_view kOldestVersion = "AC1021";

// The bytes of a file as UTF-8, whatever its version wrote. Throws a ValueError when it is no text.
std::string decoded(std::string bytes);

// Throws a ValueError with the line number when the text is broken. All handles are moved up by `above`.
Content read(std::string_view text, std::uint64_t above = 0);
std::string write(Store&);  // the drawing as the text of a file

// Some programs write the x of all points before the first y. Puts them together; answers whether no point lacks one.
bool gatherPoints(Object& entity);

// Bring objects of old and handwritten files to the present form: class markers, light polylines and so on.
void modernizeEntity(Object&);
void modernizeRecord(Object&);

}  // namespace host::dxf
