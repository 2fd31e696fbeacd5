#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <vector>

// A client's layer standard, from a workbook or a text file, as it comes: headings in four languages, colours as words,
// lineweights with a comma or in hundredths.
namespace orve_layerfile_core {

using Row = std::vector<std::string>;

// The rows of a file, whose content tells what it is: a workbook, or text with semicolons, commas or tabs. Throws when
// it cannot be read or is neither.
std::vector<Row> czytaj_plik(const std::filesystem::path& sciezka);

struct Layer {
    std::string name;  // one that a drawing accepts, and that no other layer of the standard has
    int colour = 7;
    std::string linetype = "Continuous";
    std::optional<double> lineweight = {};  // mm; none: the drawing's default
    bool operator==(const Layer&) const = default;
};

struct Standard {
    std::vector<Layer> warstwy;
    std::vector<std::string> notes;  // what could not be understood, and always something when there is no layer
};
Standard zinterpretuj(const std::vector<Row>& wiersze);

}  // namespace orve_layerfile_core
