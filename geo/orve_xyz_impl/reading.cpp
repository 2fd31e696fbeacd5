#include "reading.h"

#include <algorithm>
#include <limits>

#include "orve_xlsx_core.h"
#include "support/error.h"
#include "support/file.h"
#include "support/number.h"
#include "support/text.h"

namespace orve_xyz_impl {
namespace {

constexpr std::string_view kZip = "PK\x03\x04", kOle = "\xD0\xCF\x11\xE0\xA1\xB1\x1A\xE1";

bool betweenTabs(std::string_view line) { return line.find('\t') != line.npos && line.find(';') == line.npos; }

// The columns of a table, as spreadsheets write it: each line has the same number of tabs, and a field may be empty.
// True for those in use. Elsewhere tabs also stand in number, to line up columns, and there is none.
std::vector<bool> tableColumns(const std::vector<std::string_view>& lines) {
    std::vector<bool> used;
    for (const auto line : lines) {
        if (!betweenTabs(line)) continue;
        const auto pieces = support::split(line, '\t');
        if (used.empty()) used.resize(pieces.size());
        if (used.size() != pieces.size()) return {};
        for (std::size_t i = 0; i < pieces.size(); ++i)
            if (!support::trim(pieces[i]).empty()) used[i] = true;
    }
    return used;
}

Row fields(std::string_view line, const std::vector<bool>& table) {
    const bool semicolons = line.find(';') != line.npos, tabs = betweenTabs(line);
    const auto pieces = semicolons ? support::split(line, ';')
                        : tabs     ? support::split(line, '\t')
                                   : support::words(line);
    Row row;
    for (std::size_t i = 0; i < pieces.size(); ++i) {
        const auto piece = support::trim(pieces[i]);
        // A field that is empty here, but not in other rows, is a missing value.
        if (semicolons || !piece.empty() || (tabs && !table.empty() && table[i])) row.emplace_back(piece);
    }
    while (!row.empty() && row.back().empty()) row.pop_back();
    return row;
}

std::vector<Row> czytaj_skoroszyt(const std::filesystem::path& path) {
    auto wiersze = orve_xlsx_core::czytaj(path, 1, orve_xlsx_core::Place::kAddress);
    // The point that a workbook shows as 1.1 is 1.1000000000000001 in its file.
    for (auto& row : wiersze)
        if (auto& first = row.front(); first.size() > 16 && first.find('.') != first.npos)
            if (const auto value = support::readReal(first)) first = support::general(*value, 15);
    return wiersze;
}

}  // namespace

std::vector<Row> czytaj_tekst(std::string_view text) {
    auto lines = support::lines(text);
    std::erase_if(lines, [](auto line) {
        line = support::trim(line);
        return line.starts_with('#') || line.starts_with("//");
    });
    const auto table = tableColumns(lines);
    std::vector<Row> wiersze;
    std::size_t margin = std::numeric_limits<std::size_t>::max();  // columns on the left that no row uses
    for (const auto line : lines) {
        auto row = fields(line, table);
        if (row.empty()) continue;
        if (line.find_first_of(";\t") != line.npos) {
            const auto first = std::ranges::find_if(row, [](const auto& tok) { return !tok.empty(); });
            margin = std::min<std::size_t>(margin, first - row.begin());
        }
        wiersze.push_back(std::move(row));
    }
    for (auto& row : wiersze)
        if (row.front().empty()) row.erase(row.begin(), row.begin() + margin);
    return wiersze;
}

std::optional<List> wczytaj(const std::filesystem::path& path) {
    std::string bytes;
    try {
        bytes = support::readFile(path);
    } catch (const support::OSError&) {
        return {};
    }
    if (bytes.starts_with(kZip) && orve_xlsx_core::isWorkbook(path))
        return List{Kind::kWorkbook, czytaj_skoroszyt(path)};
    if (bytes.starts_with(kOle)) return List{Kind::kOldWorkbook, {}};
    return List{Kind::kText, czytaj_tekst(support::plainText(bytes))};
}

}  // namespace orve_xyz_impl
