#include <algorithm>

#include "orve_layerfile_core.h"
#include "orve_xlsx_core.h"
#include "support/file.h"
#include "support/text.h"

namespace orve_layerfile_core {
namespace {

constexpr std::size_t kLargestText = 16 << 20;

std::vector<std::string_view> linesWithText(std::string_view text) {
    constexpr std::u32string_view kEnds = U"\n\r\v\f\x1C\x1D\x1E\x85\u2028\u2029";
    std::vector<std::string_view> lines;
    const auto add = [&](std::string_view line) {
        if (!support::trim(line).empty()) lines.push_back(line);
    };
    for (auto rest = text; !rest.empty();) {
        const auto end = text.size() - rest.size();
        if (kEnds.find(support::takeCharacter(rest)) == kEnds.npos) continue;
        add(text.substr(0, end));
        text = rest;
    }
    add(text);
    return lines;
}

// The separator that the first line holds most often. Where that line holds none, each line is one cell.
char separatorOf(std::string_view line) {
    const auto count = [&](char c) { return std::ranges::count(line, c); };
    const char separator = std::ranges::max(std::string_view(";,\t"), {}, count);
    return count(separator) ? separator : '\n';
}

Row cells(std::string_view line, char separator) {
    Row row;
    for (const auto cell : support::split(line, separator)) row.emplace_back(support::unquoted(support::trim(cell)));
    return row;
}

}  // namespace

std::vector<Row> czytaj_plik(const std::filesystem::path& sciezka) {
    if (orve_xlsx_core::isWorkbook(sciezka)) {
        auto rows = orve_xlsx_core::czytaj(sciezka);
        for (auto& row : rows)
            for (auto& cell : row) cell = orve_xlsx_core::asShown(std::move(cell));
        return rows;
    }

    const auto text = support::plainText(support::readFile(sciezka, kLargestText));
    const auto lines = linesWithText(text);
    std::vector<Row> rows;
    if (lines.empty()) return rows;
    const char separator = separatorOf(lines.front());
    for (const auto line : lines) rows.push_back(cells(line, separator));
    return rows;
}

}  // namespace orve_layerfile_core
