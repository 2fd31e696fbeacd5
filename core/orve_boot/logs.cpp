#include <unistd.h>

#include <algorithm>
#include <fstream>
#include <map>

#include "host/commandline.h"
#include "orve_boot.h"
#include "settings.h"
#include "support/clock.h"
#include "support/error.h"
#include "support/text.h"

namespace orve_boot {

namespace {

constexpr std::size_t kLongestLine = 1000, kLargestFile = 400'000;

std::string& context() {
    static std::string known;
    return known;
}

// Nothing that goes wrong in a log may reach the command that writes it.
void quietly(auto&& action) noexcept {
    try {
        action();
    } catch (...) {  // NOLINT(bugprone-empty-catch)
    }
}

void append(const std::filesystem::path& file, std::string_view text) {
    std::filesystem::create_directories(file.parent_path());
    std::error_code missing;
    if (auto size = std::filesystem::file_size(file, missing); !missing && size > kLargestFile)
        std::filesystem::rename(file, file.string() + ".1");
    const auto whole = withoutSecrets(text);
    std::string line(support::cut(whole, kLongestLine));
    std::ranges::replace_if(
        line, [](char c) { return static_cast<unsigned char>(c) < 0x20; }, ' ');
    std::ofstream(file, std::ios::app) << support::localTime("%Y-%m-%d %H:%M:%S ") + line + "\n";
}

}  // namespace

std::string withoutSecrets(std::string_view text) {
    constexpr std::string_view kMark = "://";
    std::string kept;
    for (auto at = text.find(kMark); at != text.npos; at = text.find(kMark)) {
        kept += text.substr(0, at + kMark.size());
        text.remove_prefix(at + kMark.size());
        const auto address = text.substr(0, text.find_first_of(" \t\r\n\"'"));
        text.remove_prefix(address.size());
        const auto login = address.substr(0, address.find('/')).rfind('@');
        const auto server = login == address.npos ? address : address.substr(login + 1);
        kept += server.substr(0, server.find('?'));
    }
    return kept.append(text);
}

void slad(std::string_view tag, std::string_view co, std::string_view powod) noexcept {
    quietly([&] {
        // Of equal lines the 1st, 10th, 100th and so on is written.
        struct Seen {
            std::map<std::string, int> lines;
        };
        auto& seen = host::thisRun<Seen>().lines;
        if (seen.size() > 1000) seen.clear();
        auto line = std::string(tag).append(": ").append(co);
        int times = ++seen[line];
        int power = 1;
        while (power < times) power *= 10;
        if (power != times) return;
        if (!powod.empty()) line.append(": ").append(powod);
        append(bledy_path(), times == 1 ? line : line + " (" + std::to_string(times) + " times)");
    });
}

void slad(std::string_view tag, std::string_view co, const std::exception& error) noexcept {
    quietly([&] { slad(tag, co, support::kindOf(error) + ": " + error.what()); });
}

bool attempt(std::string_view tag, std::string_view co, const std::function<host::Gcad::ErrorStatus()>& step) noexcept {
    try {
        const auto status = step();
        if (status != host::Gcad::eOk) slad(tag, co, host::statusText(status));
        return status == host::Gcad::eOk;
    } catch (const std::exception& error) {
        slad(tag, co, error);
        return false;
    }
}

void blad(std::string_view nazwa, const std::exception& error) noexcept {
    quietly([&] { slad(nazwa, support::kindOf(error) + ": " + error.what(), context()); });
}

void zdarzenie(std::string_view command) noexcept {
    quietly([&] { append(sciezka_logu(), command); });
    quietly([&] {
        auto counts = readObject(stats_path());
        const auto* before = counts.find(command);
        counts.set(command, 1 + static_cast<std::int64_t>(before ? before->number().value_or(0) : 0));
        // Swapped in, since others may read it now, but counters are not worth a wait for the disk.
        const auto fresh = stats_path().string() + "." + std::to_string(::getpid());
        std::ofstream file(fresh);
        file << support::writeJson(counts, {.indent = 2}) << std::endl;
        if (file)
            std::filesystem::rename(fresh, stats_path());
        else
            std::filesystem::remove(fresh);  // the disk is full
    });
}

void wbanner(std::string_view tekst) noexcept {
    quietly([&] {
        if (debug_wlaczony()) host::gcutPrintf("\n" + std::string(tekst));
    });
}

std::filesystem::path bledy_path() { return install_dir() / "bledy.log"; }
std::filesystem::path sciezka_logu() { return install_dir() / "orve.log"; }
std::filesystem::path stats_path() { return install_dir() / "uzycie.json"; }

void ustaw_kontekst_cad(std::string_view description) noexcept {
    quietly([&] {
        context() = description;
        append(sciezka_logu(), context());
    });
}
std::string kontekst_cad() { return context(); }
void ustaw_build_gs(std::optional<int> build) noexcept {
    quietly([&] { append(sciezka_logu(), "build " + (build ? std::to_string(*build) : "unknown")); });
}

}  // namespace orve_boot
