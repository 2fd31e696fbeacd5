#include "check.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <map>

#include "support/error.h"
#include "support/number.h"

namespace orve_roof_core {

using support::rounded;

int liczba_wkleslych(const Outline& poly) {
    const Outline p = clean(poly);
    int count = 0;
    for (std::size_t i = 0, n = p.size(); i < n; ++i)
        count += cross(p[i] - p[(i + n - 1) % n], p[(i + 1) % n] - p[i]) < -EPS;
    return count;
}

double distanceToOutline(const Outline& poly, GcGePoint2d p) {
    double nearest = std::numeric_limits<double>::infinity();
    for (std::size_t i = 0; i < poly.size(); ++i)
        nearest = std::min(nearest, distance(p, poly[i], poly[(i + 1) % poly.size()]));
    return nearest;
}

Validation waliduj_szkielet(const Outline& poly, const Segments& ridges, double tol_frac) {
    const Outline p = clean(poly);
    if (p.empty()) throw support::ValueError("an outline without points");
    const auto [left, right] = std::ranges::minmax(p, {}, &GcGePoint2d::x);
    const auto [low, high] = std::ranges::minmax(p, {}, &GcGePoint2d::y);
    const double tolerance = tol_frac * std::hypot(right.x - left.x, high.y - low.y);
    Validation result{.bad = {}, .reflex = liczba_wkleslych(p), .ok = true};
    for (const auto& [a, b] : ridges)
        for (const auto end : {a, b})
            if (!isInside(end, p) && !(distanceToOutline(p, end) <= tolerance))  // an end that is no number is bad, too
                result.bad.push_back({rounded(end.x, 3), rounded(end.y, 3)});
    result.ok = result.bad.empty();
    return result;
}

Shape ksztalt_szkieletu(const Segments& rs, double dzielnik, double dx, double dy, int zaokr) {
    const auto node = [&](GcGePoint2d p) {
        if (dzielnik == 0) throw support::ZeroDivisionError("a shape scaled by nothing");
        return Node{rounded((p.x - dx) / dzielnik, zaokr), rounded((p.y - dy) / dzielnik, zaokr)};
    };
    std::map<Node, int> ends;
    double length = 0;
    for (const auto& [a, b] : rs) {
        const Node from = node(a), to = node(b);
        ++ends[from];
        ++ends[to];
        length += std::hypot(to.first - from.first, to.second - from.second);
    }
    Shape shape{{}, rounded(length, 4)};
    for (const auto& [place, count] : ends)
        if (count != 2) shape.first.push_back(place);
    return shape;
}

}  // namespace orve_roof_core
