#include <algorithm>
#include <set>

#include "cells.h"
#include "support/format.h"
#include "support/text.h"

namespace orve_layerfile_core {
namespace {

std::ptrdiff_t cellsWithText(const Row& row) {
    return std::ranges::count_if(row, [](const auto& cell) { return !support::trim(cell).empty(); });
}

// A title above the headings has one cell.
bool endsTitle(const Row& row) { return cellsWithText(row) > 1 || naglowek(row); }

}  // namespace

Standard zinterpretuj(const std::vector<Row>& wiersze) {
    Standard found;
    if (wiersze.empty()) {
        found.notes.emplace_back("plik jest pusty");
        return found;
    }

    static const Columns kUsual{{Field::kName, 0}, {Field::kColour, 1}, {Field::kLinetype, 2}, {Field::kLineweight, 3}};
    const auto headings = std::ranges::find_if(wiersze, &endsTitle);
    const auto named = headings == wiersze.end() ? std::nullopt : naglowek(*headings);
    const auto columns = named.value_or(kUsual);

    std::set<std::string> names;
    for (auto row = named ? headings + 1 : wiersze.begin(); row != wiersze.end(); ++row) {
        if (cellsWithText(*row) == 0) continue;
        const auto cellOf = [&](Field field) {
            const auto column = columns.find(field);
            return column == columns.end() || column->second >= row->size() ? std::string_view()
                                                                            : support::trim((*row)[column->second]);
        };
        const auto note = [&](std::string_view text, auto... quoted) {
            found.notes.push_back(support::fill(text, row - wiersze.begin() + 1, quoted...));
        };

        const auto name = oczysc_nazwe(cellOf(Field::kName));
        if (!name) {
            note("wiersz %d: pusta nazwa warstwy — pomijam");
            continue;
        }
        if (!names.insert(support::lower(*name)).second) {
            note("wiersz %d: warstwa '%s' juz byla wyzej — biore pierwsza", *name);
            continue;
        }
        const auto colour = kolor_z_tekstu(cellOf(Field::kColour));
        if (!colour && !cellOf(Field::kColour).empty())
            note("wiersz %d: nie rozumiem koloru '%s' — zostawiam domyslny", cellOf(Field::kColour));
        const auto lineweight = grubosc_z_tekstu(cellOf(Field::kLineweight));
        if (!lineweight && !cellOf(Field::kLineweight).empty())
            note("wiersz %d: nie rozumiem grubosci '%s' — zostawiam domyslna", cellOf(Field::kLineweight));
        found.warstwy.push_back({.name = *name,
                                 .colour = colour.value_or(7),
                                 .linetype = typ_z_tekstu(cellOf(Field::kLinetype)).value_or("Continuous"),
                                 .lineweight = lineweight});
    }
    if (found.warstwy.empty()) found.notes.emplace_back("nie znalazlem ani jednej warstwy do zalozenia");
    return found;
}

}  // namespace orve_layerfile_core
