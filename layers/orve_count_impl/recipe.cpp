#include "recipe.h"

#include <cmath>

#include "support/format.h"
#include "support/number.h"
#include "support/text.h"

namespace orve_count_impl {

std::string zapisany(const Recipe& przepis) {
    return support::fill("%s;%s;%g;%s", przepis.tryb, przepis.zakres, przepis.h, support::join(przepis.uchwyty, ","));
}

std::optional<Recipe> odczytany(std::string_view przepis) {
    const auto pola = support::split(przepis, ';');
    const auto h = pola.size() < 3 ? std::nullopt : support::readReal(pola[2]);
    if (!h || !std::isfinite(*h)) return {};
    Recipe recipe{std::string(pola[0]), std::string(pola[1]), *h};
    if (pola.size() > 3)
        for (const auto handle : support::split(pola[3], ','))
            if (!handle.empty()) recipe.uchwyty.emplace_back(handle);
    return recipe;
}

}  // namespace orve_count_impl
