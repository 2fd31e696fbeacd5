#include <algorithm>
#include <cmath>

#include "host/geometry.h"
#include "orve_pipe_core.h"

namespace orve_pipe_core {

std::optional<Stretch> zakres_przeciecia(const Points& trasa, const Points& przeszkoda) {
    std::optional<Stretch> range;
    double before = 0;
    for (std::size_t i = 1; i < trasa.size(); ++i) {
        const double length = distance(trasa[i - 1], trasa[i]);
        for (std::size_t j = 1; j < przeszkoda.size(); ++j)
            if (const auto t = crossing(trasa[i - 1], trasa[i], przeszkoda[j - 1], przeszkoda[j])) {
                const double station = before + *t * length;
                if (!range) range = {station, station};
                range = {std::min(range->from, station), std::max(range->to, station)};
            }
        before += length;
    }
    return range;
}

std::optional<Stretch> dlugosc_oslony(const Points& trasa, const Points& przeszkoda, double zapas) {
    const auto crossed = zakres_przeciecia(trasa, przeszkoda);
    if (!crossed) return {};
    const double margin = std::abs(zapas);
    const Stretch casing{std::max(0.0, crossed->from - margin), std::min(dlugosc_lamanej(trasa), crossed->to + margin)};
    return casing.to > casing.from ? std::optional(casing) : std::nullopt;
}

}  // namespace orve_pipe_core
