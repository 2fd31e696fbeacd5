#pragma once

#include <filesystem>
#include <optional>
#include <string_view>
#include <vector>

#include "layout.h"

// The rows of a list of points, from whatever kind of file: its content counts, not the ending of its name.
namespace orve_xyz_impl {

enum class Kind { kText, kWorkbook, kOldWorkbook };

struct List {
    Kind typ;
    std::vector<Row> wiersze;  // none of an old workbook, which cannot be read
};
std::optional<List> wczytaj(const std::filesystem::path&);  // nothing: no such file. Throws for a damaged workbook

// Fields are separated by semicolons and tabs, else by blanks; lines that begin with "#" or "//" are comments.
std::vector<Row> czytaj_tekst(std::string_view text);

}  // namespace orve_xyz_impl
