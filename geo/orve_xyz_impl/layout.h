#pragma once

#include <cstddef>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "grid.h"

// Which column of a list is what, and its rows as points.
namespace orve_xyz_impl {

using Row = std::vector<std::string>;  // an empty field keeps its place

// A number as lists hold it: "5 800 020,15", "1.5e3".
std::optional<double> num(std::string_view tok);

struct Format {
    bool numer = false;  // the first column is the label of the point
    bool hasHeight = false;

    std::string nazwa() const;                                      // "XY", "NrXY", "XYZ", "NrXYZ"
    std::size_t potrzeba() const { return 2 + numer + hasHeight; }  // columns
};
// What so many columns can only be, once it is known whether the first is a label.
Format format(std::size_t columns, bool numer);

// The number of columns of most rows. Empty fields behind the last column of numbers are none: a workbook has them
// wherever somebody drew borders, below a heading, too. Before it, they are missing heights.
std::size_t liczba_kolumn(const std::vector<Row>& wiersze);

struct Layout {
    std::optional<Format> fmt;  // none: the content does not tell
    std::string opis;           // what was found, for the user
    const Row* example = {};    // the first row that holds numbers
};
Layout wykryj_format(const std::vector<Row>& wiersze, const XyzData&);

struct Point {
    std::string label;  // without a column for it: 1, 2, 3...
    double a, b, z;     // plan coordinates in the order of the file
};
struct Skipped {
    std::size_t nr_wiersza;  // from 1
    std::string powod, tresc;
};
struct Points {
    std::vector<Point> rows;
    std::vector<Skipped> pominiete;
};
// Every row becomes either a point or a refusal with its reason.
Points rozbierz(const std::vector<Row>& wiersze, const Format&);

}  // namespace orve_xyz_impl
