#include "layout.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "orve_texts.h"
#include "support/format.h"
#include "support/number.h"
#include "support/text.h"

namespace orve_xyz_impl {
namespace {

using orve_texts::T;
using support::fill;

using Rows = std::vector<const Row*>;

bool czy_liczba(const Row& row, std::size_t i) { return i < row.size() && num(row[i]); }

// Of a point, whether a label stands before them or not.
bool hasCoordinates(const Row& row) { return czy_liczba(row, 1) && (czy_liczba(row, 0) || czy_liczba(row, 2)); }

std::vector<Pair> pary(const Rows& dane, std::size_t i, std::size_t j) {
    std::vector<Pair> found;
    for (const Row* row : dane) {
        if (row->size() <= std::max(i, j)) continue;
        const auto a = num((*row)[i]), b = num((*row)[j]);
        if (a && b) found.push_back({*a, *b});
    }
    return found;
}

bool whole(double value) { return std::abs(value - std::nearbyint(value)) < 1e-9; }

// Whole numbers that rise from row to row, beside a column that spreads further: 1, 2, 3, 5...
bool looksLikeNumbering(const std::vector<Pair>& pary) {
    if (pary.size() < 3) return false;
    if (!std::ranges::all_of(pary, whole, &Pair::a)) return false;
    if (std::ranges::adjacent_find(pary, std::ranges::greater_equal(), &Pair::a) != pary.end()) return false;
    const double spread = std::ranges::max(pary, {}, &Pair::b).b - std::ranges::min(pary, {}, &Pair::b).b;
    return spread > 1e-6 && pary.back().a - pary.front().a < spread;
}

// Whether the first column holds labels of points; nothing when only the user can know.
std::optional<bool> pierwsza_to_numer(const Rows& dane, const XyzData& grids) {
    const auto fromFirst = pary(dane, 0, 1), fromSecond = pary(dane, 1, 2);
    const bool firstFits = !wykryj_uklad(fromFirst, grids).empty();
    const bool secondFits = !wykryj_uklad(fromSecond, grids).empty();
    if (firstFits != secondFits) return secondFits;
    const bool hasWords = fromFirst.size() < dane.size();
    return hasWords || looksLikeNumbering(fromFirst) ? std::optional(true) : std::nullopt;
}

std::string opis(std::size_t columns, bool numer) {
    if (columns == 2) return std::string(T("xyz.fmt_2kol"));
    if (columns == 3) return std::string(T(numer ? "xyz.fmt_3_nrxy" : "xyz.fmt_3_xyz"));
    return fill(T(numer ? "xyz.fmt_n_nrxyz" : "xyz.fmt_n_xyz"), columns);
}

}  // namespace

std::optional<double> num(std::string_view tok) {
    std::string text;
    while (!tok.empty()) {
        if (tok.starts_with(' ')) {
            tok.remove_prefix(1);
        } else if (tok.starts_with("\u00A0")) {
            tok.remove_prefix(2);
        } else {
            text += tok.front() == ',' ? '.' : tok.front();
            tok.remove_prefix(1);
        }
    }
    return support::readReal(text);
}

std::string Format::nazwa() const { return std::string(numer ? "Nr" : "") + (hasHeight ? "XYZ" : "XY"); }

Format format(std::size_t columns, bool numer) {
    if (columns == 2) return {};
    return {.numer = numer, .hasHeight = columns != 3 || !numer};
}

std::size_t liczba_kolumn(const std::vector<Row>& wiersze) {
    std::size_t withNumbers = 1;
    for (const auto& row : wiersze)
        while (czy_liczba(row, withNumbers) && hasCoordinates(row)) ++withNumbers;

    std::map<std::size_t, std::size_t> lengths;
    for (const auto& row : wiersze) {
        const auto last = std::find_if(row.rbegin(), row.rend(), [](const auto& tok) { return !tok.empty(); });
        const auto filled = static_cast<std::size_t>(row.rend() - last);
        ++lengths[std::max(filled, std::min(row.size(), withNumbers))];
    }
    // Of lengths that are equally frequent the larger one.
    const auto most = std::max_element(lengths.begin(), lengths.end(),
                                       [](const auto& a, const auto& b) { return a.second <= b.second; });
    return most == lengths.end() ? 0 : most->first;
}

Layout wykryj_format(const std::vector<Row>& wiersze, const XyzData& grids) {
    const std::size_t n = liczba_kolumn(wiersze);
    if (n < 2) return {.opis = std::string(T("xyz.fmt_mniej_2"))};
    Rows dane;
    for (const auto& row : wiersze)
        if (row.size() >= n && hasCoordinates(row)) dane.push_back(&row);
    if (dane.empty()) return {.opis = std::string(T("xyz.fmt_brak_danych"))};
    const auto numer = n == 2 ? false : pierwsza_to_numer(dane, grids);
    if (!numer) return {{}, fill(T("xyz.fmt_niejasny"), n), dane.front()};
    return {format(n, *numer), opis(n, *numer), dane.front()};
}

Points rozbierz(const std::vector<Row>& wiersze, const Format& fmt) {
    const auto tooFewColumns = T("xyz.pow_za_malo_kolumn"), heading = T("xyz.pow_naglowek");
    // Instruments write "NaN" where they could not measure.
    const auto finite = [](const std::string& tok) {
        const auto value = num(tok);
        return value && std::isfinite(*value) ? value : std::nullopt;
    };
    Points result;
    for (std::size_t i = 0; i < wiersze.size(); ++i) {
        const auto& row = wiersze[i];
        const auto skip = [&](std::string powod) {
            result.pominiete.push_back(
                {i + 1, std::move(powod), std::string(support::cut(support::join(row, " "), 40))});
        };
        if (row.size() < fmt.potrzeba()) {
            skip(fill(tooFewColumns, row.size(), fmt.potrzeba()));
            continue;
        }
        const auto a = finite(row[fmt.numer]), b = finite(row[fmt.numer + 1]);
        const auto z = fmt.hasHeight ? finite(row[fmt.numer + 2]) : 0;
        if (a && b && z)
            result.rows.push_back({fmt.numer ? row[0] : std::to_string(result.rows.size() + 1), *a, *b, *z});
        else
            skip(std::string(heading));
    }
    return result;
}

}  // namespace orve_xyz_impl
