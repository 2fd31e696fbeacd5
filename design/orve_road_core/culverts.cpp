#include <cmath>
#include <numbers>

#include "orve_road_core.h"
#include "support/error.h"

namespace orve_road_core {

namespace {

constexpr double pi = std::numbers::pi;

Line ringOf(const Culvert::Circle& circle) {
    constexpr int kSides = 48;
    Line ring;
    for (int k = 0; k < kSides; ++k) {
        const double angle = 2 * pi * k / kSides;
        ring.push_back({circle.centre.x + circle.r * std::cos(angle), circle.centre.y + circle.r * std::sin(angle)});
    }
    ring.push_back(ring.front());
    return ring;
}

Line rectangle(double left, double bottom, double right, double top) {
    return {{left, bottom}, {right, bottom}, {right, top}, {left, top}, {left, bottom}};
}

}  // namespace

double pole_kola(double r) { return pi * r * r; }

Culvert przepust_rura(double cx, double cy, double Dn, double scianka) {
    if (!(Dn > 0)) throw support::ValueError("Dn musi byc > 0");
    const double r = Dn / 2;
    const Culvert::Circle inside{{cx, cy}, r}, outside{{cx, cy}, r + scianka};
    return {.typ = "rura",
            .swiatlo = inside,
            .obrys = outside,
            .swiatlo_ring = ringOf(inside),
            .obrys_ring = ringOf(outside),
            .pole_swiatla = pole_kola(r),
            .dno_y = cy - r,
            .gora_y = cy + r};
}

Culvert przepust_ramka(double cx, double cy_dno, double B, double H, double scianka) {
    if (!(B > 0 && H > 0)) throw support::ValueError("B, H musza byc > 0");
    const double left = cx - B / 2, right = cx + B / 2, top = cy_dno + H;
    return {.typ = "ramka",
            .swiatlo_ring = rectangle(left, cy_dno, right, top),
            .obrys_ring = rectangle(left - scianka, cy_dno - scianka, right + scianka, top + scianka),
            .pole_swiatla = B * H,
            .dno_y = cy_dno,
            .gora_y = top};
}

}  // namespace orve_road_core
