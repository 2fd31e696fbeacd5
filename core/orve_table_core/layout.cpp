#include "layout.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <limits>

#include "host/table.h"
#include "support/text.h"

namespace orve_table_core {

namespace {

bool isLetter(char32_t c) { return support::isLetterOrDigit(c) && !support::isDigit(c); }

// Whether these letters and the digit behind them are a square or cubic unit, and no part of a name.
bool isUnit(std::string_view letters, std::string_view behind) {
    static constexpr std::array<std::string_view, 6> kLengths{"m", "mm", "cm", "dm", "km", "M"};
    if (std::ranges::find(kLengths, letters) == kLengths.end()) return false;
    if (behind.empty()) return true;
    const auto next = support::takeCharacter(behind);
    return !support::isDigit(next) && !(letters == "M" && isLetter(next));
}

double within(double characters, int least, int most) {
    if (least != 0) characters = std::max<double>(characters, least);
    if (most != 0) characters = std::min<double>(characters, most);
    return characters;
}

double longest(const Column& column, auto length) {
    double result = 0;
    for (const auto& cell : column) result = std::max(result, static_cast<double>(length(cellText(cell))));
    return result;
}

}  // namespace

std::string norm_jedn(std::string_view s) {
    std::string result;
    std::size_t word = 0;  // where the letters before this character begin
    for (auto rest = s; !rest.empty();) {
        const auto at = s.size() - rest.size();
        const auto c = support::takeCharacter(rest);
        const auto next = s.size() - rest.size();
        if ((c == '2' || c == '3') && isUnit(s.substr(word, at - word), rest))
            result += c == '2' ? "²" : "³";
        else
            result += s.substr(at, next - at);
        if (!isLetter(c)) word = next;
    }
    return result;
}

std::string cellText(const support::Value& komorka) {
    const bool empty = std::holds_alternative<std::monostate>(komorka.get());
    return empty ? "" : norm_jedn(support::shown(komorka));
}

double wcell(std::string_view s) {
    double length = 0;
    while (!s.empty()) length += support::isUpper(support::takeCharacter(s)) ? 1.4 : 1.0;
    return length;
}

// The pattern ^\s*-?[\d ]+([.,]\d+)?\s*$ in one pass: where the text is within it, since a blank fits several places.
bool liczbowe(std::string_view s) {
    bool before = true, sign = false, whole = false, point = false, decimals = false, behind = false;
    while (!s.empty()) {
        const auto c = support::takeCharacter(s);
        const bool space = support::isSpace(c), digit = support::isDigit(c);
        behind = space && (whole || decimals || behind);
        decimals = digit && (point || decimals);
        point = (c == '.' || c == ',') && whole;
        whole = (digit || c == ' ') && (before || sign || whole);
        sign = c == '-' && before;
        before = space && before;
    }
    return whole || decimals || behind;
}

int limitOf(const std::vector<int>& limits, std::size_t kolumna) {
    return kolumna < limits.size() ? limits[kolumna] : 0;
}

bool isComplete(const Table& table) {
    const auto& kolumny = table.kolumny;
    const auto isLength = [](double length) { return length > 0 && length < host::kLongest; };
    return isLength(table.h) && std::ranges::all_of(table.szer_kol, isLength) && !kolumny.empty() &&
           !kolumny.front().empty() &&
           std::ranges::all_of(kolumny, [&](auto& column) { return column.size() == kolumny.front().size(); });
}

Layout uklad(const Table& table) {
    const auto& kolumny = table.kolumny;
    Layout u{.charw = 0.95 * table.h, .inset = 0.6 * table.h, .row_h = kRowHeight * table.h};
    if (kolumny.empty() || kolumny.front().empty()) return u;

    u.n_rows = static_cast<int>(kolumny.front().size());
    u.Htab = u.n_rows * u.row_h;
    const bool given = table.szer_kol.size() == kolumny.size();
    for (std::size_t j = 0; j < kolumny.size(); ++j) {
        const double characters =
            within(longest(kolumny[j], support::length), limitOf(table.min_znaki, j), limitOf(table.max_znaki, j));
        u.szer.push_back(given ? table.szer_kol[j] : characters * u.charw + 2 * u.inset);
        u.lewe.push_back(u.W);
        u.W += u.szer.back();
    }
    return u;
}

double szerokosc_kolumny(const Column& wartosci, double h, int min_znakow, int max_znakow) {
    constexpr double kLongest = 42;  // what is longer takes several lines
    const double length = wartosci.empty() ? 1 : longest(wartosci, wcell);
    return (std::min(within(length, min_znakow, max_znakow), kLongest) + 2.5) * h;
}

std::optional<double> skala_do_komorki(double szer_blk, double wys_blk, double szer_kom, double wys_kom) {
    constexpr double kShare = 0.8, kNothing = 1e-9;
    double scale = std::numeric_limits<double>::infinity();
    if (std::abs(szer_blk) > kNothing) scale = std::min(scale, szer_kom * kShare / std::abs(szer_blk));
    if (std::abs(wys_blk) > kNothing) scale = std::min(scale, wys_kom * kShare / std::abs(wys_blk));
    if (!(scale > 0) || std::isinf(scale)) return {};
    return scale;
}

}  // namespace orve_table_core
