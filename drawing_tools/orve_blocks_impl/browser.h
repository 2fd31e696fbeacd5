#pragma once

#include <cstddef>
#include <optional>
#include <string>
#include <vector>

#include "orve_cad_core.h"

namespace orve_blocks_impl {

// What the browser lists and where the user is in it. A zoom has to wait until the command has ended, so the window
// closes for each, and opens again with this.
struct BrowserState {
    std::vector<orve_cad_core::BlockUse> dane = {};  // empty: nothing is waiting
    std::optional<std::size_t> typ = {};             // the chosen block
    std::optional<std::size_t> idx = {};             // the one reference that is shown; none: all of the block
    std::string szukaj = {};
};

// Shows the window until the user closes it, or goes on to a zoom or a count. Throws NoDisplay when it cannot be shown.
void browse(BrowserState state);

}  // namespace orve_blocks_impl
