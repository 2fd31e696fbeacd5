#pragma once

#include <span>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "host/values.h"

// Counts objects of the drawing. What the add-on drew itself as a report, a table or its title, is passed over.
namespace orve_count_impl {

using Handles = std::vector<std::string>;  // "2A": the same after saving and opening

struct Count {
    std::unordered_map<std::string, int> liczniki;
    int pominiete = 0;  // that were looked at and not counted
    Handles uchwyty;    // of those that were counted
};
// `tryb` is the word of a criterion: "warstwa" counts by layer, "blok" the references to each block, all else by type.
Count zlicz(std::span<const host::gds_name> objects, std::string_view tryb);

std::vector<host::gds_name> modelSpaceObjects();         // all that lies there
std::vector<host::gds_name> stillThere(const Handles&);  // those that were not erased

}  // namespace orve_count_impl
