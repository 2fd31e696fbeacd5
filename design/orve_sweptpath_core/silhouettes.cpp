/*
 * Builds the outlines for drawing a vehicle at chosen stations of its swept path. At each station
 * the front and rear axle points give a local frame, in which body, wheels and cab line are laid
 * out from the vehicle's measures; the second unit comes from the traces of its own axle and
 * coupling. Without a choice of stations, it takes the start, the end and the worst place between.
 */
#include <algorithm>
#include <set>

#include "tracking.h"

namespace orve_sweptpath_core {

namespace {

// Coordinates from the front axle, so the rear axle lies at -L. `ahead` must have length 1, since
// `at` does not scale it.
struct Frame {
    GcGePoint2d frontAxle;
    host::GcGeVector2d ahead;

    GcGePoint2d at(double forward, double left) const { return frontAxle + ahead * forward + leftOf(ahead) * left; }
};

Trace body(const Frame& frame, const Vehicle& vehicle) {
    const double nose = vehicle.FO, tail = -(vehicle.L + vehicle.RO), side = vehicle.szer / 2;
    // The front corners are cut off. The limit of 0.35 of the width keeps the two cuts apart, as
    // each side has 0.5: at 2.55 m wide the cut is at most 0.89 m.
    const double cut = std::max(0.0, std::min(0.3 * (nose - tail), 0.35 * vehicle.szer));
    return {frame.at(tail, side),          frame.at(nose - cut, side),  frame.at(nose, side - cut),
            frame.at(nose, -(side - cut)), frame.at(nose - cut, -side), frame.at(tail, -side),
            frame.at(tail, side)};
}

std::array<Trace, 4> wheels(const Frame& frame, const Vehicle& vehicle) {
    constexpr double kWidth = 0.28;
    // The outer faces of the tyres lie flush with the sides of the body, unless it is so narrow
    // that the floor of 0.1 applies.
    const double half = std::min(0.75, 0.3 * vehicle.L) / 2, side = std::max(vehicle.szer / 2 - kWidth / 2, 0.1);
    const auto wheel = [&](double forward, double left) -> Trace {
        const double back = forward - half, front = forward + half, in = left - kWidth / 2, out = left + kWidth / 2;
        return {frame.at(back, in), frame.at(front, in), frame.at(front, out), frame.at(back, out), frame.at(back, in)};
    };
    return {wheel(0, side), wheel(0, -side), wheel(-vehicle.L, side), wheel(-vehicle.L, -side)};
}

std::array<GcGePoint2d, 2> cab(const Frame& frame, const Vehicle& vehicle) {
    const double length = vehicle.nazwa.starts_with("PO") ? 1.2 : 0.95, half = 0.9 * vehicle.szer / 2;
    // Measured back from the nose, but never beyond the tail.
    const double edge = std::max(vehicle.FO - length, -(vehicle.L + vehicle.RO));
    return {frame.at(edge, half), frame.at(edge, -half)};
}

}  // namespace

std::vector<Silhouette> sylwetka_pojazdu(const Swept& s, std::span<const std::size_t> stacje) {
    std::vector<Silhouette> drawn;
    for (const auto station : stacje) {
        // Stations past the end are passed over, so the result can be shorter than `stacje`.
        if (station >= s.front.size()) continue;
        const Frame frame{s.front[station], unit(s.front[station] - s.rear[station])};
        drawn.push_back({.obrys = body(frame, s.pojazd),
                         .kola = wheels(frame, s.pojazd),
                         .detal = cab(frame, s.pojazd),
                         .naczepa = secondUnit(s, station)});
    }
    return drawn;
}

std::vector<Silhouette> sylwetka_pojazdu(const Swept& s) {
    // The set sorts the stations and drops duplicates. The worst one is judged by the first unit's
    // rear axle, not by the second unit's. There must be at least two stations, which `swept`
    // ensures.
    const std::set<std::size_t> stations{0, farthestFromFront(s, s.rear).station, s.front.size() - 1};
    return sylwetka_pojazdu(s, std::vector(stations.begin(), stations.end()));
}

}  // namespace orve_sweptpath_core
