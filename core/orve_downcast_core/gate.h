#pragma once

#include <optional>
#include <string_view>

#include "host/values.h"

namespace orve_downcast_core {

inline constexpr std::string_view kModule = "orve_downcast_core";  // in the log

// What is known, and was told, in one run of the program.
struct Gate {
    std::optional<std::optional<int>> build = {};  // nothing: not asked yet
    bool told = false;
};
inline Gate& gate() { return host::thisRun<Gate>(); }

void powiedz_o_buildzie();  // why objects are passed over, and what helps; once

}  // namespace orve_downcast_core
