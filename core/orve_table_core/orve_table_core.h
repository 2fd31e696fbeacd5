#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "host/database.h"
#include "orve_cad_core.h"

// Tables of results in model space, which can be refreshed where they stand.
namespace orve_table_core {

using orve_cad_core::Columns;  // as for a workbook; each begins with its heading, and all have the same length
using Column = Columns::value_type;

// Lengths are in drawing units. A list that is shorter than the table says nothing about the rest.
struct Table {
    std::string tytul = {};  // a text of its own above the table
    Columns kolumny;
    double h;  // text height; all else is in proportion

    std::vector<int> min_znaki = {}, max_znaki = {};  // the least and greatest width of each column in characters, or 0
    std::vector<double> szer_kol = {};                // widths of all columns, whatever their texts; not with `bloki`

    // Of each row below the headings:
    std::vector<std::string> bloki = {};       // the name of a block to show small on its left, or ""
    std::vector<host::GcCmColor> kolory = {};  // that of its texts

    bool tylko_natywna = false;  // a native table or none
};

struct Drawn {
    bool ok = false;  // whether there is a table now
    std::optional<host::GcDbObjectId> table = {}, title = {};
    explicit operator bool() const { return ok; }
};
// Draws a native table with its upper left corner at `corner`. When the drawing refuses the table, lines and texts take
// its place, without blocks and colours; these have no ids, and cannot be refreshed.
Drawn rysuj_tabele(host::GcGePoint2d corner, const Table&);

// Writes new contents into a native table, which may have other rows, but not other columns. It stays where the user
// has put it, and so does its title. False: the table is as it was, since its layer is locked, say.
bool aktualizuj_tabele(host::GcDbObjectId oid, const Table&);

// The width that a native table gives to a column; the limits are those of Table.
double szerokosc_kolumny(const Column& wartosci, double h, int min_znakow = 0, int max_znakow = 0);
double wcell(std::string_view s);  // the length of a text, where capitals count for more

// The other form of a native table: its title is its first row, so that both move as one.
bool rysuj_tabele_obiekt(host::GcGePoint2d corner, const Table&);

extern bool PREFER_NATIVE;  // off: all tables are lines and texts

}  // namespace orve_table_core
