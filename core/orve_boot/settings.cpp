#include <cstdlib>
#include <random>

#include "orve_boot.h"
#include "settings.h"
#include "support/error.h"
#include "support/file.h"

namespace orve_boot {

namespace {

std::filesystem::path settingsFile() { return install_dir() / "ustawienia.json"; }

// Nothing when the text is damaged.
std::optional<support::Json> objectIn(std::string_view text) {
    try {
        if (auto read = support::readJson(text); read.as<support::Json::Object>()) return read;
    } catch (const support::ValueError&) {
    }
    return {};
}

void store(std::string_view key, support::Json value) {
    auto settings = settingsToChange(settingsFile());
    settings.set(key, std::move(value));
    std::filesystem::create_directories(install_dir());
    support::replaceFile(settingsFile(), support::writeJson(settings, {.indent = 2}) + "\n");
}

template <class T> T stored(std::string_view key, T otherwise) {
    auto settings = readObject(settingsFile());
    const auto* value = settings.find(key);
    const auto* typed = value ? value->as<T>() : nullptr;
    return typed ? *typed : otherwise;
}

std::string randomHex(int digits) {
    std::random_device random;
    std::string text;
    for (int i = 0; i < digits; ++i) text += "0123456789abcdef"[random() % 16];
    return text;
}

}  // namespace

std::filesystem::path install_dir() {
    const char* given = std::getenv("ORVE_HOME");
    return given && *given ? std::filesystem::path(given) : support::homeFolder() / ".local/share/orve";
}

std::string zainstalowana_wersja() { return ORVE_VERSION; }

std::string guid() {
    auto known = stored<std::string>("guid", {});
    if (known.empty()) store("guid", known = randomHex(32));
    return known;
}

support::Json readObject(const std::filesystem::path& file) {
    try {
        if (auto object = objectIn(support::readFile(file))) return *object;
    } catch (const support::OSError&) {  // none yet: as if nothing were set
    }
    return support::Json::Object();
}

support::Json settingsToChange(const std::filesystem::path& file) {
    if (!exists(file)) return support::Json::Object();
    if (auto settings = objectIn(support::readFile(file))) return *settings;
    const std::string aside = file.string() + ".uszkodzony";
    std::string name = aside;
    for (int n = 1; !copy_file(file, name, std::filesystem::copy_options::skip_existing); ++n)
        name = aside + "-" + std::to_string(n);
    return support::Json::Object();
}

support::Json wczytaj_current() { return readObject(install_dir() / "current.json"); }

std::string kanal() { return stored<std::string>("kanal", "stable"); }
void kanal_ustaw(std::string_view kanal) { store("kanal", kanal); }

bool debug_wlaczony() { return stored("debug", false); }
bool debug_ustaw(bool on) {
    store("debug", on);
    return debug_wlaczony();
}

}  // namespace orve_boot
