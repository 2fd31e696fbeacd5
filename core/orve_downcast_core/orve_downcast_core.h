#pragma once

#include <optional>
#include <string_view>

// Objects of a drawing that came from a file are handed out as their base class. This module gives them their own class
// back, so that a command treats them like those that were drawn a moment ago.
namespace orve_downcast_core {

// Giving a class back could end older builds of the program, and the user's work with them.
inline constexpr int CAST_SAFE_BUILD = 260827;   // the first build on which it is safe
inline constexpr int BUILD_PREMIEROWY = 260729;  // the build that was released first

std::optional<int> build_num();  // of the program that runs; nothing when it does not tell
bool cast_safe();
std::optional<int> build_z_vernum(std::string_view s);  // "R27.1 (BUILD 260827 - 64Bit)": 260827

}  // namespace orve_downcast_core
