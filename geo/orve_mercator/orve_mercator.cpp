#include "orve_mercator.h"

#include <array>
#include <cmath>
#include <complex>
#include <ranges>
#include <utility>

namespace orve_mercator {
namespace {

constexpr double A_GRS80 = 6378137.0, F_GRS80 = 1 / 298.257222101;

// Krüger's series in the third flattening, to its fifth power.
struct Series {
    double A;  // radius of the sphere with meridians as long as those of the ellipsoid
    std::array<double, 5> ALPHA, BETA, DELTA;
};

constexpr Series coefficients() {
    constexpr double n = F_GRS80 / (2 - F_GRS80), n2 = n * n, n3 = n2 * n, n4 = n3 * n, n5 = n4 * n, n6 = n5 * n;
    return {.A = A_GRS80 / (1 + n) * (1 + n2 / 4 + n4 / 64 + n6 / 256),
            .ALPHA = {n / 2 - 2 * n2 / 3 + 5 * n3 / 16 + 41 * n4 / 180 - 127 * n5 / 288,
                      13 * n2 / 48 - 3 * n3 / 5 + 557 * n4 / 1440 + 281 * n5 / 630,
                      61 * n3 / 240 - 103 * n4 / 140 + 15061 * n5 / 26880,  //
                      49561 * n4 / 161280 - 179 * n5 / 168,                 //
                      34729 * n5 / 80640},
            .BETA = {n / 2 - 2 * n2 / 3 + 37 * n3 / 96 - n4 / 360 - 81 * n5 / 512,
                     n2 / 48 + n3 / 15 - 437 * n4 / 1440 + 46 * n5 / 105,
                     17 * n3 / 480 - 37 * n4 / 840 - 209 * n5 / 4480,  //
                     4397 * n4 / 161280 - 11 * n5 / 504,               //
                     4583 * n5 / 161280},
            .DELTA = {2 * n - 2 * n2 / 3 - 2 * n3 + 116 * n4 / 45 + 26 * n5 / 45,
                      7 * n2 / 3 - 8 * n3 / 5 - 227 * n4 / 45 + 2704 * n5 / 315,
                      56 * n3 / 15 - 136 * n4 / 35 - 1262 * n5 / 105,  //
                      4279 * n4 / 630 - 332 * n5 / 35,                 //
                      4174 * n5 / 315}};
}

constexpr Series GRS80 = coefficients();

// On the sphere or on the ellipsoid, both seen from the central meridian: the real part along it, the imaginary across.
using Place = std::complex<double>;

// The sum of terms[j - 1] * sin(j * angle), by Clenshaw's recurrence: one sine and one cosine do for all terms.
template <class Number> Number sineSeries(const std::array<double, 5>& terms, Number sine, Number cosine) {
    Number sum = 0, before = 0;
    for (const double term : terms | std::views::reverse)
        before = std::exchange(sum, term + 2.0 * cosine * sum - before);
    return sum * sine;
}
// How far a series moves a place on its way between the two.
Place shift(const std::array<double, 5>& terms, Place from) {
    const double sine = std::sin(2 * from.real()), cosine = std::cos(2 * from.real());
    const double sinh = std::sinh(2 * from.imag()), cosh = std::cosh(2 * from.imag());
    return sineSeries<Place>(terms, {sine * cosh, cosine * sinh}, {cosine * cosh, -sine * sinh});
}

}  // namespace

Geo do_geo(double E, double N, const orve_data::TransverseMercator& grid) {
    const double scale = grid.k0 * GRS80.A;
    const Place onEllipsoid((N - grid.FN) / scale, (E - grid.FE) / scale);
    const Place onSphere = onEllipsoid - shift(GRS80.BETA, onEllipsoid);
    const double xi = onSphere.real(), eta = onSphere.imag();
    // Rounding may carry the sine past 1.
    const double chi = std::asin(std::clamp(std::sin(xi) / std::cosh(eta), -1.0, 1.0));
    return {chi + sineSeries(GRS80.DELTA, std::sin(2 * chi), std::cos(2 * chi)),
            grid.lon0 * support::kDegree + std::atan2(std::sinh(eta), std::cos(xi))};
}

host::GcGePoint2d z_geo(Geo place, const orve_data::TransverseMercator& grid) {
    const double slat = std::sin(place.lat), dlon = place.lon - grid.lon0 * support::kDegree;
    const double e = std::sqrt(F_GRS80 * (2 - F_GRS80));
    const double t = std::sinh(std::atanh(slat) - e * std::atanh(e * slat));  // tangent of the conformal latitude
    const double across = std::asinh(std::sin(dlon) / std::hypot(t, std::cos(dlon)));
    const Place onSphere(std::atan2(t, std::cos(dlon)), across);
    const Place onEllipsoid = onSphere + shift(GRS80.ALPHA, onSphere);
    const double scale = grid.k0 * GRS80.A;
    return {grid.FE + scale * onEllipsoid.imag(), grid.FN + scale * onEllipsoid.real()};
}

}  // namespace orve_mercator
