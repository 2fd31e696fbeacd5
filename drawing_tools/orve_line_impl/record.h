#pragma once

#include <optional>
#include <string>

#include "inputs.h"

namespace orve_line_impl {

// Adds the linetype to the drawing, under the wanted name or, when that is taken, the next free one; gives that name.
// Nothing when the drawing refuses. The user is told why, and of a text style that others may not have.
std::optional<std::string> utworz_rodzaj(const LinetypeSpec&);

}  // namespace orve_line_impl
