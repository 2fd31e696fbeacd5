#include <algorithm>
#include <cmath>
#include <limits>

#include "tracking.h"

namespace orve_sweptpath_core {

namespace {

using host::cross;
using host::distance;
using Line = std::span<const GcGePoint2d>;

constexpr double kRounding = 1e-6;  // metres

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

void compare(Line line, Line edge, Met& met) {
    const auto before = met.points.size();
    const auto c = edge[0], d = edge[1];
    for (std::size_t i = 1; i < line.size(); ++i) {
        const auto a = line[i - 1], b = line[i];
        if (const auto share = crossing(a, b, c, d))
            met.points.push_back(a + (b - a) * *share);
        else
            met.least =
                std::min({met.least, distance(a, c, d), distance(b, c, d), distance(c, a, b), distance(d, a, b)});
    }
    if (met.points.size() == before && covers(line, c)) met.points.push_back(c);
}

// Lines round places along a way. From a place that lies far off, the next ones are passed over: with each metre of way
// they come nearer by a metre at most.
class Way {
public:
    void add(std::vector<Trace> lines) {
        const auto& first = lines[0];
        const auto middle = first[0] + (first[first.size() / 2] - first[0]) * 0.5;
        for (const auto& line : lines)
            for (const auto point : line) reach = std::max(reach, distance(middle, point));
        const double walked = places.empty() ? 0 : places.back().walked + distance(places.back().middle, middle);
        places.push_back({std::move(lines), middle, walked});
    }

    void meet(Line edge, Met& met) const {
        for (auto at = places.begin(); at != places.end();) {
            const double apart = distance(at->middle, edge[0], edge[1]) - reach - met.least - kRounding;
            if (apart <= 0)
                for (const auto& line : at->lines) compare(line, edge, met);
            at = std::ranges::upper_bound(at + 1, places.end(), at->walked + apart, {}, &Place::walked);
        }
    }

private:
    struct Place {
        std::vector<Trace> lines;
        GcGePoint2d middle;
        double walked;  // from the first place
    };
    std::vector<Place> places;
    double reach = 0;  // no line lies farther from the middle of its place
};

Clearance verdict(const Met& met, double margin) {
    if (!met.points.empty()) return {.kolizje = met.points, .min_odleg = 0, .ok = false};
    const double clearance = std::isinf(met.least) ? 0 : met.least;
    return {.kolizje = {}, .min_odleg = clearance, .ok = clearance >= margin};
}

// The outline of each body at each station, and what its sides sweep from the one before.
std::vector<Way> waysOfBodies(const Swept& s) {
    std::vector<Way> ways;
    const auto add = [&](auto bodyAt) {
        Way& way = ways.emplace_back();
        Trace before;
        for (std::size_t i = 0; i < s.front.size(); ++i) {
            const Trace body = bodyAt(i);
            std::vector<Trace> lines{body};
            for (std::size_t j = 1; j < before.size(); ++j)
                lines.push_back({before[j - 1], before[j], body[j], body[j - 1], before[j - 1]});
            way.add(std::move(lines));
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
    return ways;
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
    Way sides;
    for (std::size_t i = 1; i < ring.size(); ++i) sides.add({{ring[i - 1], ring[i]}});
    Met met;
    for (const Line obstacle : przeszkody) {
        const auto before = met.points.size();
        for (std::size_t i = 1; i < obstacle.size(); ++i) sides.meet(obstacle.subspan(i - 1, 2), met);
        if (met.points.size() == before && obstacle.size() > 1 && covers(ring, obstacle[0]))
            met.points.push_back(obstacle[0]);
    }
    return verdict(met, margines);
}

Clearance collisionOfBodies(const Swept& s, std::span<const Trace> obstacles, double margin) {
    const auto ways = waysOfBodies(s);
    Met met;
    for (const Line obstacle : obstacles) {
        Met one{.least = met.least};
        for (std::size_t i = 1; i < obstacle.size() && one.points.empty(); ++i)
            for (const auto& way : ways) way.meet(obstacle.subspan(i - 1, 2), one);
        met.least = one.least;
        if (!one.points.empty()) met.points.push_back(one.points[0]);
    }
    return verdict(met, margin);
}

}  // namespace orve_sweptpath_core
