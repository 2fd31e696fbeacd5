#pragma once

#include <cstddef>
#include <cstdint>
#include <filesystem>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

// Keeps the menus and toolbars of the drawing program restorable. That program has them in one file, the active one;
// copies of this file, and of the layout of the profiles, lie in a folder beside that file. Stamps give a copy its name
// and come from the caller, as in "20260822-170500". What the disk refuses is thrown.
namespace orve_uilayout_core {

inline constexpr std::string_view BACKUP_DIRNAME = "orve-cui-backup";
inline constexpr std::size_t RING_MAX = 5;                                 // so many copies of each kind are kept
inline constexpr std::uintmax_t MIN_SIZE = 50 << 10, MAX_SIZE = 20 << 20;  // of a file that can be whole, in bytes

bool zdrowy(const std::filesystem::path& cuix);  // whether it is a whole package with menus in it; throws nothing

// The folder of the copies, which is made when it is missing; and in it the copy from before the first change.
std::filesystem::path katalog_backup(const std::filesystem::path& active_cuix);
std::filesystem::path sciezka_baseline(const std::filesystem::path& active_cuix);

// To be called before the add-on changes the menus for the first time: keeps the file as it was, once and for all.
// Answers whether this call made the copy.
bool zapewnij_baseline(const std::filesystem::path& active_cuix);
// To be called at each start: keeps a copy when the file is whole and not kept yet. The path of that copy.
std::optional<std::filesystem::path> odswiez(const std::filesystem::path& active_cuix, std::string_view stamp);

struct Version {
    std::filesystem::path sciezka;
    std::string_view typ;  // "baseline (sprzed ORVE)" or "auto"
    double mtime;          // seconds since 1970
    std::uintmax_t rozmiar;
    bool zdrowy;
};
// What can be put back: the copy from before the first change, then the others, the newest first.
std::vector<Version> wersje(const std::filesystem::path& active_cuix);
std::optional<std::filesystem::path> najnowszy_zdrowy(const std::filesystem::path& active_cuix);

// Puts a copy in the place of the active file, which is kept beside it as ".orve-broken"; putting that one back undoes
// the restore. The message is for the user. When `ok` is false, the active file is as it was.
struct Restoration {
    bool ok;
    std::string message;
};
Restoration przywroc(const std::filesystem::path& active_cuix, const std::filesystem::path& src);

// The same for the layout of the profiles: once before the first change, and at each start when it has changed. Nobody
// writes it back; it is there to be read when something has been lost.
bool zapewnij_uklad_baseline(const std::filesystem::path& active_cuix);
std::optional<std::filesystem::path> odswiez_uklad(const std::filesystem::path& active_cuix, std::string_view stamp);

// Where the drawing program keeps that layout: the part of the system's registry that belongs to the user. A registry
// answers with the key of a path such as "Software\\Pelmak", or nothing when there is none. Here there is no registry,
// and the layout is empty.
struct RegistryKey {
    struct Bytes {
        std::string bytes;
    };
    using Value = std::variant<std::string, std::uint64_t, std::vector<std::string>, Bytes>;
    std::vector<std::string> subkeys = {};
    std::map<std::string, Value> values = {};
};
using Registry = std::function<std::optional<RegistryKey>(const std::string& path)>;
Registry& registry();  // to be replaced where there is one

}  // namespace orve_uilayout_core
