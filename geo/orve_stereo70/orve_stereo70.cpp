#include "orve_stereo70.h"

#include <cmath>
#include <numbers>

namespace orve_stereo70 {
namespace {

using std::numbers::pi;

constexpr double radians(double degrees) { return degrees * support::kDegree; }

struct Ellipsoid {
    double a, f;
    constexpr double e2() const { return f * (2 - f); }
};
constexpr Ellipsoid KR = {6378245.0, 1 / 298.3};           // Krassowsky 1940
constexpr Ellipsoid WGS = {6378137.0, 1 / 298.257223563};  // WGS 84

constexpr double LAT0 = radians(46), LON0 = radians(25), K0 = 0.99975;
constexpr double FE = 500000, FN = 500000;

// Pulkovo 1942(58) to WGS 84, the variant for Romania.
constexpr double H_TX = 2.329, H_TY = -147.042, H_TZ = -92.08;
constexpr double H_RX = radians(0.309 / 3600), H_RY = radians(-0.325 / 3600), H_RZ = radians(-0.497 / 3600);
constexpr double H_S = 5.69e-6;

constexpr int kPasses = 8;  // the sixth already changes nothing any more

// The sphere onto which the ellipsoid is mapped first, and the conformal latitude of the origin on it.
struct Sphere {
    double e, R, n, c, chi0, sinChi0, cosChi0;
};

Sphere stala_sterea() {
    const double e2 = KR.e2(), e = std::sqrt(e2);
    const double s0 = std::sin(LAT0), c0 = std::cos(LAT0);
    const double rho0 = KR.a * (1 - e2) / std::pow(1 - e2 * s0 * s0, 1.5);
    const double nu0 = KR.a / std::sqrt(1 - e2 * s0 * s0);
    const double n = std::sqrt(1 + e2 * (c0 * c0 * c0 * c0) / (1 - e2));
    const double S1 = (1 + s0) / (1 - s0), S2 = (1 - e * s0) / (1 + e * s0);
    const double w1 = std::pow(S1 * std::pow(S2, e), n);
    const double sinchi0 = (w1 - 1) / (w1 + 1);
    const double c = (n + s0) * (1 - sinchi0) / ((n - s0) * (1 + sinchi0));
    const double w2 = c * w1;
    const double chi0 = std::asin((w2 - 1) / (w2 + 1));
    return {e, std::sqrt(rho0 * nu0), n, c, chi0, std::sin(chi0), std::cos(chi0)};
}

const Sphere& sphere() {
    static const Sphere constants = stala_sterea();
    return constants;
}

struct Cartesian {
    double x, y, z;
};

Cartesian geo_do_cart(Geo place, const Ellipsoid& on) {
    const double slat = std::sin(place.lat), clat = std::cos(place.lat);
    const double nu = on.a / std::sqrt(1 - on.e2() * slat * slat);
    return {nu * clat * std::cos(place.lon), nu * clat * std::sin(place.lon), nu * (1 - on.e2()) * slat};
}

Geo cart_do_geo(Cartesian from, const Ellipsoid& on) {
    const double p = std::hypot(from.x, from.y);
    double lat = std::atan2(from.z, p * (1 - on.e2()));
    for (int pass = 0; pass < kPasses; ++pass) {
        const double slat = std::sin(lat);
        const double nu = on.a / std::sqrt(1 - on.e2() * slat * slat);
        lat = std::atan2(from.z + on.e2() * nu * slat, p);
    }
    return {lat, std::atan2(from.y, from.x)};
}

Cartesian helmert_cf(Cartesian from) {
    const auto [x, y, z] = from;
    constexpr double s = 1 + H_S;
    return {H_TX + s * (x + H_RZ * y - H_RY * z), H_TY + s * (-H_RZ * x + y + H_RX * z),
            H_TZ + s * (H_RY * x - H_RX * y + z)};
}

// The transposed rotation in place of the exact inverse, as in the reference software.
Cartesian helmert_cf_inv(Cartesian from) {
    constexpr double s = 1 + H_S;
    const double x = (from.x - H_TX) / s, y = (from.y - H_TY) / s, z = (from.z - H_TZ) / s;
    return {x - H_RZ * y + H_RY * z, H_RZ * x + y - H_RX * z, -H_RY * x + H_RX * y + z};
}

}  // namespace

host::GcGePoint2d geo_do_stereo70(Geo place) {
    const auto [lat, lon] = place;
    const auto& [e, R, n, c, chi0, sinChi0, cosChi0] = sphere();
    const double slat = std::sin(lat);
    const double Sa = (1 + slat) / (1 - slat), Sb = (1 - e * slat) / (1 + e * slat);
    const double w = c * std::pow(Sa * std::pow(Sb, e), n);
    const double chi = std::asin((w - 1) / (w + 1)), Lam = n * (lon - LON0);
    const double coschi = std::cos(chi), sinchi = std::sin(chi);
    const double B = 1 + sinchi * sinChi0 + coschi * cosChi0 * std::cos(Lam);
    return {FE + 2 * R * K0 * coschi * std::sin(Lam) / B,
            FN + 2 * R * K0 * (sinchi * cosChi0 - coschi * sinChi0 * std::cos(Lam)) / B};
}

Geo stereo70_do_geo(double E, double N) {
    const auto& [e, R, n, c, chi0, sinChi0, cosChi0] = sphere();
    const double Ep = E - FE, Np = N - FN;
    const double g = 2 * R * K0 * std::tan(pi / 4 - chi0 / 2);
    const double h = 4 * R * K0 * std::tan(chi0) + g;
    const double i = std::atan2(Ep, h + Np), j = std::atan2(Ep, g - Np) - i;
    const double chi = chi0 + 2 * std::atan((Np - Ep * std::tan(j / 2)) / (2 * R * K0));
    const double sinchi = std::sin(chi);
    const double psi = (std::log((1 + sinchi) / (1 - sinchi)) - std::log(c)) / (2 * n);
    double lat = 2 * std::atan(std::exp(psi)) - pi / 2;
    for (int pass = 0; pass < kPasses; ++pass) {
        const double slat = std::sin(lat);
        lat = 2 * std::atan(std::pow((1 + e * slat) / (1 - e * slat), e / 2) * std::exp(psi)) - pi / 2;
    }
    return {lat, LON0 + (j + 2 * i) / n};
}

host::GcGePoint2d wgs84_do_stereo70(Geo place) {
    return geo_do_stereo70(cart_do_geo(helmert_cf_inv(geo_do_cart(place, WGS)), KR));
}

Geo stereo70_do_wgs84(double E, double N) {
    return cart_do_geo(helmert_cf(geo_do_cart(stereo70_do_geo(E, N), KR)), WGS);
}

}  // namespace orve_stereo70
