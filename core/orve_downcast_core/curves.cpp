#include "curves.h"

#include <cmath>
#include <exception>

#include "gate.h"
#include "orve_boot.h"
#include "orve_downcast_core.h"
#include "support/format.h"

namespace orve_downcast_core {

using host::GcDbCurve;
using host::GcGePoint2d;

namespace {

std::optional<double> aboveZero(double value) { return value > 0 ? std::optional(value) : std::nullopt; }

std::optional<double> areaOf(const auto& shape) try {
    const auto area = shape.getArea();
    return area ? aboveZero(area.value) : std::nullopt;
} catch (const std::exception& error) {
    orve_boot::slad(kModule, "nie udalo sie obliczyc pola obiektu", error);
    return {};
}

struct Messages {
    std::string_view broken, summary;  // of one point; with how many of how many
};

// Points that the curve does not have are left out. So are those that break, but these are recorded.
std::vector<GcGePoint2d> readPoints(int count, const Messages& messages, const auto& read) {
    std::vector<GcGePoint2d> points;
    int skipped = 0;
    for (int i = 0; i < count; ++i) try {
            if (const auto point = read(i)) points.push_back({point.value.x, point.value.y});
        } catch (const std::exception& error) {
            ++skipped;
            orve_boot::slad(kModule, messages.broken, error);
        }
    if (skipped > 0) orve_boot::slad(kModule, support::fill(messages.summary, skipped, count));
    return points;
}

}  // namespace

std::optional<double> curve_len(const GcDbCurve& c) try {
    if (c.empty()) return {};
    auto start = c.getStartParam(), end = c.getEndParam();
    if (!start || !end) return {};
    auto before = c.getDistAtParam(*start), whole = c.getDistAtParam(*end);
    return before && whole ? aboveZero(*whole - *before) : std::nullopt;
} catch (const std::exception& error) {
    orve_boot::slad(kModule, "nie udalo sie zmierzyc dlugosci obiektu", error);
    return {};
}

std::optional<double> curve_area(const GcDbCurve& c) { return c.empty() ? std::nullopt : areaOf(c); }

bool curve_closed(const GcDbCurve& c) { return !c.empty() && c.isClosed(); }

Middle curve_mid(const GcDbCurve& c) try {
    auto start = c.getStartParam(), end = c.getEndParam();
    if (!start || !end) return {};
    const double middle = (*start + *end) / 2;
    auto point = c.getPointAtParam(middle);
    if (!point) return {};
    auto tangent = c.getFirstDeriv(middle);
    return {*point, tangent ? std::atan2(tangent->y, tangent->x) : 0};
} catch (const std::exception& error) {
    orve_boot::slad(kModule, "nie udalo sie wyznaczyc srodka obiektu (opis nie zostanie postawiony)", error);
    return {};
}

std::vector<GcGePoint2d> curve_points(const GcDbCurve& c, int n) {
    const auto length = curve_len(c);
    if (!length || n < 2) return {};
    return readPoints(n + 1,
                      {"nie udalo sie odczytac punktu na obiekcie",
                       "ksztalt obiektu odczytany niedokladnie: pominieto %d z %d probek"},
                      [&](int i) { return c.getPointAtDist(*length * i / n); });
}

std::vector<GcGePoint2d> curve_verts(const GcDbCurve& pline) {
    const auto polyline = pline.empty() ? std::nullopt : pline.typed<host::GcDbPolyline>();
    if (!polyline) return {};
    return readPoints(polyline->numVerts(),
                      {"nie udalo sie odczytac wierzcholka polilinii",
                       "polilinia odczytana niekompletnie: pominieto %d z %d wierzcholkow"},
                      [&](int i) { return polyline->getPointAt(i); });
}

// as_curve alone would speak of the build when somebody picks a text that was drawn a moment ago.
std::optional<GcDbCurve> curveIn(const host::GcDbObject& ent) {
    const auto typed = as_typed(ent);
    return typed ? typed->typed<GcDbCurve>() : as_curve(ent);
}

std::optional<Geometry> geom(const host::GcDbObject& ent) {
    const auto c = curveIn(ent);
    const auto length = c ? curve_len(*c) : std::nullopt;
    if (!length) return {};
    const bool closed = curve_closed(*c);
    const auto [mid, kat] = curve_mid(*c);
    return Geometry{.typ = c->className(),
                    .len = *length,
                    .area = closed ? curve_area(*c) : std::nullopt,
                    .closed = closed,
                    .mid = mid ? std::optional(GcGePoint2d{mid->x, mid->y}) : std::nullopt,
                    .kat = kat,
                    .verts = curve_verts(*c)};
}

std::optional<Outline> obrys(const host::GcDbObject& ent) {
    const auto c = curveIn(ent);
    if (!c) return {};
    Outline outline{.closed = curve_closed(*c)};
    if (c->typed<host::GcDbPolyline>()) {
        outline.points = curve_verts(*c);
    } else if (c->typed<host::GcDbLine>()) {
        const auto start = c->startPoint(), end = c->endPoint();
        outline.points = {{start.x, start.y}, {end.x, end.y}};
    } else {
        outline.points = curve_points(*c);
    }
    return outline.points.size() >= 2 ? std::optional(outline) : std::nullopt;
}

std::optional<double> powierzchnia(const host::GcDbObject& ent) {
    const auto typed = as_typed(ent);
    if (!typed) return {};
    if (const auto curve = typed->typed<GcDbCurve>()) return areaOf(*curve);
    if (const auto hatch = typed->typed<host::GcDbHatch>()) return areaOf(*hatch);
    if (const auto region = typed->typed<host::GcDbRegion>()) return areaOf(*region);
    if (const auto polygon = typed->typed<host::GcDbMPolygon>()) return areaOf(*polygon);
    return {};
}

}  // namespace orve_downcast_core
