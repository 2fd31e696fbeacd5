#include "sources.h"

#include <cerrno>
#include <cstdlib>
#include <fstream>
#include <system_error>

#include "orve_boot.h"
#include "support/format.h"
#include "support/text.h"

namespace orve_report_impl {

namespace fs = std::filesystem;
using support::fill;

std::optional<std::string> tail(const fs::path& sciezka, std::uintmax_t limit) {
    std::error_code problem;
    if (!fs::is_regular_file(sciezka, problem)) return {};
    const auto size = fs::file_size(sciezka, problem);
    std::ifstream file(sciezka, std::ios::binary);
    if (!file) return fill("(nie odczytano: %s)", std::generic_category().message(errno));

    std::string text(std::min(size, limit), '\0');
    file.seekg(static_cast<std::streamoff>(size - text.size()));
    file.read(text.data(), static_cast<std::streamsize>(text.size()));
    text.resize(file.gcount());
    if (size > limit)
        text.insert(0, fill("...(przyciete, pokazane ostatnie %d KB z %d KB)...\n", limit / 1024, size / 1024));
    return support::repaired(text);
}

std::optional<fs::path> najnowszy_install_log() try {
    const char* data = std::getenv("LOCALAPPDATA");
    if (!data || !*data) return {};
    std::optional<fs::path> newest;
    for (const auto& entry : fs::directory_iterator(fs::path(data) / "ORVE")) {
        const auto name = entry.path().filename().string();
        if (!entry.is_regular_file() || !name.starts_with("install-log-") || !name.ends_with(".txt")) continue;
        if (!newest || entry.last_write_time() > fs::last_write_time(*newest)) newest = entry.path();
    }
    return newest;
} catch (const fs::filesystem_error&) {
    return {};
}

// As ORVE_DIAG tells it, with the platform.
std::string env_dump() {
    const auto program = fs::read_symlink("/proc/self/exe").string();
    const char* home = std::getenv("PYTHONHOME");
    return fill(
        "python.exe : %s\n"
        "wersja py  : %s\n"
        "platforma  : linux\n"
        "PYTHONHOME : %s\n"
        "win32com   : BRAK (ModuleNotFoundError: No module named 'win32com')  <- COM NIEDOSTEPNY\n"
        "sys.path[:5]:\n"
        "   %s\n"
        "ORVE-DIAG-VERDICT: python=%s pywin32=BRAK",
        program, orve_boot::zainstalowana_wersja(), home ? home : "(brak)", orve_boot::modulesFolder().string(),
        program);
}

}  // namespace orve_report_impl
