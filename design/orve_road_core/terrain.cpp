#include <algorithm>
#include <cmath>

#include "host/geometry.h"
#include "orve_road_core.h"

namespace orve_road_core {

namespace {

struct Axis {
    Line points;                   // no two neighbours alike
    std::vector<double> chainage;  // of each point

    explicit Axis(Points given) {
        std::ranges::unique_copy(given, std::back_inserter(points));
        chainage.push_back(0);
        for (std::size_t i = 1; i < points.size(); ++i)
            chainage.push_back(chainage.back() + distance(points[i - 1], points[i]));
    }
};

}  // namespace

GroundProfile teren_poprzeczny(const orve_geo_core::Tin& tin, Points sciezka, double km, double polszer, double ds) {
    constexpr double kMostSamples = 1e6, kRounding = 1e-9;
    if (!(ds > (std::abs(polszer) + kRounding) / kMostSamples)) return {.blad = "ds musi byc > 0"};
    if (tin.punkty.size() < 3) return {.blad = "za malo punktow TIN (min 3)"};
    if (sciezka.size() < 2) return {.blad = "os za krotka (min 2 pkt)"};
    const Axis axis(sciezka);
    if (axis.points.size() < 2) return {.blad = "os zerowej dlugosci"};

    GroundProfile ground{.km = std::clamp(km, 0.0, axis.chainage.back()), .dlugosc_osi = axis.chainage.back()};
    // At a vertex the direction is that of the segment that ends there.
    const auto next = std::ranges::lower_bound(axis.chainage.begin() + 1, axis.chainage.end(), ground.km);
    const auto i = next - axis.chainage.begin();
    const auto ahead = unit(axis.points[i] - axis.points[i - 1]);
    const auto onAxis = axis.points[i - 1] + ahead * (ground.km - axis.chainage[i - 1]);

    for (double away = -polszer; away <= polszer + kRounding; away += ds) {
        ground.linia.push_back({away, interp_z(tin, onAxis + leftOf(ahead) * away)});
        if (!ground.linia.back().z) ++ground.poza_obrysem;
    }
    ground.z_os = interp_z(tin, onAxis);
    return ground;
}

}  // namespace orve_road_core
