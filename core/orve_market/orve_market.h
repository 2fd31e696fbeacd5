#pragma once

#include <array>
#include <filesystem>
#include <string_view>

// Which market the installation serves. The choice lives in the settings file of the installation folder, beside keys
// that belong to the installer; a file without it means PL.
namespace orve_market {

// The markets that Orve serves; each has its own language, layer standard, norms and national grids.
enum class Market { PL, DE, RO };

inline constexpr std::array RYNKI = {Market::PL, Market::DE, Market::RO};
inline constexpr Market DOMYSLNY = Market::PL;
inline constexpr std::string_view CURRENT_FILE = "current.json";
inline constexpr std::string_view POLE = "rynek";  // its key in that file

// In the order of RYNKI: each market's language in its own words, and its flag.
inline constexpr std::array<std::string_view, RYNKI.size()> ENDONIM = {"Polski", "Deutsch", "Română"};
inline constexpr std::array<std::string_view, RYNKI.size()> FLAGA = {"🇵🇱", "🇩🇪", "🇷🇴"};

std::string_view code(Market);  // "PL"

// The market of a code, in any case and with white space around it; anything else gives PL.
Market znormalizuj(std::string_view kod);

// The active market. The file is asked at every call, so a change by another process is seen. Whatever is wrong with
// it gives PL. `base` is the folder of the file; empty means the installation folder, here and below.
Market rynek(const std::filesystem::path& base = {}) noexcept;

// Keeps this process in one market, whatever the installation's file says: others may run at the same time.
void hold(Market) noexcept;

// Makes the market of that code the active one and returns it. All else that the file held is kept: a damaged file is
// copied beside itself first, one that cannot be read is left alone. Throws when the choice could not be written.
Market ustaw_rynek(std::string_view kod, const std::filesystem::path& base = {});

}  // namespace orve_market
