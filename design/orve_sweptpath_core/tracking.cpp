#include "tracking.h"

#include <algorithm>
#include <cmath>

namespace orve_sweptpath_core {

using host::GcGeVector2d;

namespace {

// A step that is no number above zero, or all too small a one, must not fill the memory.
double possibleStep(std::span<const GcGePoint2d> path, double step) {
    constexpr double kMostSteps = 1e6;
    return std::max(dlugosc_sciezki(path) / kMostSteps, step);
}

struct Pulled {
    Trace axle;
    std::vector<GcGeVector2d> heading;  // from the axle to the leading point
};

// An axle that a leading point pulls at a fixed distance (a tractrix): with each small step of the leading point the
// axle moves straight towards it. It starts in line with the first step.
Pulled pull(const Trace& leading, double distance) {
    Pulled pulled;
    auto axle = leading[0] + unit(leading[1] - leading[0]) * -distance;
    for (const auto point : leading) {
        const auto heading = unit(point - axle);
        axle = point + heading * -distance;
        pulled.axle.push_back(axle);
        pulled.heading.push_back(heading);
    }
    return pulled;
}

// Before the first station the vehicle came straight: its other axles still stand there.
GcGePoint2d runUp(const Swept& s) {
    const auto& [L2, hitch] = s.pojazd.czlon.value_or(SecondUnit{0, 0});
    const double length = s.pojazd.L + std::max(hitch, 0.0) + L2;
    return s.front[0] + unit(s.front[1] - s.front[0]) * -length;
}

// `nearest` is where the path came nearest to a point close by, and then to this one: with a good guess most of the
// path can be passed over.
double distanceToFront(const Swept& s, GcGePoint2d start, GcGePoint2d point, std::size_t& nearest) {
    double least = std::min(distance(point, s.front[nearest]), distance(point, start, s.front[0]));
    for (std::size_t i = 1; i < s.front.size();) {
        const double here = distance(point, s.front[i - 1], s.front[i]);
        if (here < least) nearest = i;
        least = std::min(least, here);
        i += 1 + static_cast<std::size_t>((here - least) / s.krok);  // the stations between are farther away
    }
    return least;
}

void addCorners(Swept& s, const std::vector<GcGeVector2d>& heading) {
    for (std::size_t i = 0; i < s.front.size(); ++i) {
        const auto nose = s.front[i] + heading[i] * s.pojazd.FO, tail = s.rear[i] + heading[i] * -s.pojazd.RO;
        const auto side = leftOf(heading[i]) * (s.pojazd.szer / 2);
        s.rogi.fl.push_back(nose + side);
        s.rogi.fr.push_back(nose + side * -1);
        s.rogi.rl.push_back(tail + side);
        s.rogi.rr.push_back(tail + side * -1);
    }
}

}  // namespace

double dlugosc_sciezki(std::span<const GcGePoint2d> punkty) { return host::lengthOf(punkty); }

Trace probkuj_sciezke(std::span<const GcGePoint2d> punkty, double krok) {
    if (punkty.empty()) return {};
    krok = possibleStep(punkty, krok);
    Trace dense{punkty[0]};
    for (std::size_t i = 1; i < punkty.size(); ++i) {
        const auto segment = punkty[i] - punkty[i - 1];
        const double length = std::sqrt(dot(segment, segment));
        if (length < 1e-9) continue;
        const double steps = std::max(std::ceil(length / krok), 1.0);
        for (double step = 1; step <= steps; ++step) dense.push_back(punkty[i - 1] + segment * (step / steps));
    }
    return dense;
}

Farthest farthestFromFront(const Swept& s, const Trace& trace) {
    const auto start = runUp(s);
    const std::size_t settled = static_cast<std::size_t>(2.0 * s.pojazd.L / s.krok) + 1;
    std::size_t nearest = 0;
    Farthest farthest{-1, 0};
    for (std::size_t i = std::min(settled, trace.size() - 1); i < trace.size(); ++i) {
        const double away = distanceToFront(s, start, trace[i], nearest);
        if (away > farthest.distance) farthest = {away, i};
    }
    return farthest;
}

std::optional<Swept> swept(const Vehicle& pojazd, std::span<const GcGePoint2d> sciezka, double krok) {
    if (!(krok > 0)) krok = std::max(pojazd.L / 10.0, 0.2);
    Swept s{.pojazd = pojazd, .krok = possibleStep(sciezka, krok)};
    s.front = probkuj_sciezke(sciezka, s.krok);
    if (s.front.size() < 2) return {};

    const auto first = pull(s.front, pojazd.L);
    s.rear = first.axle;
    addCorners(s, first.heading);
    s.off_tracking = farthestFromFront(s, s.rear).distance;
    if (pojazd.czlon) {
        Trace coupling;
        for (std::size_t i = 0; i < s.rear.size(); ++i)
            coupling.push_back(s.rear[i] + first.heading[i] * -pojazd.czlon->hitch);
        s.czlon = {.hitch = coupling, .rear2 = pull(coupling, pojazd.czlon->L2).axle};
        s.off_tracking = std::max(s.off_tracking, farthestFromFront(s, s.czlon->rear2).distance);
    }
    return s;
}

Trace secondUnit(const Swept& s, std::size_t station, double tail) {
    if (!s.czlon) return {};
    const auto coupling = s.czlon->hitch[station], axle = s.czlon->rear2[station];
    const auto back = unit(axle - coupling), side = leftOf(back) * (s.pojazd.szer / 2);
    const auto end = axle + back * tail;
    return {coupling + side, end + side, end + side * -1, coupling + side * -1, coupling + side};
}

}  // namespace orve_sweptpath_core
