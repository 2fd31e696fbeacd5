#pragma once

#include <cstddef>
#include <string_view>

namespace support {

// A whole number among the bytes of a binary file, its highest byte first; 0 where the file has ended.
constexpr std::size_t numberAt(std::string_view file, std::size_t at, std::size_t bytes, bool lowFirst = false) {
    if (at > file.size() || file.size() - at < bytes) return 0;
    std::size_t value = 0;
    for (std::size_t i = 0; i < bytes; ++i)
        value = value << 8 | static_cast<unsigned char>(file[at + (lowFirst ? bytes - 1 - i : i)]);
    return value;
}

}  // namespace support
