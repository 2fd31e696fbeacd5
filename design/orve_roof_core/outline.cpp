#include "outline.h"

#include <algorithm>
#include <cmath>

namespace orve_roof_core {
namespace {

Outline withoutRepeated(const Outline& poly) {
    Outline result;
    for (const auto p : poly)
        if (result.empty() || distance(result.back(), p) > 1e-6) result.push_back(p);
    if (result.size() > 1 && distance(result.back(), result.front()) < 1e-6) result.pop_back();
    return result;
}

// The points where the outline turns, and not straight back.
Outline bendsOf(const Outline& poly) {
    Outline result;
    for (std::size_t i = 0, n = poly.size(); i < n; ++i) {
        const auto in = unit(poly[i] - poly[(i + n - 1) % n]), out = unit(poly[(i + 1) % n] - poly[i]);
        if (std::abs(cross(in, out)) > 1e-6) result.push_back(poly[i]);
    }
    return result;
}

}  // namespace

Outline clean(const Outline& poly) {
    Outline result = withoutRepeated(poly);
    for (Outline bends = bendsOf(result); bends.size() >= 3 && bends.size() < result.size(); bends = bendsOf(result))
        result = withoutRepeated(bends);  // a spike that goes leaves a repeated point
    if (area(result) < 0) std::ranges::reverse(result);
    return result;
}

Segments clip_ridges_do_obrysu(const Segments& ridges, const Outline& poly) {
    Segments out;
    std::vector<double> cuts;
    for (const auto& [a, b] : ridges) {
        cuts = {0, 1};
        const auto [left, right] = std::minmax(a.x, b.x);
        const auto [low, high] = std::minmax(a.y, b.y);
        for (std::size_t i = 0, j = poly.size() - 1; i < poly.size(); j = i++) {
            const auto c = poly[j], d = poly[i];
            if (std::max(c.x, d.x) < left - 1e-6 || std::min(c.x, d.x) > right + 1e-6) continue;  // most lie far away
            if (std::max(c.y, d.y) < low - 1e-6 || std::min(c.y, d.y) > high + 1e-6) continue;
            if (const auto t = crossing(a, b, c, d); t && *t > 1e-9 && *t < 1 - 1e-9) cuts.push_back(*t);
        }
        std::ranges::sort(cuts);
        const auto at = [&](double t) { return a + (b - a) * t; };
        for (std::size_t i = 1; i < cuts.size(); ++i) {
            const Segment piece{at(cuts[i - 1]), at(cuts[i])};
            if (distance(piece.first, piece.second) > 1e-9 && isInside(at((cuts[i - 1] + cuts[i]) / 2), poly))
                out.push_back(piece);
        }
    }
    return out;
}

}  // namespace orve_roof_core
