#include <algorithm>
#include <regex>

#include "catalogue.h"
#include "orve_texts.h"
#include "support/digest.h"
#include "support/error.h"
#include "support/file.h"

namespace orve_texts {
namespace {

std::string skrot_pl(const Entry& entry) { return support::sha256(entry.PL).substr(0, 12); }

bool pelny(const Entry& entry) { return !entry.DE.empty() && !entry.RO.empty(); }

// The letters of its placeholders: "sd" for "%s: %.2d %%".
std::string conversions(std::string_view text) {
    static const std::regex placeholder(R"(%(?:\([^)]*\))?[-+ #0]*[\d*]*(?:\.[\d*]+)?[hlL]?([diouxXeEfFgGcrsa%]))");
    std::string letters;
    for (std::cregex_iterator found(text.begin(), text.end(), placeholder), end; found != end; ++found)
        letters += (*found)[1];
    std::erase(letters, '%');
    return letters;
}

}  // namespace

std::filesystem::path signaturesFile() { return support::folderOf(&T) / "tlumaczenia-podpisy.json"; }

std::size_t przepodpisz(const std::filesystem::path& file, Catalogue catalogue) {
    support::Json::Object signatures;
    for (const Entry& entry : catalogue)
        if (pelny(entry)) signatures.emplace(entry.key, skrot_pl(entry));
    const std::size_t count = signatures.size();
    support::replaceFile(file, writeJson(std::move(signatures), {.indent = 0, .lineEnd = "\r\n"}));
    return count;
}

support::Json wczytaj_podpisy(const std::filesystem::path& file) try {
    return support::readJson(support::readFile(file), {.skipMark = false});
} catch (const support::Error&) {
    return {};
}

Parity parytet(const support::Json& podpisy, Catalogue catalogue) {
    Parity report = {.klucze = catalogue.size()};
    for (const Entry& entry : catalogue) {
        for (std::size_t i = 0; i < report.luki.size(); ++i)
            if (entry.text(orve_market::RYNKI[i]).empty()) report.luki[i].push_back(entry.key);
        const auto* found = podpisy.find(entry.key);
        const auto* signature = found ? found->as<std::string>() : nullptr;
        if (pelny(entry) && (!signature || *signature != skrot_pl(entry))) report.nieaktualne.push_back(entry.key);
    }
    return report;
}

std::vector<std::string_view> differingPlaceholders(Catalogue catalogue) {
    std::vector<std::string_view> keys;
    for (const Entry& entry : catalogue) {
        const auto polish = conversions(entry.PL);
        if (conversions(entry.DE) != polish || conversions(entry.RO) != polish) keys.push_back(entry.key);
    }
    return keys;
}

}  // namespace orve_texts
