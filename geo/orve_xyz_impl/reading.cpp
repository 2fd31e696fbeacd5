#include "reading.h"

#include <algorithm>
#include <limits>

#include "orve_xlsx_core.h"
#include "support/error.h"
#include "support/file.h"
#include "support/text.h"

namespace orve_xyz_impl {
namespace {

constexpr std::string_view kOle = "\xD0\xCF\x11\xE0\xA1\xB1\x1A\xE1";

// The first one counts: a remark can hold the other.
char separatorOf(std::string_view line) {
    const auto first = line.find_first_of(";\t");
    return first == line.npos ? ' ' : line[first];
}

// The columns of a table, as spreadsheets write it: each line has the same number of tabs, and a field may be empty.
// True for the columns in use. Other files line up their columns with several tabs in a row; they have no table, and
// the answer is empty.
std::vector<bool> tableColumns(const std::vector<std::string_view>& lines) {
    std::vector<bool> used;
    for (const auto line : lines) {
        if (separatorOf(line) != '\t') continue;
        const auto pieces = support::split(line, '\t');
        if (used.empty()) used.resize(pieces.size());
        if (used.size() != pieces.size()) return {};
        for (std::size_t i = 0; i < pieces.size(); ++i)
            if (!support::trim(pieces[i]).empty()) used[i] = true;
    }
    return used;
}

std::ptrdiff_t emptyInFront(const Row& row) {
    return std::ranges::find_if(row, [](const auto& tok) { return !tok.empty(); }) - row.begin();
}

// The points of a list often begin further right than its title, in the second column of a sheet. Columns on the left
// that no row with numbers uses are left out.
void leaveOutMargin(std::vector<Row>& wiersze) {
    auto margin = std::numeric_limits<std::ptrdiff_t>::max();
    for (const auto& row : wiersze)
        if (emptyInFront(row) < margin && std::ranges::count_if(row, [](const auto& tok) { return !!num(tok); }) > 1)
            margin = emptyInFront(row);
    for (auto& row : wiersze)
        if (emptyInFront(row) >= margin) row.erase(row.begin(), row.begin() + margin);
}

Row fields(std::string_view line, const std::vector<bool>& table) {
    const char separator = separatorOf(line);
    const auto pieces = separator == ' ' ? support::words(line) : support::split(line, separator);
    Row row;
    for (std::size_t i = 0; i < pieces.size(); ++i) {
        const auto piece = support::trim(pieces[i]);
        // A field that is empty here, but not in other rows, is a missing value.
        const bool isMissing = separator == ';' || (separator == '\t' && !table.empty() && table[i]);
        if (isMissing || !piece.empty()) row.emplace_back(piece);
    }
    while (!row.empty() && row.back().empty()) row.pop_back();
    return row;
}

std::vector<Row> readWorkbook(const std::filesystem::path& path) {
    auto wiersze = orve_xlsx_core::czytaj(path, 1, orve_xlsx_core::Place::kAddress);
    leaveOutMargin(wiersze);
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
    for (const auto line : lines)
        if (auto row = fields(line, table); !row.empty()) wiersze.push_back(std::move(row));
    leaveOutMargin(wiersze);
    return wiersze;
}

std::optional<List> wczytaj(const std::filesystem::path& path) {
    if (orve_xlsx_core::isWorkbook(path)) return List{Kind::kWorkbook, readWorkbook(path), true};
    std::string bytes;
    try {
        bytes = support::readFile(path);
    } catch (const support::OSError&) {
        return {};
    }
    if (bytes.starts_with(kOle)) return List{Kind::kOldWorkbook, {}};
    const auto text = support::plainText(bytes);
    return List{Kind::kText, czytaj_tekst(text), text.find(';') != text.npos || text.find('\t') != text.npos};
}

}  // namespace orve_xyz_impl
