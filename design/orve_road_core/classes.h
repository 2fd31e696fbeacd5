#pragma once

#include "orve_road_core.h"

namespace orve_road_core {

const Klasa& klasaDrogi(std::string_view kod);                      // an unknown code throws
std::span<const Warstwa> layersOr(std::span<const Warstwa> given);  // the usual ones when none are given

}  // namespace orve_road_core
