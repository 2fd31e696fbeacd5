#pragma once

#include <set>
#include <string>

namespace orve_cad_core {

// Layers that could not be made and of which the user has been told: commands ask for a layer again with every object.
std::set<std::string>& reportedLayers();
bool powiedz_o_warstwie(const std::string& nazwa);  // whether it was the first time

}  // namespace orve_cad_core
