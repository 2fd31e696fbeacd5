#include "recipe.h"

#include <cmath>

#include "support/format.h"
#include "support/number.h"
#include "support/text.h"

namespace orve_count_impl {

std::string asText(const Recipe& przepis) {
    return support::fill("%s;%s;%g;%s", przepis.tryb, przepis.scope, przepis.h, support::join(przepis.uchwyty, ","));
}

std::optional<Recipe> readRecipe(std::string_view przepis) {
    const auto fields = support::split(przepis, ';');
    const auto h = fields.size() < 3 ? std::nullopt : support::readReal(fields[2]);
    if (!h || !std::isfinite(*h)) return {};
    Recipe recipe{std::string(fields[0]), std::string(fields[1]), *h};
    if (fields.size() > 3)  // all that is left are handles
        for (const auto handle : support::split(przepis.substr(fields[3].data() - przepis.data()), ','))
            if (!handle.empty()) recipe.uchwyty.emplace_back(handle);
    return recipe;
}

}  // namespace orve_count_impl
