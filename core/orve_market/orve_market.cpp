#include "orve_market.h"

#include <algorithm>
#include <optional>
#include <string>

#include "orve_boot.h"
#include "support/file.h"
#include "support/json.h"
#include "support/text.h"

namespace orve_market {
namespace {

std::filesystem::path settingsFile(const std::filesystem::path& base) {
    return (base.empty() ? orve_boot::install_dir() : base) / CURRENT_FILE;
}

Market marketIn(const support::Json& settings) {
    const auto* stored = settings.find(POLE);
    const auto* text = stored ? stored->as<std::string>() : nullptr;
    return text ? znormalizuj(*text) : DOMYSLNY;
}

std::optional<Market> held;

}  // namespace

std::string_view code(Market market) {
    switch (market) {
        case Market::PL: return "PL";
        case Market::DE: return "DE";
        case Market::RO: return "RO";
    }
    return {};
}

Market znormalizuj(std::string_view kod) {
    const std::string wanted = support::upper(support::trim(kod));
    const auto* found = std::ranges::find(RYNKI, wanted, code);
    return found == RYNKI.end() ? DOMYSLNY : *found;
}

Market rynek(const std::filesystem::path& base) noexcept try {
    if (held && base.empty()) return *held;
    return marketIn(support::readJson(support::readFile(settingsFile(base))));
} catch (const std::exception&) {
    return DOMYSLNY;
}

void hold(Market market) noexcept { held = market; }

Market ustaw_rynek(std::string_view kod, const std::filesystem::path& base) {
    const Market market = znormalizuj(kod);
    if (base.empty()) create_directories(orve_boot::install_dir());  // a new user has none yet
    const auto file = settingsFile(base);
    auto settings = orve_boot::settingsToChange(file);
    settings.set(POLE, code(market));
    support::replaceFile(file, writeJson(settings, {.indent = 2, .lineEnd = "\r\n"}), ".cur.tmp");
    if (held && base.empty()) held = market;
    return market;
}

}  // namespace orve_market
