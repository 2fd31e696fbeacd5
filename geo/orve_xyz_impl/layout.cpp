#include "layout.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <regex>
#include <set>
#include <span>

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

// When a point was measured: "10:30:01", "12.05.2024", "2024-05-12 10:30". It differs from row to row as labels do.
bool isMoment(const std::string& tok) {
    static const std::regex moment(R"(\d{1,2}(:\d\d|([./-])\d{1,2}\2(19|20)\d\d)|(19|20)\d\d([./-])\d{1,2}\5\d)");
    return std::regex_search(tok, moment, std::regex_constants::match_continuous);
}

// Whole numbers that rise from row to row, beside a column that spreads further: 1, 2, 3, 5...
bool looksLikeNumbering(const std::vector<Pair>& pary) {
    if (pary.size() < 3) return false;
    if (!std::ranges::all_of(pary, whole, &Pair::a)) return false;
    if (std::ranges::adjacent_find(pary, std::ranges::greater_equal(), &Pair::a) != pary.end()) return false;
    const auto [low, high] = std::ranges::minmax(pary, {}, &Pair::b);
    const double spread = high.b - low.b;
    return spread > 1e-6 && pary.back().a - pary.front().a < spread;
}

// Whether the first column holds labels of points; nothing when only the user can know.
std::optional<bool> pierwsza_to_numer(const Rows& dane, const XyzData& grids) {
    const auto fromFirst = pary(dane, 0, 1), fromSecond = pary(dane, 1, 2);
    const bool firstFits = !wykryj_uklad(fromFirst, grids).empty();
    const bool secondFits = !wykryj_uklad(fromSecond, grids).empty();
    if (firstFits != secondFits) return secondFits;
    if (fromFirst.size() == dane.size()) return looksLikeNumbering(fromFirst) ? std::optional(true) : std::nullopt;
    // A word makes the first column one of labels, unless the word stands among coordinates: then somebody has mistyped
    // one.
    const auto fractions = std::ranges::count_if(fromFirst, [](const Pair& p) { return !whole(p.a); });
    return 2 * fractions > std::ssize(dane) ? std::nullopt : std::optional(true);
}

// Whether the first column behind the coordinates can hold heights. Some lists have a code there and no further number,
// and tables of plots the length of the side from each corner to the next. Points on level ground may lie as far apart
// as they are high, but then the same number follows itself.
bool hasHeights(const Rows& dane, std::size_t i) {
    const auto hasNumber = [i](const Row* row) { return std::any_of(row->begin() + i, row->end(), num); };
    if (std::ranges::none_of(dane, hasNumber)) return false;
    const auto value = [&](std::size_t row, std::size_t column) { return num((*dane[row])[column]).value_or(NAN); };
    std::size_t sides = 0;
    for (std::size_t row = 1; row < dane.size(); ++row) {
        const double a = value(row, i - 2) - value(row - 1, i - 2), b = value(row, i - 1) - value(row - 1, i - 1);
        const double side = value(row - 1, i);
        if (std::abs(std::hypot(a, b) - side) < 0.02 && side != value(row, i)) ++sides;
    }
    return 2 * sides <= dane.size();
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
    std::map<std::size_t, std::size_t> lengths;
    for (const auto& row : wiersze) {
        const auto last = std::find_if(row.rbegin(), row.rend(), [](const auto& tok) { return !tok.empty(); });
        const auto filled = static_cast<std::size_t>(row.rend() - last);
        if (filled > 1 || row.size() == 1) ++lengths[filled];
    }
    // Of lengths that are equally frequent the larger one.
    const auto most = std::max_element(lengths.begin(), lengths.end(),
                                       [](const auto& a, const auto& b) { return a.second <= b.second; });
    return most == lengths.end() ? 0 : most->first;
}

