#pragma once

#include <cstddef>
#include <map>
#include <optional>
#include <string>
#include <string_view>

#include "orve_layerfile_core.h"

// What single cells mean. No value: the cell is empty, or it makes no sense.
namespace orve_layerfile_core {

std::string uprosc(std::string_view s);  // for comparing: "Grubość linii [mm]" as "grubosclinii"

enum class Field { kName, kColour, kLinetype, kLineweight, kDescription };
using Columns = std::map<Field, std::size_t>;
std::optional<Columns> naglowek(const Row& wiersz);  // where the fields stand, when the row is one of headings

std::optional<int> kolor_z_tekstu(std::string_view t);
std::optional<std::string> typ_z_tekstu(std::string_view t);
std::optional<double> grubosc_z_tekstu(std::string_view t);
std::optional<std::string> oczysc_nazwe(std::string_view t);

}  // namespace orve_layerfile_core
