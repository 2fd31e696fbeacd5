#include "host/drawing/curves.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>
#include <span>

#include "host/drawing/plane.h"

namespace host {

namespace {

constexpr double kFullTurn = 2 * std::numbers::pi;
constexpr int kHighestDegree = 25;

double radians(double degrees) { return degrees * std::numbers::pi / 180; }

GcGePoint3d onRound(const Piece& piece, double angle) {
    return *piece.centre + piece.u * std::cos(angle) + piece.v * std::sin(angle);
}

GcGeVector3d tangent(const Piece& piece, double angle) {
    return piece.v * std::cos(angle) + piece.u * -std::sin(angle);
}

// The length of an elliptic arc, by Gauss's rule on short steps.
double ellipticLength(const Piece& piece, double from, double to) {
    static constexpr std::array<std::pair<double, double>, 3> rule{
        std::pair(0.0, 8.0 / 9), std::pair(-0.7745966692414834, 5.0 / 9), std::pair(0.7745966692414834, 5.0 / 9)};
    int steps = std::max(1, static_cast<int>(std::ceil(std::abs(to - from) * 24)));
    double half = (to - from) / steps / 2, sum = 0;
    for (int i = 0; i < steps; ++i)
        for (auto [place, weight] : rule) sum += weight * lengthOf(tangent(piece, from + half * (2 * i + 1 + place)));
    return std::abs(half) * sum;
}

bool isCircular(const Piece& piece) {
    double u = lengthOf(piece.u), v = lengthOf(piece.v);
    return std::abs(u - v) <= 1e-12 * std::max(u, v);
}

Piece line(double from, GcGePoint3d start, GcGePoint3d end) {
    return {.from = from, .to = from + 1, .start = start, .end = end, .length = start.distanceTo(end)};
}

Piece round(GcGePoint3d centre, GcGeVector3d u, GcGeVector3d v, double from, double to) {
    Piece piece{.from = from, .to = to, .centre = centre, .u = u, .v = v, .angleFrom = from, .angleTo = to};
    piece.length = isCircular(piece) ? lengthOf(u) * std::abs(to - from) : ellipticLength(piece, from, to);
    piece.start = onRound(piece, from);
    piece.end = onRound(piece, to);
    return piece;
}

// Where an arc ends that begins at an angle: ahead of that, and not after more than a full turn.
double endOfArc(double from, double to) {
    if (to > from && to - from < kFullTurn + 1e-9) return to;
    double turn = std::fmod(to - from, kFullTurn);
    return from + (turn > 0 ? turn : turn + kFullTurn);
}

// A segment of a flat polyline.
Piece segment(const Plane& plane, double from, const Vertex& first, GcGePoint3d b) {
    auto [a, bulge] = first;
    auto start = plane.toWorld(a), end = plane.toWorld(b);
    double chord = std::hypot(b.x - a.x, b.y - a.y);
    if (bulge == 0 || chord == 0) return line(from, start, end);
    double radius = std::abs(chord * (1 + bulge * bulge) / (4 * bulge));
    double apart = chord * (1 - bulge * bulge) / (4 * bulge);
    GcGePoint3d centre{(a.x + b.x) / 2 - (b.y - a.y) / chord * apart, (a.y + b.y) / 2 + (b.x - a.x) / chord * apart,
                       a.z};
    double angle = std::atan2(a.y - centre.y, a.x - centre.x);
    auto piece = round(plane.toWorld(centre), plane.toWorld(GcGeVector3d{radius, 0, 0}),
                       plane.toWorld(GcGeVector3d{0, radius, 0}), angle, angle + 4 * std::atan(bulge));
    piece.from = from;
    piece.to = from + 1;
    piece.start = start;  // exactly the given points
    piece.end = end;
    return piece;
}

// Vertices that only steer a fitted curve, or list the faces of a mesh, are no points of it.
bool isDrawn(const Object& part) {
    auto flags = wholeOf(part, 70);
    return part.type == "VERTEX" && (flags & 16) == 0 && (flags & (64 | 128)) != 128;
}

std::vector<Vertex> verticesIn(std::span<const resbuf> groups, double height) {
    std::vector<Vertex> vertices;
    for (auto& group : groups)
        if (group.restype == 10)
            vertices.push_back({pointIn(group, {0, 0, height})});
        else if (group.restype == 42 && !vertices.empty())
            vertices.back().bulge = group.rreal();
    return vertices;
}

std::vector<Vertex> verticesOf(const Object& polyline) {
    if (polyline.type == "LWPOLYLINE") return verticesIn(polyline.groups, realOf(polyline, 38));
    std::vector<Vertex> vertices;
    for (auto& part : polyline.parts)
        if (isDrawn(part)) vertices.push_back({pointOf(part, 10), realOf(part, 42)});
    return vertices;
}

void addChain(Curve& curve, const Plane& plane) {
    auto& vertices = curve.vertices;
    const auto count = vertices.size();
    const auto segments = curve.closed || count < 2 ? count : count - 1;  // a single vertex is a curve without length
    curve.pieces.reserve(segments);
    for (std::size_t i = 0; i < segments; ++i)
        curve.pieces.push_back(segment(plane, static_cast<double>(i), vertices[i], vertices[(i + 1) % count].point));
}

void addRound(Curve& curve, const Object& entity, const Plane& plane) {
    auto centre = pointOf(entity, 10);
    GcGeVector3d u, v;
    double from = 0, to = kFullTurn;
    if (entity.type == "ELLIPSE") {  // in world coordinates
        u = pointOf(entity, 11, {1, 0, 0}) - GcGePoint3d();
        v = cross(plane.normal(), u) * realOf(entity, 40, 1);
        from = realOf(entity, 41);
        to = realOf(entity, 42, kFullTurn);
    } else {
        double radius = realOf(entity, 40);
        centre = plane.toWorld(centre);
        u = plane.toWorld(GcGeVector3d{radius, 0, 0});
        v = plane.toWorld(GcGeVector3d{0, radius, 0});
        if (entity.type == "ARC") {
            from = radians(realOf(entity, 50));
            to = radians(realOf(entity, 51));
        }
    }
    to = endOfArc(from, to);
    curve.closed = std::abs(to - from - kFullTurn) < 1e-9;
    curve.pieces.push_back(round(centre, u, v, from, to));
}

// A point of a spline by de Boor's rule, with weights.
struct Spline {
    std::vector<double> knots;
    std::vector<std::array<double, 4>> control;  // x * w, y * w, z * w, w
    std::size_t degree = 3;