void leaveOutExtraColumns(std::vector<Row>& wiersze, const XyzData& grids) {
    constexpr std::size_t kEnough = 1000, kMost = 3;
    Rows begin;
    for (const auto& row : std::span(wiersze).first(std::min(wiersze.size(), kEnough))) begin.push_back(&row);
    std::size_t before = 0;  // the coordinates
    while (before <= kMost && wykryj_uklad(pary(begin, before, before + 1), grids).empty()) ++before;
    if (before < 2 || before > kMost) return;
    std::erase_if(begin, [&](const Row* row) { return !czy_liczba(*row, before) || !czy_liczba(*row, before + 1); });

    // Labels hold digits and differ, codes are repeated. In a short list codes differ, too: then only a first column
    // that counts 1, 2, 3... is no label. Fractions are measured, unless short ones such as 1.1 are all that stands
    // beside such a count.
    const auto most = [&](std::ptrdiff_t count) { return 2 * count > std::ssize(begin); };
    std::ptrdiff_t running = 0;
    for (const auto* row : begin) running += num((*row)[0]) == running + 1;
    const bool counts = most(running), fractionsToo = counts && before == 2;
    const auto isLabel = [&](const std::string& tok) {
        const auto value = num(tok);
        if (!value) return tok.find_first_of("0123456789") != std::string::npos && !isMoment(tok);
        return whole(*value) || (fractionsToo && whole(*value * 1000));
    };
    const auto holdsLabels = [&](std::size_t i) {
        std::set<std::string_view> labels;
        for (const auto* row : begin)
            if (isLabel((*row)[i])) labels.insert((*row)[i]);
        return most(std::ssize(labels));
    };
    std::size_t label = counts ? 1 : 0;
    while (label < before && !holdsLabels(label)) ++label;
    if (label == before) label = 0;
    for (auto& row : wiersze) {
        if (row.size() < before + 2) continue;
        std::swap(row[0], row[label]);
        row.erase(row.begin() + 1, row.begin() + static_cast<std::ptrdiff_t>(before));
    }
}

Layout wykryj_format(const std::vector<Row>& wiersze, const XyzData& grids, bool hasKnownColumns) {
    std::size_t n = liczba_kolumn(wiersze);
    if (n < 2) return {.opis = std::string(T("xyz.fmt_mniej_2"))};
    Rows dane;
    for (const auto& row : wiersze)
        if (row.size() >= n && czy_liczba(row, 1) && (czy_liczba(row, 0) || czy_liczba(row, 2))) dane.push_back(&row);
    if (dane.empty()) return {.opis = std::string(T("xyz.fmt_brak_danych"))};
    const auto numer = n == 2 ? false : pierwsza_to_numer(dane, grids);
    if (!numer) return {{}, fill(T("xyz.fmt_niejasny"), n), dane.front()};
    auto fmt = format(n, *numer);
    const auto givesHeight = [&](const Row* row) { return czy_liczba(*row, fmt.potrzeba()); };
    fmt.hasFewHeights = hasKnownColumns && !fmt.hasHeight && std::ranges::any_of(dane, givesHeight);
    if (fmt.hasHeight && !hasHeights(dane, fmt.potrzeba() - 1)) {
        n = fmt.potrzeba() - 1;
        fmt = format(n, *numer);
    }
    return {fmt, opis(n, *numer), dane.front()};
}

namespace {

// The coordinates of each row that has them. Instruments write "NaN" where they could not measure.
std::vector<std::optional<Point>> punkty(const std::vector<Row>& wiersze, const Format& fmt) {
    const auto finite = [](const Row& row, std::size_t i) {
        const auto value = i < row.size() ? num(row[i]) : std::nullopt;
        return value && std::isfinite(*value) ? value : std::nullopt;
    };
    std::vector<std::optional<Point>> found;
    found.reserve(wiersze.size());
    for (const auto& row : wiersze) {
        const auto a = finite(row, fmt.numer), b = finite(row, fmt.numer + 1);
        auto z = fmt.hasHeight || fmt.hasFewHeights ? finite(row, fmt.numer + 2) : 0;
        if (fmt.hasFewHeights) z = z.value_or(0);
        found.push_back(a && b && z ? std::optional(Point{fmt.numer ? row[0] : "", *a, *b, *z}) : std::nullopt);
    }
    return found;
}

// Takes back those that lie nowhere in the country, when the others do.
void leaveOutStrays(std::vector<std::optional<Point>>& punkty, const XyzData& grids) {
    std::vector<Pair> pary;
    for (const auto& point : punkty)
        if (point) pary.push_back({point->a, point->b});
    const auto stray = strays(pary, grids);
    for (auto next = stray.begin(); auto& point : punkty)
        if (point && *next++) point.reset();
}

}  // namespace

Points rozbierz(const std::vector<Row>& wiersze, const Format& fmt, const XyzData& grids) {
    const auto tooFewColumns = T("xyz.pow_za_malo_kolumn"), heading = T("xyz.pow_naglowek");
    auto found = punkty(wiersze, fmt);
    leaveOutStrays(found, grids);

    Points result;
    for (std::size_t i = 0; i < wiersze.size(); ++i) {
        const auto& row = wiersze[i];
        if (found[i]) {
            auto& point = result.rows.emplace_back(std::move(*found[i]));
            if (!fmt.numer) point.label = std::to_string(result.rows.size());
            continue;
        }
        const bool isShort = row.size() < fmt.potrzeba();
        result.pominiete.push_back({i + 1,
                                    isShort ? fill(tooFewColumns, row.size(), fmt.potrzeba()) : std::string(heading),
                                    std::string(support::cut(support::join(row, " "), 40))});
    }
    return result;
}

}  // namespace orve_xyz_impl
