#pragma once

#include "orve_road_core.h"

namespace orve_road_core {

const RoadClass& roadClassOf(std::string_view code);                            // an unknown code throws
std::span<const PavementLayer> layersOr(std::span<const PavementLayer> given);  // the usual ones when none are given

}  // namespace orve_road_core
