#include "drawing.h"

#include <algorithm>
#include <cmath>
#include <span>

#include "host/commandline.h"
#include "host/entdata.h"
#include "host/geometry.h"
#include "orve_boot.h"
#include "orve_cad_core.h"
#include "orve_downcast_core.h"
#include "support/number.h"
#include "support/text.h"

namespace orve_pipe_impl {

using orve_pipe_core::Points;

namespace {

constexpr std::string_view WARSTWA = "ORVE_RURA";

// Those of many points that the shape needs. At a hundred-thousandth of the length, no bend is too wide or too small.
Points thinned(const Points& all) {
    const double tolerance = 1e-5 * host::lengthOf(all);
    Points kept{all.front()};
    for (std::size_t last = 0, next = 2; next < all.size(); ++next) {
        const auto skipped = std::span(all).subspan(last + 1, next - last - 1);
        const auto fits = [&](auto point) { return host::distance(point, all[last], all[next]) <= tolerance; };
        if (std::ranges::all_of(skipped, fits)) continue;
        last = next - 1;
        kept.push_back(all[last]);
    }
    kept.push_back(all.back());
    return kept;
}

// The way from one parameter to another, seen in so many places. Beyond its end, even by a rounding, a curve has no
// points.
Points between(const host::GcDbCurve& curve, double from, double to, int places) {
    Points points;
    for (int i = 0; i <= places; ++i) {
        const auto point = *curve.getPointAtParam(std::lerp(from, to, static_cast<double>(i) / places));
        points.push_back({point.x, point.y});
    }
    return thinned(points);
}

// Sides lie between whole parameters, and are straight or arcs.
Points alongSides(const host::GcDbCurve& polyline, int sides) {
    Points points;
    for (int side = 0; side < sides; ++side) {
        const bool isStraight = between(polyline, side, side + 1, 2).size() == 2;
        const auto way = between(polyline, side, side + 1, isStraight ? 1 : 512);
        points.insert(points.end(), way.begin() + !points.empty(), way.end());
    }
    return points;
}

// "R12" with the prefix "R": 12. Nobody numbers pipes with more than nine digits.
int numberIn(std::string_view label, std::string_view prefiks) {
    if (!label.starts_with(prefiks)) return 0;
    const auto digits = label.substr(prefiks.size());
    if (digits.size() > 9 || !std::ranges::all_of(digits, [](char c) { return c >= '0' && c <= '9'; })) return 0;
    return static_cast<int>(support::readWhole(digits).value_or(0));
}

}  // namespace

std::optional<Points> shapeOf(host::gds_name en, Ends ends) {
    const auto id = host::gcdbGetObjectId(en);
    const auto entity = id ? host::gcdbOpenGcDbEntity(id.value, host::GcDb::kForRead) : id.status;
    const auto curve = entity ? orve_downcast_core::curveIn(*entity.value) : std::nullopt;
    if (!curve) return {};
    const auto start = curve->getStartParam(), end = curve->getEndParam();
    if (!start || !end) return {};  // a polyline can be without vertices
    if (curve->className().ends_with("Polyline"))
        return alongSides(*curve, static_cast<int>(std::lround(*end)) - (curve->isClosed() && ends == Ends::kOpen));
    // A cable of a kilometre is seen four times a metre.
    return between(*curve, *start, *end, curve->className() == host::GcDbLine::kClass ? 1 : 4096);
}

bool rysuj(const orve_pipe_core::Pipe& pipe, const Label& label) {
    orve_cad_core::zapewnij_warstwe(WARSTWA, {.kolor_idx = 3});
    auto space = orve_cad_core::otworz_model_space();
    if (!space) return false;
    auto ring = pipe.lewa;
    ring.insert(ring.end(), pipe.prawa.rbegin(), pipe.prawa.rend());
    const auto outline = orve_cad_core::closedPolyline(ring);
    outline->setLayer(WARSTWA);
    if (!space->appendGcDbEntity(*outline)) return false;
    if (!label.text.empty())
        orve_boot::attempt("ORVE_RURA.opis", "nie opisalem rury", [&] {
            const auto [x, y] = pipe.os[pipe.os.size() / 2];
            return orve_cad_core::addText(*space, {x, y}, label.text, {.height = label.height, .layer = WARSTWA})
                .status;
        });
    return true;
}

// The groups are read, since texts from files do not give their text otherwise.
int kolejny_numer(std::string_view prefiks) {
    int highest = 0;
    try {
        for (const auto en : host::gcedSSGet("_X").value) {
            const auto groups = host::gcdbEntGet(en);
            if (host::textIn(groups, 8) != WARSTWA) continue;
            if (const auto type = host::textIn(groups, 0); type != "TEXT" && type != "MTEXT") continue;
            highest = std::max(highest, numberIn(support::trim(host::textIn(groups, 1)), prefiks));
        }
    } catch (const std::exception& error) {
        orve_boot::blad("ORVE_RURA.numer", error);  // the pipes are worth more than their numbers
    }
    return highest + 1;
}

}  // namespace orve_pipe_impl
