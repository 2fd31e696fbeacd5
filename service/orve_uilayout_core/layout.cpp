#include <algorithm>
#include <array>

#include "copies.h"
#include "orve_uilayout_core.h"
#include "support/file.h"
#include "support/format.h"
#include "support/json.h"
#include "support/text.h"

namespace orve_uilayout_core {

namespace fs = std::filesystem;
using support::Json;

Registry& registry() {
    static Registry present = [](const std::string&) { return std::nullopt; };
    return present;
}

namespace {

constexpr std::string_view kBaseline = "uklad-baseline.json";
constexpr std::array<std::string_view, 4> kSections{"Menus", "Toolbars", "MenuGroups", "Workspaces"};

// The path of the active file names the release and the language: ".../R27/pl-PL/support/gcad.cuix". Nothing when it
// does not.
std::optional<std::string> profilesOf(const fs::path& active_cuix) {
    const auto path = fs::path(support::replaceAll(active_cuix.string(), "\\", "/")).lexically_normal().string();
    const auto parts = support::split(path, '/');
    const auto release = std::ranges::find_if(parts, [](std::string_view part) {
        return part.size() > 1 && (part.front() == 'R' || part.front() == 'r') &&
               part.find_first_not_of("0123456789", 1) == part.npos;
    });
    if (parts.end() - release < 2) return {};
    return support::fill("Software\\Gstarsoft\\GstarCAD\\%s\\%s\\Profiles", *release, *(release + 1));
}

// JSON has no form for bytes: they become a text such as b'\x01A'.
std::string shown(std::string_view bytes) {
    const bool apostrophe = bytes.find('\'') != bytes.npos && bytes.find('"') == bytes.npos;
    const char quote = apostrophe ? '"' : '\'';
    std::string text = std::string("b") + quote;
    for (const char byte : bytes) {
        constexpr std::string_view kNamed = "\t\n\r", kNames = "tnr";
        if (const auto named = kNamed.find(byte); named != kNamed.npos)
            text.append("\\") += kNames[named];
        else if (byte == quote || byte == '\\')
            text.append("\\") += byte;
        else if (byte >= ' ' && byte <= '~')
            text += byte;
        else
            text += support::fill("\\x%02x", static_cast<unsigned char>(byte));
    }
    return text + quote;
}

struct AsJson {
    Json operator()(const std::string& text) const { return text; }
    Json operator()(std::uint64_t number) const { return number; }
    Json operator()(const std::vector<std::string>& texts) const { return Json::Array(texts.begin(), texts.end()); }
    Json operator()(const RegistryKey::Bytes& raw) const { return raw.bytes.empty() ? Json() : shown(raw.bytes); }
};

// Profile, section, name, value. What holds nothing is left out.
Json::Object readLayout(const fs::path& active_cuix) {
    Json::Object layout;
    const auto root = profilesOf(active_cuix);
    const auto profiles = root ? registry()(*root) : std::nullopt;
    if (!profiles) return layout;
    for (const auto& profile : profiles->subkeys) {
        Json::Object sections;
        for (const auto section : kSections) {
            Json::Object values;
            if (const auto key = registry()(support::fill("%s\\%s\\%s", *root, profile, section)))
                for (const auto& [name, value] : key->values) values.emplace(name, std::visit(AsJson(), value));
            if (!values.empty()) sections.emplace(section, std::move(values));
        }
        if (!sections.empty()) layout.emplace(profile, std::move(sections));
    }
    return layout;
}

std::string onOneLine(const Json& layout) { return support::writeJson(layout, {.comma = ", ", .colon = ": "}); }

// What cannot be read is another one.
bool holds(const fs::path& dump, std::string_view layout) {
    try {
        return onOneLine(support::readJson(support::readFile(dump))) == layout;
    } catch (const std::exception&) {
        return false;
    }
}

std::vector<fs::path> ring(const fs::path& folder) {
    auto dumps = copiesIn(folder, "uklad-", ".json");
    std::erase(dumps, folder / kBaseline);
    return dumps;
}

}  // namespace

bool zapewnij_uklad_baseline(const fs::path& active_cuix) {
    const auto baseline = katalog_backup(active_cuix) / kBaseline;
    if (fs::exists(baseline)) return false;
    const auto layout = readLayout(active_cuix);
    if (layout.empty()) return false;
    support::replaceFile(baseline, support::writeJson(layout, {.indent = 1}));
    return true;
}

std::optional<fs::path> odswiez_uklad(const fs::path& active_cuix, std::string_view stamp) {
    const auto layout = readLayout(active_cuix);
    if (layout.empty()) return {};
    const auto text = onOneLine(layout);
    const auto folder = katalog_backup(active_cuix);
    const auto dumps = ring(folder);
    if (holds(dumps.empty() ? folder / kBaseline : dumps.front(), text)) return {};
    auto dump = folder / std::string("uklad-").append(stamp).append(".json");
    if (fs::exists(dump)) return {};
    support::replaceFile(dump, text);
    przytnij_ring(ring(folder));
    return dump;
}

}  // namespace orve_uilayout_core
