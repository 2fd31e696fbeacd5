#include "host/curves.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

#include "host/entities.h"
#include "host/world.h"

namespace host {

namespace {

constexpr double kFullTurn = 2 * std::numbers::pi;
constexpr int kChordsPerSpan = 128;  // of a spline: keeps its length right to some millionths

GcGePoint3d along(GcGePoint3d from, GcGePoint3d to, double share) {
    return {from.x + (to.x - from.x) * share, from.y + (to.y - from.y) * share, from.z + (to.z - from.z) * share};
}

GcGeVector3d scaled(GcGeVector3d v, double factor) { return {v.x * factor, v.y * factor, v.z * factor}; }
double lengthOf(GcGeVector3d v) { return std::hypot(v.x, v.y, v.z); }
double radians(double degrees) { return degrees * std::numbers::pi / 180; }

GcGePoint3d onRound(const Piece& piece, double angle) {
    double c = std::cos(angle), s = std::sin(angle);
    auto& centre = *piece.centre;
    return {centre.x + c * piece.u.x + s * piece.v.x, centre.y + c * piece.u.y + s * piece.v.y,
            centre.z + c * piece.u.z + s * piece.v.z};
}

// The length of an elliptic arc, by Gauss's rule on short steps.
double ellipticLength(const Piece& piece, double from, double to) {
    static constexpr std::array<std::pair<double, double>, 3> rule{
        std::pair(0.0, 8.0 / 9), std::pair(-0.7745966692414834, 5.0 / 9), std::pair(0.7745966692414834, 5.0 / 9)};
    int steps = std::max(1, static_cast<int>(std::ceil(std::abs(to - from) * 24)));
    double half = (to - from) / steps / 2, sum = 0;
    for (int i = 0; i < steps; ++i)
        for (auto [place, weight] : rule) {
            double angle = from + half * (2 * i + 1 + place), c = std::cos(angle), s = std::sin(angle);
            sum += weight * std::hypot(c * piece.v.x - s * piece.u.x, c * piece.v.y - s * piece.u.y,
                                       c * piece.v.z - s * piece.u.z);
        }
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

// A segment of a flat polyline; the bulge is the tangent of a quarter of the arc's angle, positive to the left.
Piece segment(const Object& entity, double from, GcGePoint3d a, GcGePoint3d b, double bulge) {
    auto start = toWorld(entity, a), end = toWorld(entity, b);
    double chord = std::hypot(b.x - a.x, b.y - a.y);
    if (bulge == 0 || chord == 0) return line(from, start, end);
    double radius = chord * (1 + bulge * bulge) / (4 * bulge), apart = chord * (1 - bulge * bulge) / (4 * bulge);
    GcGePoint3d centre{(a.x + b.x) / 2 - (b.y - a.y) / chord * apart, (a.y + b.y) / 2 + (b.x - a.x) / chord * apart,
                       a.z};
    double first = std::atan2(a.y - centre.y, a.x - centre.x), turn = 4 * std::atan(bulge);
    auto middle = toWorld(entity, centre);
    auto edge = [&](double x, double y) {
        auto p = toWorld(entity, {centre.x + x, centre.y + y, centre.z});
        return GcGeVector3d{p.x - middle.x, p.y - middle.y, p.z - middle.z};
    };
    radius = std::abs(radius);
    auto piece = round(middle, edge(radius, 0), edge(0, radius), first, first + turn);
    piece.from = from;
    piece.to = from + 1;
    piece.start = start;  // exactly the given points
    piece.end = end;
    return piece;
}

struct Vertex {
    GcGePoint3d point;
    double bulge = 0;
};

std::vector<Vertex> verticesOf(const Object& polyline) {
    std::vector<Vertex> vertices;
    double elevation = realOf(polyline, 38);
    for (auto& group : polyline.groups) {
        if (group.restype == 10)
            vertices.push_back({pointOf({.groups = {group}}, 10, {0, 0, elevation})});
        else if (group.restype == 42 && !vertices.empty())
            vertices.back().bulge = group.rreal();
    }
    for (auto& part : polyline.parts)
        if (part.type == "VERTEX") vertices.push_back({pointOf(part, 10)});
    return vertices;
}

void addChain(Curve& curve, const Object& entity, const std::vector<Vertex>& vertices) {
    for (std::size_t i = 0; i + 1 < vertices.size(); ++i)
        curve.pieces.push_back(
            segment(entity, static_cast<double>(i), vertices[i].point, vertices[i + 1].point, vertices[i].bulge));
    if (curve.closed && vertices.size() > 1)
        curve.pieces.push_back(segment(entity, static_cast<double>(vertices.size() - 1), vertices.back().point,
                                       vertices.front().point, vertices.back().bulge));
}

void addPolyline(Curve& curve, const Object& entity) {
    curve.closed = (wholeOf(entity, 70) & 1) != 0;
    addChain(curve, entity, verticesOf(entity));
}

// The boundaries of a hatch, if all of them are polylines.
std::vector<Curve> boundariesOf(const Object& hatch) {
    std::vector<std::vector<Vertex>> chains;
    auto first = std::ranges::find(hatch.groups, 91, &resbuf::restype);
    auto last = std::find_if(first, hatch.groups.end(), [](auto& group) { return group.restype == 75; });
    for (auto& group : std::span(first, last)) {
        if (group.restype == 92) {
            if ((group.rint() & 2) == 0) return {};
            chains.emplace_back();
        }
        if (group.restype == 10 && !chains.empty()) chains.back().push_back({pointOf({.groups = {group}}, 10)});
        if (group.restype == 42 && !chains.empty() && !chains.back().empty())
            chains.back().back().bulge = group.rreal();
    }
    std::vector<Curve> boundaries;
    for (auto& vertices : chains)
        if (vertices.size() > 1) addChain(boundaries.emplace_back(Curve{.closed = true}), hatch, vertices);
    return boundaries;
}

void addRound(Curve& curve, const Object& entity) {
    auto centre = pointOf(entity, 10);
    GcGeVector3d u, v;
    double from = 0, to = kFullTurn;
    if (entity.type == "ELLIPSE") {
        auto major = pointOf(entity, 11, {1, 0, 0});
        auto normal = pointOf(entity, 210, {0, 0, 1});
        double ratio = realOf(entity, 40, 1);
        u = {major.x, major.y, major.z};
        v = scaled({normal.y * u.z - normal.z * u.y, normal.z * u.x - normal.x * u.z, normal.x * u.y - normal.y * u.x},
                   ratio);
        from = realOf(entity, 41);
        to = realOf(entity, 42, kFullTurn);
    } else {
        double radius = realOf(entity, 40);
        auto world = toWorld(entity, centre);
        auto edge = [&](double x, double y) {
            auto p = toWorld(entity, {centre.x + x, centre.y + y, centre.z});
            return GcGeVector3d{p.x - world.x, p.y - world.y, p.z - world.z};
        };
        bool plain = !findGroup(entity, 210);  // exact vectors, without a detour through large coordinates
        u = plain ? GcGeVector3d{radius, 0, 0} : edge(radius, 0);
        v = plain ? GcGeVector3d{0, radius, 0} : edge(0, radius);
        centre = world;
        if (entity.type == "ARC") {
            from = radians(realOf(entity, 50));
            to = radians(realOf(entity, 51));
        }
    }
    while (to <= from) to += kFullTurn;
    curve.closed = std::abs(to - from - kFullTurn) < 1e-9;
    curve.pieces.push_back(round(centre, u, v, from, to));
}

// A point of a spline by de Boor's rule, with weights.
struct Spline {
    std::vector<double> knots;
    std::vector<std::array<double, 4>> control;  // x * w, y * w, z * w, w
    std::size_t degree = 3;

    GcGePoint3d at(double t) const {
        auto span =
            static_cast<std::size_t>(std::upper_bound(knots.begin() + static_cast<std::ptrdiff_t>(degree),
                                                      knots.end() - static_cast<std::ptrdiff_t>(degree) - 1, t) -
                                     knots.begin()) -
            1;
        span = std::clamp(span, degree, control.size() - 1);
        std::vector<std::array<double, 4>> d(control.begin() + static_cast<std::ptrdiff_t>(span - degree),
                                             control.begin() + static_cast<std::ptrdiff_t>(span + 1));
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

void addSpline(Curve& curve, const Object& entity) {
    Spline spline{.degree = static_cast<std::size_t>(std::clamp<std::int64_t>(wholeOf(entity, 71, 3), 1, 25))};
    std::vector<double> weights;
    std::vector<GcGePoint3d> points, fit;
    for (auto& group : entity.groups) {
        if (group.restype == 40) spline.knots.push_back(group.rreal());
        if (group.restype == 41) weights.push_back(group.rreal());
        if (group.restype == 10) points.push_back(pointOf({.groups = {group}}, 10));
        if (group.restype == 11) fit.push_back(pointOf({.groups = {group}}, 11));
    }
    curve.closed = (wholeOf(entity, 70) & 1) != 0;
    bool usable = points.size() > spline.degree && spline.knots.size() == points.size() + spline.degree + 1 &&
                  std::ranges::is_sorted(spline.knots);
    if (!usable) {
        auto& chain = points.empty() ? fit : points;
        for (std::size_t i = 0; i + 1 < chain.size(); ++i)
            curve.pieces.push_back(line(static_cast<double>(i), chain[i], chain[i + 1]));
        return;
    }
    for (std::size_t i = 0; i < points.size(); ++i) {
        double w = weights.size() == points.size() ? weights[i] : 1;
        spline.control.push_back({points[i].x * w, points[i].y * w, points[i].z * w, w});
    }
    for (std::size_t i = spline.degree; i < points.size(); ++i) {
        double from = spline.knots[i], width = spline.knots[i + 1] - from;
        for (int step = 0; width > 0 && step < kChordsPerSpan; ++step) {
            double a = from + width * step / kChordsPerSpan, b = from + width * (step + 1) / kChordsPerSpan;
            auto start = curve.pieces.empty() ? spline.at(a) : curve.pieces.back().end;
            auto piece = line(a, start, spline.at(b));
            piece.to = b;
            curve.pieces.push_back(piece);
        }
    }
}

Curve makeCurve(const Object& entity) {
    Curve curve;
    if (entity.type == "LINE")
        curve.pieces.push_back(line(0, pointOf(entity, 10), pointOf(entity, 11)));
    else if (entity.type == "LWPOLYLINE" || entity.type == "POLYLINE")
        addPolyline(curve, entity);
    else if (entity.type == "CIRCLE" || entity.type == "ARC" || entity.type == "ELLIPSE")
        addRound(curve, entity);
    else if (entity.type == "SPLINE")
        addSpline(curve, entity);
    return curve;
}

const Piece* pieceAt(const Curve& curve, double parameter) {
    if (curve.pieces.empty() || !(parameter >= curve.pieces.front().from) || !(parameter <= curve.pieces.back().to))
        return nullptr;
    auto next = std::ranges::upper_bound(curve.pieces, parameter, {}, &Piece::from);
    return &*std::prev(next);
}

double shareOf(const Piece& piece, double parameter) {
    return piece.to > piece.from ? (parameter - piece.from) / (piece.to - piece.from) : 0;
}

// Twice the area to the left of the way from point to point, seen from the first: products of large coordinates would
// cancel each other.
double areaOf(const Curve& curve) {
    auto first = curve.pieces.front().start;
    double twice = 0;
    for (auto& piece : curve.pieces) {
        auto a = piece.start, b = piece.end;
        twice += (a.x - first.x) * (b.y - first.y) - (b.x - first.x) * (a.y - first.y);
        if (!piece.centre) continue;
        double turn = piece.angleTo - piece.angleFrom;
        twice += (piece.u.x * piece.v.y - piece.v.x * piece.u.y) * (turn - std::sin(turn));
    }
    return std::abs(twice) / 2;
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
    return centre ? onRound(*this, angleFrom + (angleTo - angleFrom) * share) : along(start, end, share);
}

GcGeVector3d Piece::direction(double share) const {
    if (!centre) return {end.x - start.x, end.y - start.y, end.z - start.z};
    double angle = angleFrom + (angleTo - angleFrom) * share, c = std::cos(angle), s = std::sin(angle);
    double forward = angleTo < angleFrom ? -1 : 1;
    return {forward * (c * v.x - s * u.x), forward * (c * v.y - s * u.y), forward * (c * v.z - s * u.z)};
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

const Curve& curveOf(const Object& entity) {
    // Callers ask for many points of one curve in a row.
    static struct {
        const Object* object = nullptr;
        std::uint64_t edits = 0;
        Curve curve = {};
    } last;
    if (last.object != &entity || last.edits != edits()) last = {&entity, edits(), makeCurve(entity)};
    return last.curve;
}

Result<double> GcDbCurve::getStartParam() const {
    auto& curve = curveOf(read());
    if (curve.pieces.empty()) return Gcad::eWrongKind;
    return curve.pieces.front().from;
}

Result<double> GcDbCurve::getEndParam() const {
    auto& curve = curveOf(read());
    if (curve.pieces.empty()) return Gcad::eWrongKind;
    return curve.pieces.back().to;
}

Result<double> GcDbCurve::getDistAtParam(double parameter) const {
    if (auto status = fault("getDistAtParam"); status != Gcad::eOk) return status;
    auto& curve = curveOf(read());
    auto* piece = pieceAt(curve, parameter);
    if (!piece) return Gcad::eBadValue;
    double before = 0;
    for (auto& passed : curve.pieces) {
        if (&passed == piece) break;
        before += passed.length;
    }
    return before + piece->lengthTo(shareOf(*piece, parameter));
}

Result<double> GcDbCurve::getArea() const {
    if (auto status = fault("getArea"); status != Gcad::eOk) return status;
    auto& curve = curveOf(read());
    if (!curve.closed || curve.pieces.empty()) return Gcad::eWrongKind;
    return areaOf(curve);
}

Result<double> GcDbHatch::getArea() const {
    auto boundaries = boundariesOf(read());
    if (boundaries.empty()) return Gcad::eWrongKind;
    double area = 0;
    for (auto& one : boundaries) {  // an island lies within one boundary, what is filled inside it within two
        auto around = std::ranges::count_if(
            boundaries, [&](auto& other) { return &other != &one && surrounds(other, one.pieces.front().start); });
        area += around % 2 == 0 ? areaOf(one) : -areaOf(one);
    }
    return area;
}

// The shape of these is known to the program that made them only.
Result<double> GcDbRegion::getArea() const { return Gcad::eWrongKind; }
Result<double> GcDbMPolygon::getArea() const { return Gcad::eWrongKind; }

Result<GcGePoint3d> GcDbCurve::getPointAtParam(double parameter) const {
    auto* piece = pieceAt(curveOf(read()), parameter);
    if (!piece) return Gcad::eBadValue;
    return piece->at(shareOf(*piece, parameter));
}

Result<GcGePoint3d> GcDbCurve::getPointAtDist(double distance) const {
    if (auto status = fault("getPointAtDist"); status != Gcad::eOk) return status;
    auto& curve = curveOf(read());
    if (curve.pieces.empty() || !(distance >= 0)) return Gcad::eBadValue;
    double left = distance;
    for (auto& piece : curve.pieces) {
        if (left <= piece.length) return piece.at(piece.shareAt(left));
        left -= piece.length;
    }
    if (left > 1e-9 * distance) return Gcad::eBadValue;  // callers that add up steps end a little beyond
    return curve.pieces.back().end;
}

Result<GcGeVector3d> GcDbCurve::getFirstDeriv(double parameter) const {
    auto* piece = pieceAt(curveOf(read()), parameter);
    if (!piece) return Gcad::eBadValue;
    return piece->direction(shareOf(*piece, parameter));
}

GcGePoint3d GcDbCurve::startPoint() const {
    auto& curve = curveOf(read());
    return curve.pieces.empty() ? pointOf(read(), 10) : curve.pieces.front().start;
}

GcGePoint3d GcDbCurve::endPoint() const {
    auto& curve = curveOf(read());
    return curve.pieces.empty() ? pointOf(read(), 10) : curve.pieces.back().end;
}

bool GcDbCurve::isClosed() const { return curveOf(read()).closed; }

Result<GcGePoint3d> GcDbPolyline::getPointAt(int index) const {
    if (auto status = fault("getPointAt"); status != Gcad::eOk) return status;
    auto& curve = curveOf(read());
    int count = numVerts();
    if (index < 0 || index >= count) return Gcad::eBadValue;
    if (curve.pieces.empty()) return startPoint();
    auto place = static_cast<std::size_t>(index);
    return place < curve.pieces.size() ? curve.pieces[place].start : curve.pieces.back().end;
}

double GcDbPolyline::getBulgeAt(int index) const {
    auto vertices = verticesOf(read());
    return index >= 0 && static_cast<std::size_t>(index) < vertices.size()
               ? vertices[static_cast<std::size_t>(index)].bulge
               : 0;
}

}  // namespace host
