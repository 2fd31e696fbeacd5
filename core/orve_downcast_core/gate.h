#pragma once

#include <optional>

#include "host/values.h"

namespace orve_downcast_core {

// What is known of the build of the program, in one run of it.
struct Gate {
    std::optional<std::optional<int>> build = {};  // nothing: not asked yet
};
inline Gate& gate() { return host::thisRun<Gate>(); }

}  // namespace orve_downcast_core
