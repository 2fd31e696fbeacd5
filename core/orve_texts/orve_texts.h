#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "orve_market.h"

// Every text that a user sees, in the language of the market. Texts with placeholders are filled by support::fill.
namespace orve_texts {

using orve_market::Market;

// The text of a key such as "wspolne.anuluj" in the given market, or in the active one, which is asked anew each time.
// A missing text gives the Polish one, else the key. The result holds as long as the program runs.
std::string_view T(std::string_view klucz, std::optional<Market> rynek = {}) noexcept;

// The word of a keyword key in the active market: one word without diacritics, so that it can always be typed.
// `awaryjnie` is returned when the catalogue has none.
std::string_view kw(std::string_view klucz, std::string_view awaryjnie) noexcept;

struct Shortcuts {
    std::vector<std::string> skroty;   // for each word the shortest beginning, in lower case, that no other word has
    std::vector<std::string> kolizje;  // the words for which one letter is not enough
};
Shortcuts skroty_kw(const std::vector<std::string_view>& slowa);

// Old Polish answers that people keep typing, by the index of the word that they mean. "xyz" is the beginning of an
// answer, "=xyz" a whole answer.
using Aliases = std::map<std::size_t, std::vector<std::string_view>>;

// The index of the word that an answer chooses by beginning with its shortcut; nothing when it is empty or fits none.
// The aliases count after the shortcuts, and only in the Polish market.
std::optional<std::size_t> wybierz_kw(std::string_view txt, const std::vector<std::string_view>& slowa,
                                      const Aliases& aliasy_pl = {}, std::optional<Market> rynek = {});

}  // namespace orve_texts
