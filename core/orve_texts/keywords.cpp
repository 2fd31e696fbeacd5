#include <algorithm>

#include "orve_texts.h"
#include "support/text.h"

namespace orve_texts {
namespace {

std::string normalised(std::string_view text) { return support::lower(support::trim(text)); }

bool means(std::string_view answer, std::string_view alias) {
    const std::string form = support::lower(alias);
    return form.starts_with('=') ? answer == std::string_view(form).substr(1)
                                 : !form.empty() && answer.starts_with(form);
}

}  // namespace

std::string_view kw(std::string_view klucz, std::string_view awaryjnie) noexcept {
    const auto word = T(klucz);
    return word == klucz || word.find(' ') != word.npos ? awaryjnie : word;
}

Shortcuts skroty_kw(const std::vector<std::string_view>& slowa) {
    std::vector<std::string> words;
    std::ranges::transform(slowa, std::back_inserter(words), normalised);
    Shortcuts result;
    for (std::size_t i = 0; i < words.size(); ++i) {
        const auto beginning = [&](std::size_t characters) { return support::cut(words[i], characters); };
        const auto shared = [&](std::size_t characters) {
            return std::ranges::count_if(words,
                                         [&](const auto& word) { return word.starts_with(beginning(characters)); }) > 1;
        };
        std::size_t characters = 1;
        while (characters < support::length(words[i]) && shared(characters)) ++characters;
        result.skroty.emplace_back(beginning(characters));
        if (characters > 1) result.kolizje.emplace_back(slowa[i]);
    }
    return result;
}

std::optional<std::size_t> wybierz_kw(std::string_view txt, const std::vector<std::string_view>& slowa,
                                      const Aliases& aliasy_pl, std::optional<Market> rynek) {
    const std::string answer = normalised(txt);
    if (answer.empty()) return {};
    const auto shortcuts = skroty_kw(slowa).skroty;
    for (std::size_t i = 0; i < shortcuts.size(); ++i)
        if (!shortcuts[i].empty() && answer.starts_with(shortcuts[i])) return i;

    // In the other languages an alias could be the beginning of a word.
    if (aliasy_pl.empty() || (rynek ? *rynek : orve_market::rynek()) != Market::PL) return {};
    for (const auto& [index, forms] : aliasy_pl)
        if (std::ranges::any_of(forms, [&](auto form) { return means(answer, form); })) return index;
    return {};
}

}  // namespace orve_texts
