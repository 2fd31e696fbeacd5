#pragma once

#include <cstddef>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "orve_table_core.h"

// How a table is measured and how its texts read, without any drawing.
namespace orve_table_core {

// "Pole [m2]" -> "Pole [m²]", and names as they are: "UTM32N", "Sruba M24".
std::string norm_jedn(std::string_view s);
std::string cellText(const support::Value& komorka);  // as the table shows it

bool liczbowe(std::string_view s);  // a number as people write it: "-3,5", "1 234"
int limitOf(const std::vector<int>& limits, std::size_t kolumna);
// Whether there are rows, as many in each column, and all lengths can be drawn.
bool isComplete(const Table&);

inline constexpr double kRowHeight = 1.8;  // in text heights
struct Layout {
    double charw = 0, inset = 0, row_h = 0;  // width of a character, space beside a text, height of a row
    int n_rows = 0;
    std::vector<double> szer = {}, lewe = {};  // widths and left edges of the columns
    double W = 0, Htab = 0;
};
Layout uklad(const Table&);  // of the table that is drawn as lines and texts

// By how much a block is scaled to fit a cell; nothing when it has no size.
std::optional<double> skala_do_komorki(double szer_blk, double wys_blk, double szer_kom, double wys_kom);

}  // namespace orve_table_core
