#include <fcntl.h>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <functional>

#include "copies.h"
#include "orve_uilayout_core.h"
#include "support/digest.h"
#include "support/error.h"
#include "support/file.h"
#include "support/text.h"
#include "support/zip.h"

namespace orve_uilayout_core {

namespace fs = std::filesystem;

namespace {

std::optional<std::string> sha(const fs::path& path) {
    try {
        return support::sha256OfFile(path);
    } catch (const support::OSError&) {
        return {};
    }
}

bool isFile(const fs::path& path) {
    std::error_code unknown;
    return fs::is_regular_file(path, unknown);
}

std::vector<fs::path> ring(const fs::path& active_cuix) {
    auto copies = copiesIn(katalog_backup(active_cuix), "snap-", ".cuix");
    const auto time = [](const fs::path& copy) { return fs::last_write_time(copy); };
    std::ranges::stable_sort(copies, std::greater(), time);
    return copies;
}

// Whether another copy would add nothing. Mostly the newest one tells; after a restore the file equals an older one,
// down to its time, and a copy at each start would push out all the others.
bool isKept(const fs::path& active_cuix) {
    auto copies = ring(active_cuix);
    if (const auto baseline = sciezka_baseline(active_cuix); isFile(baseline)) copies.push_back(baseline);
    const auto digest = sha(active_cuix);
    const auto time = fs::last_write_time(active_cuix);
    return digest && std::ranges::any_of(copies, [&](const fs::path& copy) {
               return (copy == copies.front() || fs::last_write_time(copy) == time) && sha(copy) == digest;
           });
}

Version versionOf(const fs::path& path, std::string_view typ) {
    const auto time = std::chrono::file_clock::to_sys(fs::last_write_time(path)).time_since_epoch();
    const auto rozmiar = isFile(path) ? fs::file_size(path) : 0;  // a folder can bear such a name, too
    return {path, typ, std::chrono::duration<double>(time).count(), rozmiar, zdrowy(path)};
}

// In one step, so that neither is missing at any moment. Not every file system can do it.
bool exchange(const fs::path& a, const fs::path& b) {
    return ::renameat2(AT_FDCWD, a.c_str(), AT_FDCWD, b.c_str(), RENAME_EXCHANGE) == 0;
}

bool same(const fs::path& a, const fs::path& b) {
    std::error_code unknown;
    return fs::equivalent(a, b, unknown);
}

bool replaceActive(const fs::path& active_cuix, const fs::path& src) {
    const fs::path broken = active_cuix.string() + ".orve-broken";
    if (same(src, active_cuix)) throw support::OSError("This is the active file itself: " + src.string());
    if (same(src, broken) && exchange(active_cuix, broken)) return true;
    return support::copyFile(src, active_cuix, [&](const fs::path& copy) {
        if (sha(copy) != sha(src)) return false;
        if (isFile(active_cuix)) support::copyFile(active_cuix, broken);
        return true;
    });
}

}  // namespace

bool zdrowy(const fs::path& cuix) {
    try {
        if (!isFile(cuix) || fs::file_size(cuix) < MIN_SIZE || fs::file_size(cuix) > MAX_SIZE) return false;
        const support::ZipReader package(cuix);
        package.test();
        return std::ranges::any_of(package.names(),
                                   [](const auto& name) { return support::lower(name).ends_with(".cui"); });
    } catch (const std::exception&) {
        return false;
    }
}

fs::path katalog_backup(const fs::path& active_cuix) {
    auto folder = active_cuix.parent_path() / BACKUP_DIRNAME;
    fs::create_directories(folder);
    return folder;
}

fs::path sciezka_baseline(const fs::path& active_cuix) { return katalog_backup(active_cuix) / "baseline.cuix"; }

bool zapewnij_baseline(const fs::path& active_cuix) {
    const auto baseline = sciezka_baseline(active_cuix);
    return !fs::exists(baseline) && zdrowy(active_cuix) && support::copyFile(active_cuix, baseline);
}

std::optional<fs::path> odswiez(const fs::path& active_cuix, std::string_view stamp) {
    if (!zdrowy(active_cuix) || isKept(active_cuix)) return {};
    auto copy = katalog_backup(active_cuix) / std::string("snap-").append(stamp).append(".cuix");
    if (fs::exists(copy)) return {};
    support::copyFile(active_cuix, copy);
    przytnij_ring(ring(active_cuix));
    return copy;
}

std::vector<Version> wersje(const fs::path& active_cuix) {
    std::vector<Version> found;
    if (const auto baseline = sciezka_baseline(active_cuix); isFile(baseline))
        found.push_back(versionOf(baseline, "baseline (sprzed ORVE)"));
    for (const auto& copy : ring(active_cuix)) found.push_back(versionOf(copy, "auto"));
    return found;
}

std::optional<fs::path> najnowszy_zdrowy(const fs::path& active_cuix) {
    auto copies = ring(active_cuix);
    copies.push_back(sciezka_baseline(active_cuix));
    const auto found = std::ranges::find_if(copies, zdrowy);
    return found == copies.end() ? std::nullopt : std::optional(*found);
}

Restoration przywroc(const fs::path& active_cuix, const fs::path& src) {
    if (!isFile(src)) return {false, "brak zrodla przywrocenia"};
    if (!zdrowy(src)) return {false, "wybrana wersja nie jest zdrowa (uszkodzony cuix)"};
    try {
        if (replaceActive(active_cuix, src)) return {true, "przywrocono"};
        return {false, "kopiowanie nie zgadza sie SHA"};
    } catch (const std::exception& error) {
        return {false, support::kindOf(error) + ": " + error.what()};
    }
}

}  // namespace orve_uilayout_core
