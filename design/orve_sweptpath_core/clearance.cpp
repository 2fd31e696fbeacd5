#include <algorithm>
#include <cmath>
#include <limits>
#include <ranges>

#include "tracking.h"

namespace orve_sweptpath_core {

namespace {

using host::cross;
using host::distance;
using Line = std::span<const GcGePoint2d>;

struct Met {
    Trace points = {};
    double least = std::numeric_limits<double>::infinity();  // distance of all that does not cross
};

// By the winding number, since the ring may overlap itself. An open one has no inside.
bool covers(Line ring, GcGePoint2d point) {
    if (ring.empty() || ring.front() != ring.back()) return false;
    int turns = 0;
    for (std::size_t i = 1; i < ring.size(); ++i) {
        const bool wasAbove = ring[i - 1].y > point.y, isAbove = ring[i].y > point.y;
        const bool onLeft = cross(ring[i] - ring[i - 1], point - ring[i - 1]) > 0;
        if (isAbove && !wasAbove && onLeft) ++turns;
        if (wasAbove && !isAbove && !onLeft) --turns;
    }
    return turns != 0;
}

double distance(GcGePoint2d point, Line line) {
    double least = std::numeric_limits<double>::infinity();
    for (std::size_t i = 1; i < line.size(); ++i) least = std::min(least, distance(point, line[i - 1], line[i]));
    return least;
}

void meet(Line ring, Line obstacle, Met& met) {
    const auto before = met.points.size();
    for (std::size_t j = 1; j < obstacle.size(); ++j)
        for (std::size_t i = 1; i < ring.size(); ++i) {
            const auto a = ring[i - 1], b = ring[i], c = obstacle[j - 1], d = obstacle[j];
            if (const auto share = crossing(a, b, c, d))
                met.points.push_back(a + (b - a) * *share);
            else
                met.least =
                    std::min({met.least, distance(a, c, d), distance(b, c, d), distance(c, a, b), distance(d, a, b)});
        }
    if (met.points.size() == before && obstacle.size() > 1 && covers(ring, obstacle[0]))
        met.points.push_back(obstacle[0]);
}

Clearance verdict(const Met& met, double margin) {
    if (!met.points.empty()) return {.kolizje = met.points, .min_odleg = 0, .ok = false};
    const double clearance = std::isinf(met.least) ? 0 : met.least;
    return {.kolizje = {}, .min_odleg = clearance, .ok = clearance >= margin};
}

// Outlines of the bodies at each station, and the ways of their corners from the one before.
std::vector<std::vector<Trace>> bodiesOnTheirWay(const Swept& s) {
    std::vector<std::vector<Trace>> lines(s.front.size());
    const auto add = [&](auto bodyAt) {
        Trace before;
        for (std::size_t i = 0; i < lines.size(); ++i) {
            const Trace body = bodyAt(i);
            lines[i].push_back(body);
            for (std::size_t corner = 1; corner < before.size(); ++corner)
                lines[i].push_back({before[corner], body[corner]});
            before = body;
        }
    };
    add([&](std::size_t i) {
        const auto& [fl, fr, rl, rr] = s.rogi;
        return Trace{fl[i], fr[i], rr[i], rl[i], fl[i]};
    });
    if (const auto& second = s.pojazd.czlon) {
        const double tail = s.pojazd.dl - s.pojazd.FO - s.pojazd.L - second->hitch - second->L2;
        add([&](std::size_t i) { return secondUnit(s, i, std::max(tail, 0.0)); });  // swings out where a bend begins
    }
    return lines;
}

}  // namespace

double pole_wielokata(std::span<const GcGePoint2d> ring) { return std::abs(host::area(ring)); }

Trace obwiednia_polygon(const Swept& s) {
    // On a straight road both corners of a side reach equally far: then it is always the front one.
    constexpr double kRounding = 1e-6;
    Trace ring, right;
    for (std::size_t i = 0; i < s.front.size(); ++i) {
        const auto ahead = i + 1 < s.front.size() ? s.front[i + 1] - s.front[i] : s.front[i] - s.front[i - 1];
        const auto reach = [&](GcGePoint2d corner) { return dot(corner - s.front[i], leftOf(unit(ahead))); };
        const auto& [fl, fr, rl, rr] = s.rogi;
        ring.push_back(reach(rl[i]) > reach(fl[i]) + kRounding ? rl[i] : fl[i]);
        right.push_back(reach(rr[i]) < reach(fr[i]) - kRounding ? rr[i] : fr[i]);
    }
    ring.insert(ring.end(), right.rbegin(), right.rend());
    ring.push_back(ring.front());
    return ring;
}

Clearance kolizja(std::span<const GcGePoint2d> ring, std::span<const Trace> przeszkody, double margines) {
    Met met;
    for (const auto& obstacle : przeszkody) meet(ring, obstacle, met);
    return verdict(met, margines);
}

Clearance collisionOfBodies(const Swept& s, std::span<const Trace> obstacles, double margin) {
    const auto lines = bodiesOnTheirWay(s);
    double reach = 0;  // no line lies farther from the front axle
    for (std::size_t i = 0; i < lines.size(); ++i)
        for (const auto corner : lines[i] | std::views::join) reach = std::max(reach, distance(corner, s.front[i]));

    Met met;
    for (const auto& obstacle : obstacles) {
        Met one{.least = met.least};
        for (std::size_t i = 0; i < lines.size() && one.points.empty(); ++i) {
            if (distance(s.front[i], obstacle) - reach > one.least) continue;  // others have come nearer
            for (const auto& line : lines[i]) meet(line, obstacle, one);
        }
        met.least = one.least;
        if (!one.points.empty()) met.points.push_back(one.points[0]);
    }
    return verdict(met, margin);
}

}  // namespace orve_sweptpath_core
