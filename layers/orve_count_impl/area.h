#pragma once

#include <optional>
#include <string>

#include "counting.h"

namespace orve_count_impl {

// Shows in model space what was counted: a frame round these objects with a letter above it, both on a layer that is
// never plotted. `h` is the text height of the table. Gives the letter, the first that no other frame has; nothing when
// there is no extent, or the drawing refuses.
std::optional<std::string> rysuj_obwiednie(const Handles& uchwyty, double h);

}  // namespace orve_count_impl
