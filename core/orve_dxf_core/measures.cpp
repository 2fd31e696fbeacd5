#include <algorithm>
#include <cmath>
#include <numbers>

#include "orve_dxf_core.h"

namespace orve_dxf_core {

double kat_na_radiany(double kat, double drugi) {
    const bool degrees = std::max(std::abs(kat), std::abs(drugi)) > 2 * std::numbers::pi + 1e-9;
    return degrees ? kat * std::numbers::pi / 180 : kat;
}

double dlugosc(std::span<const GcGePoint2d> punkty, bool zamkn) {
    if (punkty.empty()) return 0;
    const auto distance = [](GcGePoint2d a, GcGePoint2d b) { return std::hypot(b.x - a.x, b.y - a.y); };
    double sum = zamkn ? distance(punkty.back(), punkty.front()) : 0;
    for (std::size_t i = 1; i < punkty.size(); ++i) sum += distance(punkty[i - 1], punkty[i]);
    return sum;
}

double pole(std::span<const GcGePoint2d> punkty) {
    if (punkty.size() < 3) return 0;
    // From the first point: with national-grid coordinates the products would lose the last metres.
    const auto [x, y] = punkty.front();
    double sum = 0;
    for (std::size_t i = 1; i < punkty.size(); ++i)
        sum += (punkty[i - 1].x - x) * (punkty[i].y - y) - (punkty[i].x - x) * (punkty[i - 1].y - y);
    return std::abs(sum) / 2;
}

}  // namespace orve_dxf_core
