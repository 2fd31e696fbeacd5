#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>

// How drawing files write groups and texts, for what reads and writes them.
namespace host::dxf {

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

// The first version whose texts are UTF-8, and the oldest that is written.
inline constexpr std::string_view kOldestVersion = "AC1021";

// The bytes of a file as UTF-8, whatever its version wrote. Throws a ValueError when it is no text.
std::string decoded(std::string bytes);

}  // namespace host::dxf
