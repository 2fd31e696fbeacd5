#pragma once

#include <cstddef>
#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

#include "support/format.h"

// Workbooks (xlsx): rows of values written as one sheet, and the rows of any workbook read back as texts.
namespace orve_xlsx_core {

using Row = std::vector<support::Value>;
using Texts = std::vector<std::string>;

// Writes a workbook of one sheet, in place of any file of that name. Numbers become numbers that can be summed, yes and
// no become "TAK" and "NIE", nothing an empty cell, and all else text. What programs refuse in a sheet's name is
// replaced. Throws when the workbook could not be written; the former file is then untouched.
void zapisz(const std::filesystem::path& sciezka, const std::vector<Row>& wiersze, std::string_view arkusz = "ORVE");

std::string kolumna(std::size_t i);  // the letters of a column counted from 0: "A", "Z", "AA"

// Turns columns, each with its heading first, into rows; short columns are filled with empty texts.
std::vector<Row> z_kolumn(const std::vector<Row>& kolumny);

enum class Place {
    kKept,     // a cell fills the gap before its column, but never moves back; a row without cells is an empty row
    kAddress,  // a cell stands where its address says or, without one, is left out; only rows with cells count;
               // workbooks that were saved as "Strict Open XML" have rows only here
};

// The rows of a sheet as texts, numbers as the file holds them ("0.35", "1E-3"). Sheets are counted from 1 in the order
// of the names of their parts, where sheet10 comes before sheet2; one that is not there has no rows. Throws for a
// damaged workbook, and for one that unfolds to more than any honest one would.
std::vector<Texts> czytaj(const std::filesystem::path& sciezka, int nr = 1, Place = Place::kKept);

// A number that serves as a name, as the workbook shows it: 1.1 is 1.1000000000000001 in its file.
std::string asShown(std::string cell);

// Whether a file is such a workbook, and no text or other kind of spreadsheet: its content tells, not its name. Throws
// for a damaged archive.
bool isWorkbook(const std::filesystem::path& sciezka);

Texts arkusze(const std::filesystem::path& sciezka);  // the names of the sheets, in the order of their tabs

}  // namespace orve_xlsx_core
