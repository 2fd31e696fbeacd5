#pragma once

#include <cstddef>
#include <filesystem>
#include <string>
#include <vector>

// An order of layers is a list of their names: the first is drawn on top of all others.
namespace orve_draworder_impl {

using Layers = std::vector<std::string>;

void sortuj(Layers& kolej);  // A to Z, whatever the letter case

struct RestoredOrder {
    Layers kolej;
    std::size_t pominiete = 0;  // saved layers that the drawing does not have
};
// The layers of the drawing in the saved order, and below them those that were not saved, in their present one.
RestoredOrder odtworz(const Layers& kolej, const Layers& savedOrder);

// An order in a file of its own, for other drawings. Both throw when that fails; the old file then stays as it was.
void writeLayout(const std::filesystem::path&, const Layers& kolej);
Layers readLayout(const std::filesystem::path&);

}  // namespace orve_draworder_impl
