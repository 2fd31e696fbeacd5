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

struct Segment {
    GcGePoint2d from, to;
};

// Of segments that do not cross.
double distance(Segment a, Segment b) {
    return std::min({distance(a.from, b.from, b.to), distance(a.to, b.from, b.to), distance(b.from, a.from, a.to),
                     distance(b.to, a.from, a.to)});
}

constexpr double kRounding = 1e-6;  // metres

struct Ring {
    Trace points;
    std::vector<double> walked = {0};  // along the ring to each point

    explicit Ring(Trace closed) : points(std::move(closed)) {
        for (std::size_t i = 1; i < points.size(); ++i)
            walked.push_back(walked.back() + distance(points[i - 1], points[i]));
    }

    // The first side from the i-th on that ends more than so many metres behind the beginning of that one.
    std::size_t behind(std::size_t i, double metres) const {
        if (!(metres > 0)) return i;
        const auto first = walked.begin() + static_cast<std::ptrdiff_t>(i);
        return static_cast<std::size_t>(std::upper_bound(first, walked.end(), first[-1] + metres) - walked.begin());
    }

    // By the winding number, since the ring may overlap itself. An open one has no inside.
    bool covers(GcGePoint2d point) const {
        if (points.empty() || points.front() != points.back()) return false;
        int turns = 0;
        for (std::size_t i = 1; i < points.size(); ++i) {
            i = behind(i, std::abs(points[i - 1].y - point.y) - kRounding);
            if (i == points.size()) break;
            const bool wasAbove = points[i - 1].y > point.y, isAbove = points[i].y > point.y;
            const bool onLeft = cross(points[i] - points[i - 1], point - points[i - 1]) > 0;
            if (isAbove && !wasAbove && onLeft) ++turns;
            if (wasAbove && !isAbove && !onLeft) --turns;
        }
        return turns != 0;
    }
};

struct Met {
    Trace points = {};
    double least = std::numeric_limits<double>::infinity();  // distance of all that does not cross
};

void meet(const Ring& ring, Segment edge, Met& met) {
    for (std::size_t i = 1; i < ring.points.size(); ++i) {
        // So far on the ring nothing can come nearer than others did.
        i = ring.behind(i, distance(ring.points[i - 1], edge.from, edge.to) - met.least - kRounding);
        if (i == ring.points.size()) break;
        const Segment side{ring.points[i - 1], ring.points[i]};
        if (const auto share = crossing(side.from, side.to, edge.from, edge.to))
            met.points.push_back(side.from + (side.to - side.from) * *share);
        else
            met.least = std::min(met.least, distance(side, edge));
    }
}

void meet(const Ring& ring, Line obstacle, Met& met) {
    const auto before = met.points.size();
    for (std::size_t i = 1; i < obstacle.size(); ++i) meet(ring, Segment{obstacle[i - 1], obstacle[i]}, met);
    if (met.points.size() == before && obstacle.size() > 1 && ring.covers(obstacle[0]))
        met.points.push_back(obstacle[0]);
}

Clearance verdict(const Met& met, double margin) {
    if (!met.points.empty()) return {.kolizje = met.points, .min_odleg = 0, .ok = false};
    const double clearance = std::isinf(met.least) ? 0 : met.least;
    return {.kolizje = {}, .min_odleg = clearance, .ok = clearance >= margin};
}

// What a body takes while it moves from one station to the next: the convex hull of both places, by Andrew's monotone
// chain.
Ring roomBetween(Trace corners, const Trace& next) {
    corners.insert(corners.end(), next.begin(), next.end());
    std::ranges::sort(corners, {}, [](GcGePoint2d p) { return std::pair(p.x, p.y); });
    Trace outline;
    const auto add = [&](GcGePoint2d corner, std::size_t fixed) {
        const auto turnsLeft = [&] { return cross(outline.back() - outline.end()[-2], corner - outline.back()) > 0; };
        while (outline.size() > fixed && !turnsLeft()) outline.pop_back();
        outline.push_back(corner);
    };
    for (const auto corner : corners) add(corner, 1);  // the lower side, from left to right
    const auto lower = outline.size();
    for (const auto corner : corners | std::views::reverse | std::views::drop(1)) add(corner, lower);
    return Ring(outline);
}

// Part of a body on its way: from an axle to one of the ends. A body turns about a point abeam of its axle, where the
// convex hull of the whole would reach too far into the bend.
struct Part {
    std::vector<Ring> rooms = {};  // one from each station to the next
    double reach = 0;              // no room lies farther from the front axle

    Part(const Swept& s, const Trace& axle, const Trace& end) {
        const auto at = [&](std::size_t i) -> Trace {
            const auto side = leftOf(unit(end[i] - axle[i])) * (s.pojazd.szer / 2);
            return {axle[i] + side, end[i] + side, end[i] + side * -1, axle[i] + side * -1};
        };
        for (std::size_t i = 1; i < s.front.size(); ++i) {
            rooms.push_back(roomBetween(at(i - 1), at(i)));
            for (const auto corner : rooms.back().points) reach = std::max(reach, distance(corner, s.front[i - 1]));
        }
    }

    bool hits(const Swept& s, Line edge, Met& met) const {
        const auto before = met.points.size();
        for (std::size_t i = 0; i < rooms.size() && met.points.size() == before;) {
            const double apart = distance(s.front[i], edge[0], edge[1]) - reach - met.least;
            if (apart > 0)  // until the vehicle has come so far, it cannot be nearer than it was
                i += 1 + static_cast<std::size_t>(apart / s.krok);
            else
                meet(rooms[i++], edge, met);
        }
        return met.points.size() > before;
    }
};

// Straight on behind the second of two traces.
Trace beyond(const Trace& from, const Trace& to, double length) {
    Trace ends;
    for (std::size_t i = 0; i < to.size(); ++i) ends.push_back(to[i] + unit(to[i] - from[i]) * length);
    return ends;
}

std::vector<Part> partsOf(const Swept& s) {
    const auto& [name, length, width, L, FO, RO, czlon] = s.pojazd;
    std::vector parts{Part(s, s.rear, beyond(s.rear, s.front, FO)), Part(s, s.rear, beyond(s.front, s.rear, RO))};
    if (s.czlon) {
        const auto& [hitch, axle] = *s.czlon;
        const double tail = length - FO - L - czlon->hitch - czlon->L2;  // swings out where a bend begins
        parts.emplace_back(s, axle, hitch);
        if (tail > 0) parts.emplace_back(s, axle, beyond(hitch, axle, tail));
    }
    return parts;
}

}  // namespace

double pole_wielokata(std::span<const GcGePoint2d> ring) { return std::abs(host::area(ring)); }

Trace obwiednia_polygon(const Swept& s) {
    // On a straight road both corners of a side reach equally far: then it is always the front one.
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
    const Ring measured(Trace(ring.begin(), ring.end()));
    Met met;
    for (const auto& obstacle : przeszkody) meet(measured, obstacle, met);
    return verdict(met, margines);
}

Clearance collisionOfBodies(const Swept& s, std::span<const Trace> obstacles, double margin) {
    const auto parts = partsOf(s);
    Met met;
    const auto meetUntilHit = [&](Line obstacle) {
        for (std::size_t i = 1; i < obstacle.size(); ++i)
            for (const auto& part : parts)
                if (part.hits(s, obstacle.subspan(i - 1, 2), met)) return;
    };
    for (const auto& obstacle : obstacles) meetUntilHit(obstacle);
    return verdict(met, margin);
}

}  // namespace orve_sweptpath_core