    void add(GcGePoint3d p, double w = 1) { control.push_back({p.x * w, p.y * w, p.z * w, w}); }
    GcGePoint3d at(double t) const {
        auto span =
            static_cast<std::size_t>(std::upper_bound(knots.begin() + static_cast<std::ptrdiff_t>(degree),
                                                      knots.end() - static_cast<std::ptrdiff_t>(degree) - 1, t) -
                                     knots.begin()) -
            1;
        span = std::clamp(span, degree, control.size() - 1);
        std::array<std::array<double, 4>, kHighestDegree + 1> d = {};
        std::copy_n(control.begin() + static_cast<std::ptrdiff_t>(span - degree), degree + 1, d.begin());
        for (std::size_t level = 1; level <= degree; ++level)
            for (std::size_t j = degree; j >= level; --j) {
                double low = knots[j + span - degree], high = knots[j + 1 + span - level];
                double share = high > low ? (t - low) / (high - low) : 0;
                for (std::size_t k = 0; k < 4; ++k) d[j][k] = (1 - share) * d[j - 1][k] + share * d[j][k];
            }
        auto& [x, y, z, w] = d[degree];
        return w == 0 ? GcGePoint3d{x, y, z} : GcGePoint3d{x / w, y / w, z / w};
    }
};

// The natural cubic spline through points, which other programs draw where a file gives only these; its parameter grows
// with the distance between them. Its slopes at the points solve a tridiagonal system: on the way there each one is
// expressed by the next, on the way back they are filled in. Each span is then a Bézier curve of its own.
Spline splineThrough(const std::vector<GcGePoint3d>& points) {
    const auto last = points.size() - 1;
    auto chord = [&](std::size_t i) { return points[i].distanceTo(points[i + 1]); };
    auto rise = [&](std::size_t i) { return (points[i + 1] - points[i]) * (1 / chord(i)); };
    std::vector<GcGeVector3d> slopes{rise(0) * 1.5};
    std::vector<double> ofNext{0.5};  // the share of the next slope that each one lacks
    for (std::size_t i = 1; i < last; ++i) {
        double before = chord(i), after = chord(i - 1), whole = 2 * (before + after) - before * ofNext.back();
        slopes.push_back(((rise(i - 1) * 3 + slopes.back() * -1) * before + rise(i) * (3 * after)) * (1 / whole));
        ofNext.push_back(after / whole);
    }
    slopes.push_back((rise(last - 1) * 3 + slopes.back() * -1) * (1 / (2 - ofNext.back())));
    for (auto i = last; i-- > 0;) slopes[i] = slopes[i] + slopes[i + 1] * -ofNext[i];

    Spline spline{.knots = {0, 0}};
    for (std::size_t i = 0; i < last; ++i) {
        double from = spline.knots.back(), third = chord(i) / 3;
        spline.add(points[i]);
        spline.add(points[i] + slopes[i] * third);
        spline.add(points[i + 1] + slopes[i + 1] * -third);
        spline.knots.insert(spline.knots.end(), {from, from, from + chord(i)});
    }
    spline.add(points.back());
    spline.knots.insert(spline.knots.end(), 3, spline.knots.back());
    return spline;
}

void addSpans(Curve& curve, const Spline& spline) {
    std::vector<std::size_t> spans;  // that have a length
    for (std::size_t i = spline.degree; i < spline.control.size(); ++i)
        if (spline.knots[i + 1] > spline.knots[i]) spans.push_back(i);
    if (spans.empty()) return;
    // 128 keep its length right to some millionths. Where there are thousands of spans, each bends little.
    const auto chords = static_cast<int>(std::clamp<std::size_t>(200'000 / spans.size(), 16, 128));
    // While it grows, memory is taken and given back for each spline, which takes far longer than to fill it.
    curve.pieces.reserve(spans.size() * static_cast<std::size_t>(chords));
    for (const auto i : spans) {
        double from = spline.knots[i], width = spline.knots[i + 1] - from;
        for (int step = 0; step < chords; ++step) {
            double a = from + width * step / chords, b = from + width * (step + 1) / chords;
            auto start = curve.pieces.empty() ? spline.at(a) : curve.pieces.back().end;
            auto piece = line(a, start, spline.at(b));
            piece.to = b;
            curve.pieces.push_back(piece);
        }
    }
}

void addSpline(Curve& curve, const Object& entity) {
    Spline spline{.degree =
                      static_cast<std::size_t>(std::clamp<std::int64_t>(wholeOf(entity, 71, 3), 1, kHighestDegree))};
    std::vector<double> weights;
    std::vector<GcGePoint3d> points, fit;
    for (auto& group : entity.groups) {
        if (group.restype == 40) spline.knots.push_back(group.rreal());
        if (group.restype == 41) weights.push_back(group.rreal());
        if (group.restype == 10) points.push_back(pointIn(group));
        if (group.restype == 11) fit.push_back(pointIn(group));
    }
    curve.closed = (wholeOf(entity, 70) & 1) != 0;
    if (points.empty()) {
        auto repeated = std::ranges::unique(fit);
        fit.erase(repeated.begin(), repeated.end());
        if (fit.size() > 1) addSpans(curve, splineThrough(fit));
        return;
    }
    bool usable = points.size() > spline.degree && spline.knots.size() == points.size() + spline.degree + 1 &&
                  std::ranges::is_sorted(spline.knots);
    if (!usable) {
        for (std::size_t i = 0; i + 1 < points.size(); ++i)
            curve.pieces.push_back(line(static_cast<double>(i), points[i], points[i + 1]));
        return;
    }
    for (std::size_t i = 0; i < points.size(); ++i)
        spline.add(points[i], weights.size() == points.size() ? weights[i] : 1);
    addSpans(curve, spline);
}

// An edge of a hatch's boundary, which is written nearly as the entity of its kind.
Curve edgeOf(std::span<const resbuf> groups) {
    Object edge{.groups = {groups.begin(), groups.end()}};
    double from = realOf(edge, 50), to = realOf(edge, 51);
    if (wholeOf(edge, 73, 1) == 0) std::tie(from, to) = std::pair(-to, -from);  // clockwise
    switch (wholeOf(edge, 72)) {
        case 1: edge.type = "LINE"; break;
        case 2:
            edge.type = "ARC";
            edge.groups.insert(edge.groups.begin(), {{50, from}, {51, to}});
            break;
        case 3:
            edge.type = "ELLIPSE";
            edge.groups.insert(edge.groups.begin(), {{41, radians(from)}, {42, radians(to)}});
            break;
        default:
            edge.type = "SPLINE";
            edge.groups.push_back({71, wholeOf(edge, 94, 3)});
            for (auto& group : edge.groups)
                if (group.restype == 42) group.restype = 41;  // weights
    }
    return curveOf(edge);
}

// The stretches that begin with a group of that code.
std::vector<std::span<const resbuf>> split(std::span<const resbuf> groups, int code) {
    std::vector<std::span<const resbuf>> stretches;
    for (auto begin = std::ranges::find(groups, code, &resbuf::restype); begin != groups.end();) {
        auto end = std::find_if(begin + 1, groups.end(), [&](auto& group) { return group.restype == code; });
        stretches.emplace_back(begin, end);
        begin = end;
    }
    return stretches;
}

bool surrounds(const Curve& boundary, GcGePoint3d p) {
    bool inside = false;
    for (auto& piece : boundary.pieces) {
        auto a = piece.start, b = piece.end;
        if ((a.y > p.y) != (b.y > p.y) && p.x < a.x + (b.x - a.x) * (p.y - a.y) / (b.y - a.y)) inside = !inside;
    }
    return inside;
}

}  // namespace

GcGePoint3d Piece::at(double share) const {
    if (share <= 0) return start;
    if (share >= 1) return end;
    return centre ? onRound(*this, angleFrom + (angleTo - angleFrom) * share) : start + (end - start) * share;
}

GcGeVector3d Piece::direction(double share) const {
    if (!centre) return end - start;
    return tangent(*this, angleFrom + (angleTo - angleFrom) * share) * (angleTo < angleFrom ? -1 : 1);
}

double Piece::lengthTo(double share) const {
    if (!centre || isCircular(*this)) return length * share;
    return ellipticLength(*this, angleFrom, angleFrom + (angleTo - angleFrom) * share);
}

double Piece::shareAt(double distance) const {
    if (length == 0) return 0;
    if (!centre || isCircular(*this)) return distance / length;
    double low = 0, high = 1;
    for (int i = 0; i < 50; ++i) (lengthTo((low + high) / 2) < distance ? low : high) = (low + high) / 2;
    return (low + high) / 2;
}

double Piece::shareOf(double parameter) const { return to > from ? (parameter - from) / (to - from) : 0; }

const Piece* Curve::pieceAt(double parameter) const {
    if (pieces.empty() || !(parameter >= pieces.front().from) || !(parameter <= pieces.back().to)) return nullptr;
    return &*std::prev(std::ranges::upper_bound(pieces, parameter, {}, &Piece::from));
}

// Measured from the first point: products of large coordinates would cancel each other.
double Curve::area() const {
    auto first = pieces.front().start;
    double twice = 0;
    for (auto& piece : pieces) {
        twice += dot(cross(piece.start - first, piece.end - first), normal);
        double turn = piece.angleTo - piece.angleFrom;
        if (piece.centre) twice += dot(cross(piece.u, piece.v), normal) * (turn - std::sin(turn));
    }
    return std::abs(twice) / 2;
}

double filledArea(std::span<const Curve> boundaries) {
    double area = 0;
    for (auto& one : boundaries) {  // an island lies within one boundary, what is filled inside it within two
        auto around = std::ranges::count_if(
            boundaries, [&](auto& other) { return &other != &one && surrounds(other, one.pieces.front().start); });
        area += around % 2 == 0 ? one.area() : -one.area();
    }
    return area;
}

Curve curveOf(const Object& entity) {
    const Plane plane(entity);
    Curve curve{.normal = plane.normal()};
    if (entity.type == "LINE") {
        curve.pieces.push_back(line(0, pointOf(entity, 10), pointOf(entity, 11)));
    } else if (entity.type == "LWPOLYLINE" || entity.type == "POLYLINE") {
        curve.closed = (wholeOf(entity, 70) & 1) != 0;
        curve.vertices = verticesOf(entity);
        addChain(curve, plane);
    } else if (entity.type == "CIRCLE" || entity.type == "ARC" || entity.type == "ELLIPSE") {
        addRound(curve, entity, plane);
    } else if (entity.type == "SPLINE") {
        addSpline(curve, entity);
    }
    double length = 0;
    for (auto& piece : curve.pieces) {
        piece.before = length;
        length += piece.length;
    }
    return curve;
}

bool isHatch(const Object& object) { return object.type == "HATCH" || object.type == "MPOLYGON"; }

std::vector<Curve> boundariesOf(const Object& hatch) {
    const Plane plane(hatch);
    const double height = pointOf(hatch, 10).z;
    auto toWorld = [&](GcGePoint3d p) { return plane.toWorld(GcGePoint3d{p.x, p.y, height}); };

    std::vector<Curve> boundaries;
    auto begin = std::ranges::find(hatch.groups, 91, &resbuf::restype);
    auto end = std::find_if(begin, hatch.groups.end(), [](auto& group) { return group.restype == 75; });
    for (auto path : split({begin, end}, 92)) {
        Curve boundary{.closed = true, .normal = plane.normal()};
        if ((path.front().rint() & 2) != 0) {
            boundary.vertices = verticesIn(path, height);
            addChain(boundary, plane);
        } else {
            for (auto edge : split(path, 72))
                std::ranges::move(edgeOf(edge).pieces, std::back_inserter(boundary.pieces));
            for (auto& piece : boundary.pieces) {
                piece.start = toWorld(piece.start);
                piece.end = toWorld(piece.end);
                if (piece.centre) piece.centre = toWorld(*piece.centre);
                piece.u = plane.toWorld(piece.u);
                piece.v = plane.toWorld(piece.v);
            }
        }
        if (!boundary.pieces.empty()) boundaries.push_back(std::move(boundary));
    }
    return boundaries;
}

}  // namespace host
