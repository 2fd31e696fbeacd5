#include "reading.h"

#include <algorithm>
#include <limits>

#include "orve_xlsx_core.h"
#include "support/error.h"
#include "support/file.h"
#include "support/text.h"

namespace orve_xyz_impl {
namespace {

constexpr std::string_view kZip = "PK\x03\x04", kOle = "\xD0\xCF\x11\xE0\xA1\xB1\x1A\xE1";

// Between semicolons an empty field is a missing value; tabs also stand in number, to line up columns.
Row fields(std::string_view line) {
    if (line.find_first_of(";\t") == line.npos) {
        const auto words = support::words(line);
        return {words.begin(), words.end()};
    }
    Row row;
    for (const auto field : support::split(line, ';')) {
        const auto before = row.size();
        for (const auto piece : support::split(field, '\t'))
            if (const auto tok = support::trim(piece); !tok.empty()) row.emplace_back(tok);
        if (row.size() == before) row.emplace_back();
    }
    while (!row.empty() && row.back().empty()) row.pop_back();
    return row;
}

// Tables often begin further right than their sheet. Columns in front that no row with numbers uses are left out.
std::vector<Row> withoutMargin(std::vector<Row> wiersze) {
    const auto emptyInFront = [](const Row& row) {
        return std::ranges::find_if(row, [](const auto& tok) { return !tok.empty(); }) - row.begin();
    };
    auto margin = std::numeric_limits<std::ptrdiff_t>::max();
    for (const auto& row : wiersze)
        if (std::ranges::count_if(row, [](const auto& tok) { return num(tok).has_value(); }) > 1)
            margin = std::min(margin, emptyInFront(row));
    for (auto& row : wiersze)
        if (emptyInFront(row) >= margin) row.erase(row.begin(), row.begin() + margin);
    return wiersze;
}

}  // namespace

std::vector<Row> czytaj_tekst(std::string_view text) {
    std::vector<Row> wiersze;
    for (auto line : support::lines(text)) {
        line = support::trim(line);
        if (line.starts_with('#') || line.starts_with("//")) continue;
        if (auto row = fields(line); !row.empty()) wiersze.push_back(std::move(row));
    }
    return withoutMargin(std::move(wiersze));
}

std::optional<List> wczytaj(const std::filesystem::path& path) {
    std::string bytes;
    try {
        bytes = support::readFile(path);
    } catch (const support::OSError&) {
        return {};
    }
    if (bytes.starts_with(kZip)) {
        auto wiersze = orve_xlsx_core::czytaj(path, 1, orve_xlsx_core::Place::kAddress);
        return List{Kind::kWorkbook, withoutMargin(std::move(wiersze))};
    }
    if (bytes.starts_with(kOle)) return List{Kind::kOldWorkbook, {}};
    return List{Kind::kText, czytaj_tekst(support::decoded(bytes))};
}

}  // namespace orve_xyz_impl
