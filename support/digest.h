#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

namespace support {

std::string sha256(std::string_view bytes);              // lower-case hexadecimal
std::string sha256OfFile(const std::filesystem::path&);  // read piece by piece; throws OSError
std::string md5(std::string_view bytes);

std::string toBase64(std::string_view bytes);
// Passes over foreign characters and what follows the padding; nothing when the padding is wrong.
std::optional<std::string> fromBase64(std::string_view text);

}  // namespace support
