#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "counting.h"

// How a table was counted, kept in its record so that it can be counted anew: "warstwa;S;2.5;2F1,2F4". Drawings hold
// such texts, so their form never changes.
namespace orve_count_impl {

inline constexpr std::string_view ZLICZ_TYP = "ZLICZ";  // of the record

struct Recipe {
    std::string tryb;
    std::string scope;  // "S": the objects with these handles; otherwise all of model space
    double h = 0;       // text height
    Handles uchwyty = {};
};
std::string asText(const Recipe&);
std::optional<Recipe> readRecipe(std::string_view przepis);  // nothing when it is no recipe

}  // namespace orve_count_impl
