#include "cells.h"

#include <algorithm>

#include "support/number.h"
#include "support/text.h"

namespace orve_layerfile_core {
namespace {

// Words in the form that `uprosc` gives, by what they mean.
template <class Meaning> using Vocabulary = std::pair<Meaning, std::string_view>;

constexpr Vocabulary<Field> kHeadings[] = {
    {Field::kName, "nazwa warstwa name layer layername ebene strat nazwawarstwy nazwaw ebenenname numestrat"},
    {Field::kColour, "kolor color colour farbe culoare aci"},
    {Field::kLinetype, "typlinii typ linetype linientyp tipdelinie"},
    {Field::kLineweight, "grubosc grubosclinii lineweight mm linienstarke grosime waga"},
    {Field::kDescription, "opis description beschreibung descriere"}};

constexpr Vocabulary<int> kColours[] = {{1, "czerwony red rot rosu"},
                                        {2, "zolty yellow gelb galben"},
                                        {3, "zielony green gruen grun verde"},
                                        {4, "cyan blekitny turkusowy tuerkis turkis"},
                                        {5, "niebieski blue blau albastru"},
                                        {6, "magenta purpurowy rozowy"},
                                        {7, "bialy czarny white black weiss alb negru"},
                                        {8, "szary gray grey grau gri"}};

constexpr Vocabulary<std::string_view> kLinetypes[] = {
    {"Continuous", "ciagla continuous ciagly solid durchgezogen continua"},
    {"HIDDEN", "kreskowa hidden przerywana dashed gestrichelt intrerupta"},
    {"CENTER", "osiowa center srodkowa mittellinie"},
    {"DOT", "punktowa dot kropkowa"},
    {"DASHDOT", "dashdot kreskakropka osiowa2"}};

// What the word means that `fits` picks.
template <class Meaning, std::size_t kCount>
std::optional<Meaning> meaning(const Vocabulary<Meaning> (&vocabulary)[kCount], auto fits) {
    for (const auto& [its, words] : vocabulary)
        if (std::ranges::any_of(support::words(words), fits)) return its;
    return {};
}

std::optional<Field> heading(std::string_view cell, bool wholeWord) {
    constexpr std::size_t kShortestBeginning = 4;
    const auto found = uprosc(cell);
    return meaning(kHeadings, [&](std::string_view word) {
        return wholeWord ? found == word : word.size() >= kShortestBeginning && found.starts_with(word);
    });
}

}  // namespace

std::string uprosc(std::string_view s) {
    constexpr std::u32string_view kAccented = U"ąćęłńóśżźäöüßșțăîâ", kPlain = U"acelnoszzaousstaia";
    std::string text;
    for (std::size_t open; (open = s.find_first_of("[({")) != s.npos;) {  // a unit in brackets says nothing
        const auto close = s.find_first_of("])}", open);
        if (close == s.npos) break;
        text += s.substr(0, open);
        s.remove_prefix(close + 1);
    }
    text = support::lower(text += s);
    std::string simple;
    for (std::string_view rest = text; !rest.empty();) {
        const auto character = support::takeCharacter(rest);
        const auto accented = kAccented.find(character);
        if (!support::isLetterOrDigit(character)) continue;
        support::append(simple, accented == kAccented.npos ? character : kPlain[accented]);
        if (character == U'ß') simple += 's';
    }
    return simple;
}

std::optional<Columns> naglowek(const Row& wiersz) {
    Columns columns;
    for (const bool wholeWord : {true, false}) {
        for (std::size_t i = 0; i < wiersz.size(); ++i)
            if (const auto field = heading(wiersz[i], wholeWord)) columns.emplace(*field, i);
    }
    if (!columns.contains(Field::kName)) return {};
    // A layer may well be called "WARSTWA-1": a cell that only begins like a heading needs another one beside it.
    if (columns.size() == 1 && !heading(wiersz[columns[Field::kName]], true)) return {};
    return columns;
}

std::optional<int> kolor_z_tekstu(std::string_view t) {
    const auto value = support::readTyped(t);
    if (!value) return meaning(kColours, [word = uprosc(t)](std::string_view its) { return its == word; });
    if (*value >= 1 && *value < 256) return static_cast<int>(*value);
    return {};
}

std::optional<std::string> typ_z_tekstu(std::string_view t) {
    t = support::trim(t);
    if (t.empty()) return {};
    const auto known = meaning(kLinetypes, [word = uprosc(t)](std::string_view its) { return its == word; });
    return known ? std::string(*known) : support::upper(t);
}

std::optional<double> grubosc_z_tekstu(std::string_view t) {
    constexpr double kThickest = 2.11;  // more can only be hundredths
    const auto value = support::readTyped(t);
    if (!value || *value < 0) return {};
    return support::rounded(*value > kThickest ? *value / 100 : *value, 2);
}

std::optional<std::string> oczysc_nazwe(std::string_view t) {
    constexpr std::string_view ZNAKI_ZAKAZANE = "<>/\\\":;?*|,=`";
    std::string name(support::trim(t));
    std::ranges::replace_if(
        name,
        [&](unsigned char c) {
            return c < ' ' || c == 0x7F || ZNAKI_ZAKAZANE.find(static_cast<char>(c)) != ZNAKI_ZAKAZANE.npos;
        },
        '_');
    if (name.empty()) return {};
    return name;
}

}  // namespace orve_layerfile_core
