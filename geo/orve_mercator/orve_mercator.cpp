#include "orve_mercator.h"

#include <array>
#include <cmath>
#include <numbers>

namespace orve_mercator {
namespace {

constexpr double A_GRS80 = 6378137.0, F_GRS80 = 1 / 298.257222101;

// Krüger's series in the third flattening, to its fifth power.
struct Series {
    double A;  // radius of the sphere with meridians as long as those of the ellipsoid
    std::array<double, 5> BETA, DELTA;
};

constexpr Series wspolczynniki() {
    constexpr double n = F_GRS80 / (2 - F_GRS80), n2 = n * n, n3 = n2 * n, n4 = n3 * n, n5 = n4 * n, n6 = n5 * n;
    return {.A = A_GRS80 / (1 + n) * (1 + n2 / 4 + n4 / 64 + n6 / 256),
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

constexpr Series GRS80 = wspolczynniki();

}  // namespace

Geo do_geo(double E, double N, const orve_data::TransverseMercator& grid) {
    const double xi = (N - grid.FN) / (grid.k0 * GRS80.A), eta = (E - grid.FE) / (grid.k0 * GRS80.A);
    double xi_p = xi, eta_p = eta;
    for (int j = 1; const double b : GRS80.BETA) {
        xi_p -= b * std::sin(2 * j * xi) * std::cosh(2 * j * eta);
        eta_p -= b * std::cos(2 * j * xi) * std::sinh(2 * j * eta);
        ++j;
    }
    // Rounding may carry the sine past 1.
    const double chi = std::asin(std::clamp(std::sin(xi_p) / std::cosh(eta_p), -1.0, 1.0));
    double lat = chi;
    for (int j = 1; const double d : GRS80.DELTA) lat += d * std::sin(2 * j++ * chi);
    return {lat, grid.lon0 * (std::numbers::pi / 180) + std::atan2(std::sinh(eta_p), std::cos(xi_p))};
}

}  // namespace orve_mercator
