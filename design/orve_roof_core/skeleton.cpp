#include <algorithm>
#include <cmath>
#include <deque>
#include <iostream>
#include <queue>

#include "outline.h"
#include "support/format.h"

// The straight skeleton of the outline, found with a shrinking wavefront: every edge moves inwards at unit speed,
// parallel to itself. Where two edges meet there is a vertex, which runs along their bisector. The lines that the
// vertices draw are the ridges, hips and valleys.
//
// The vertices form rings. In an edge event an edge shrinks to nothing, and its two vertices become one. In a split
// event an inner corner runs into an edge on the other side of its ring, and the ring falls into two. The events wait
// in a queue, and the earliest comes first. An edge event is certain as long as its two vertices live. A split event is
// a forecast: the inner corner looks again when the time has come, and whenever an edge of its ring gets a new end.
//
// In a building much happens at once: a wing of equal width turns into a line at one moment. So every new vertex
// settles before anything else happens: it is joined to what lies in the same place, and where its two edges run back
// to back, with no space between them, it is drawn in to the nearer neighbour, which leaves a ridge.
namespace orve_roof_core {

double EPS = 1e-7;
bool TRACE = false;

namespace {

struct Edge {
    GcGePoint2d from;
    GcGeVector2d along, inwards;  // of length 1
};

struct Vx {
    GcGePoint2d birth;
    double since;       // when it was born
    int before, after;  // the edges that meet in it
    Vx *prev, *next;
    GcGeVector2d velocity = {};
    bool reflex = false, alive = true;
    double hit_at = 0;  // when it runs into an edge, as things look now
    Vx* hit = nullptr;  // the vertex where that edge begins
};

struct Event {
    double time;
    Vx *a, *b;  // the edge between them vanishes; without b: a runs into an edge
    bool operator>(const Event& other) const { return time > other.time; }
};

void trace(std::string_view form, const auto&... values) {
    if (TRACE) std::cout << "[skel] " << support::fill(form, values...) << '\n';
}

class Wavefront {
public:
    Wavefront(const Outline& outline, double extent, double tolerance) : never_(extent), tolerance_(tolerance) {
        const int n = static_cast<int>(outline.size());
        for (int i = 0; i < n; ++i) {
            const auto along = unit(outline[(i + 1) % n] - outline[i]);
            edges_.push_back({outline[i], along, leftOf(along)});
            vertices_.push_back({outline[i], 0, (i + n - 1) % n, i, nullptr, nullptr});
        }
        for (int i = 0; i < n; ++i) {
            vertices_[i].prev = &vertices_[(i + n - 1) % n];
            vertices_[i].next = &vertices_[(i + 1) % n];
            compute_bisector(vertices_[i]);
        }
        alive_ = n;
        for (int i = 0; i < n; ++i) {
            edge_event(&vertices_[i]);
            if (vertices_[i].reflex) split_event(&vertices_[i]);
        }
    }

    // False when a part of the outline does not shrink to nothing. There is always an end: every event lowers the
    // number of vertices less twice the number of rings, and a ring has at least two.
    bool shrink() {
        while (!events_.empty()) {
            const auto [time, a, b] = events_.top();
            events_.pop();
            if (!a->alive || (b ? a->next != b : a->hit_at != time)) continue;  // overtaken by another event
            now_ = std::max(now_, time);
            if (b)
                collapse(a, b);
            else if (isHitting(a))
                split(a);
        }
        if (alive_) trace("brak zdarzenia, alive=%d", alive_);
        return alive_ == 0;
    }

    Segments ridges;

private:
    GcGePoint2d ray(const Vx* a, double time) const { return a->birth + a->velocity * (time - a->since); }

    void plan(Event event) {
        if (event.time < never_) events_.push(event);
    }

    // So fast that both edges move at unit speed. False where they turn straight back: there is no strip between them.
    bool compute_bisector(Vx& a) {
        const Edge &in = edges_[a.before], &out = edges_[a.after];
        const auto sum = in.inwards + out.inwards;
        if (lengthOf(sum) < EPS) return false;
        a.velocity = sum * (2 / dot(sum, sum));
        a.reflex = cross(in.along, out.along) < -EPS;
        return true;
    }

    // Foresees when the edge that begins in a shrinks to nothing.
    void edge_event(Vx* a) {
        const auto along = edges_[a->after].along;
        const double length = dot(ray(a->next, now_) - ray(a, now_), along);
        const double closing = dot(a->velocity, along) - dot(a->next->velocity, along);
        if (closing > 0) plan({now_ + std::max(0.0, length) / closing, a, a->next});
    }

