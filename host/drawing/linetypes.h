#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace host {

// A linetype that a drawing can load, lengths in millimetres: a dash, a gap below zero, a dot as 0.
struct UsualLinetype {
    std::string name;
    std::string_view description;
    std::vector<double> lengths = {};
};
std::optional<UsualLinetype> usualLinetype(std::string_view name);  // letter case is ignored

}  // namespace host
