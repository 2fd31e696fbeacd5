#include <algorithm>
#include <cmath>
#include <numbers>

#include "host/geometry.h"
#include "orve_dxf_core.h"

namespace orve_dxf_core {

double kat_na_radiany(double kat, double drugi) {
    const bool degrees = std::max(std::abs(kat), std::abs(drugi)) > 2 * std::numbers::pi + 1e-9;
    return degrees ? kat * std::numbers::pi / 180 : kat;
}

double dlugosc(std::span<const GcGePoint2d> punkty, bool zamkn) {
    const bool hasLastSide = zamkn && !punkty.empty();
    return host::lengthOf(punkty) + (hasLastSide ? host::distance(punkty.back(), punkty.front()) : 0);
}

double pole(std::span<const GcGePoint2d> punkty) { return std::abs(host::area(punkty)); }

}  // namespace orve_dxf_core
