#include <algorithm>
#include <set>

#include "cells.h"
#include "support/format.h"
#include "support/text.h"

namespace orve_layerfile_core {
namespace {

bool isBlank(const Row& row) {
    return std::ranges::all_of(row, [](const auto& cell) { return support::trim(cell).empty(); });
}

}  // namespace

Standard zinterpretuj(const std::vector<Row>& wiersze) {
    Standard found;
    if (wiersze.empty()) {
        found.notes.emplace_back("plik jest pusty");
        return found;
    }

    static const Columns kUsual{{Field::kName, 0}, {Field::kColour, 1}, {Field::kLinetype, 2}, {Field::kLineweight, 3}};
    auto row = std::ranges::find_if_not(wiersze, isBlank);
    const auto named = row == wiersze.end() ? std::nullopt : naglowek(*row);
    const auto columns = named.value_or(kUsual);
    if (named) ++row;

    std::set<std::string> names;
    for (; row != wiersze.end(); ++row) {
        if (isBlank(*row)) continue;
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
