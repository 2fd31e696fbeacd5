#pragma once

#include <array>
#include <filesystem>
#include <span>
#include <string_view>
#include <vector>

#include "orve_market.h"
#include "support/json.h"

// The table behind the lookup, and the state of its translations. Polish is the language that the others follow.
namespace orve_texts {

struct Entry {
    std::string_view key, PL, DE, RO;

    std::string_view text(orve_market::Market) const;
};
using Catalogue = std::span<const Entry>;
extern const Catalogue KATALOG;  // in the order of catalogue.inc, as are all lists of keys

// A signature of a Polish text says that the German and Romanian ones were found to match it. The signatures lie beside
// the module. Only a person who has compared the texts renews them: cmake --build build --target approve_translations
std::filesystem::path signaturesFile();
support::Json wczytaj_podpisy(const std::filesystem::path&);                 // null when the file cannot be read
std::size_t przepodpisz(const std::filesystem::path&, Catalogue = KATALOG);  // how many were written; throws

struct Parity {
    std::size_t klucze = 0;
    std::array<std::vector<std::string_view>, orve_market::RYNKI.size()> luki;  // by market, the keys without a text
    std::vector<std::string_view> nieaktualne;  // translated keys whose Polish text is not the one that was signed
};
Parity parytet(const support::Json& podpisy, Catalogue = KATALOG);

// The keys whose texts do not take the same kinds of values in the same order.
std::vector<std::string_view> differingPlaceholders(Catalogue = KATALOG);

}  // namespace orve_texts