    // Foresees when the inner corner a runs into an edge.
    void split_event(Vx* a) {
        a->hit_at = never_;
        for (Vx* q = a->next; q != a; q = q->next) hits(a, q);
        plan({a->hit_at, a, nullptr});
    }
    // Whether it runs into the edge that begins in q before all that it is known to run into.
    bool hits(Vx* a, Vx* q) {
        if (q == a || q->next == a) return false;
        const Edge& edge = edges_[q->after];
        const double gap = dot(ray(a, now_) - edge.from, edge.inwards) - now_;
        const double closing = 1 - dot(a->velocity, edge.inwards);
        if (gap < -tolerance_ || closing <= 0) return false;
        const double time = now_ + std::max(0.0, gap) / closing;
        if (!(time < a->hit_at)) return false;
        const auto where = ray(a, time);
        if (dot(where - ray(q, time), edge.along) < -tolerance_) return false;
        if (dot(ray(q->next, time) - where, edge.along) < -tolerance_) return false;
        a->hit_at = time;
        a->hit = q;
        return true;
    }

    void emit(GcGePoint2d a, GcGePoint2d b) {
        if (distance(a, b) > 1e-6) ridges.push_back({a, b});
    }
    void end(Vx* a, GcGePoint2d where) {
        emit(a->birth, where);
        a->alive = false;
        --alive_;
    }
    Vx* begin(GcGePoint2d where, int before, int after, Vx* prev, Vx* next) {
        vertices_.push_back({where, now_, before, after, prev, next});
        ++alive_;
        return prev->next = next->prev = &vertices_.back();
    }
    Vx* join(Vx* a, Vx* b, GcGePoint2d where) {
        end(a, where);
        end(b, where);
        return begin(where, a->before, b->after, a->prev, b->next);
    }
    void collapse(Vx* a, Vx* b) {
        trace("t=%.3f edge alive=%d", now_, alive_);
        const Vx* slower = lengthOf(a->velocity) < lengthOf(b->velocity) ? a : b;  // its place is the more exact one
        settle(join(a, b, ray(slower, now_)));
    }
    bool isHitting(Vx* a) {
        split_event(a);  // the edge may have gone since
        return (a->hit_at - now_) * lengthOf(a->velocity) <= tolerance_;
    }
    void split(Vx* a) {
        trace("t=%.3f split alive=%d", now_, alive_);
        Vx *from = a->hit, *to = from->next;
        const auto where = ray(a, now_);
        end(a, where);
        Vx* left = begin(where, a->before, from->after, a->prev, to);
        Vx* right = begin(where, from->after, a->after, from, a->next);
        settle(left);
        settle(right);
    }

    void settle(Vx* a) {
        while (a->next != a->prev) {
            const auto before = ray(a->prev, now_), after = ray(a->next, now_);
            const double back = distance(before, a->birth), ahead = distance(a->birth, after);
            if (std::min(back, ahead) > tolerance_ && compute_bisector(*a)) return look_ahead(a);
            a = back < ahead ? join(a->prev, a, before) : join(a, a->next, after);
        }
        const auto last = ray(a->next, now_);  // a ring of two has no space inside
        end(a->next, last);
        end(a, last);
    }
    void look_ahead(Vx* a) {
        edge_event(a->prev);
        edge_event(a);
        if (a->reflex) split_event(a);
        for (Vx* other = a->next; other != a; other = other->next)
            if (other->reflex) {
                const bool sooner = hits(other, a->prev);
                if (hits(other, a) || sooner) plan({other->hit_at, other, nullptr});
            }
    }

    const double never_;      // no roof is higher than its outline is wide
    const double tolerance_;  // what lies this close together is one point
    std::vector<Edge> edges_;
    std::deque<Vx> vertices_;  // the dead ones stay: the queue still knows them
    std::priority_queue<Event, std::vector<Event>, std::greater<>> events_;  // the earliest comes first
    double now_ = 0;
    int alive_ = 0;
};

double length(const Segments& segments) {
    double sum = 0;
    for (const auto& [a, b] : segments) sum += distance(a, b);
    return sum;
}

}  // namespace

Skeleton straight_skeleton(const Outline& poly) {
    Outline pts = clean(poly);
    if (pts.size() < 3) return {.err = "za malo wierzcholkow"};
    // Seen from its first corner, an outline in a national grid keeps all its digits.
    const GcGePoint2d corner = pts[0], origin;
    double extent = 0;
    for (auto& p : pts) {
        extent = std::max(extent, distance(corner, p));
        p = origin + (p - corner);
    }
    const double tolerance = 1e-9 * extent + 1e-15 * distance(origin, corner);
    const auto along = unit(pts[1] - origin);
    const auto isFlat = [&](GcGePoint2d p) { return std::abs(cross(along, p - origin)) <= tolerance; };
    if (std::ranges::all_of(pts, isFlat)) {  // nothing to cover
        trace("brak zdarzenia, alive=%d", pts.size());
        return {.ok = true};
    }

    Wavefront wavefront(pts, extent, tolerance);
    const bool whole = wavefront.shrink();
    Segments ridges = clip_ridges_do_obrysu(wavefront.ridges, pts);
    const bool inside = length(ridges) >= length(wavefront.ridges) * (1 - 1e-6);
    for (auto& [a, b] : ridges) a = corner + (a - origin), b = corner + (b - origin);
    return {.ridges = std::move(ridges), .ok = whole && inside};
}

}  // namespace orve_roof_core
