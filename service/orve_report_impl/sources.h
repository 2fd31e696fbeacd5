#pragma once

#include <cstdint>
#include <filesystem>
#include <optional>
#include <string>

// What the report is made of, as texts of one or more lines.
namespace orve_report_impl {

inline constexpr std::uintmax_t MAX_SEKCJA = 400 * 1024;

// The end of a log, with a line in front that tells so when it is not the whole. What cannot be read is a text that
// says why. Nothing when there is no such file.
std::optional<std::string> tail(const std::filesystem::path& sciezka, std::uintmax_t limit = MAX_SEKCJA);

std::optional<std::filesystem::path> najnowszy_install_log();
std::string env_dump();  // support searches for its last line

}  // namespace orve_report_impl
