#include "drawing.h"

#include <algorithm>
#include <cmath>
#include <numbers>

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

// Round sides are followed in steps of a degree: on a radius of 100 m the chords leave the curve by 4 mm.
constexpr double kStep = std::numbers::pi / 180;

int stepsOf(host::GcGePoint3d from, host::GcGePoint3d middle, host::GcGePoint3d to) {
    const host::GcGePoint3d chord{(from.x + to.x) / 2, (from.y + to.y) / 2, (from.z + to.z) / 2};
    const double turn = 4 * std::atan2(middle.distanceTo(chord), from.distanceTo(to) / 2);
    return std::max(1, static_cast<int>(std::ceil(turn / kStep)));
}

// Sides lie between whole parameters.
Points cornersOf(const host::GcDbCurve& polyline, Ends ends) {
    const auto at = [&](double parameter) { return *polyline.getPointAtParam(parameter); };
    const int sides =
        static_cast<int>(std::lround(*polyline.getEndParam())) - (polyline.isClosed() && ends == Ends::kOpen);
    auto corner = at(0);
    Points points{{corner.x, corner.y}};
    for (int side = 0; side < sides; ++side) {
        const auto next = at(side + 1);
        const int steps = stepsOf(corner, at(side + 0.5), next);
        for (int step = 1; step < steps; ++step) {
            const auto point = at(side + static_cast<double>(step) / steps);
            points.push_back({point.x, point.y});
        }
        points.push_back({next.x, next.y});
        corner = next;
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
    if (curve->className().ends_with("Polyline")) return cornersOf(*curve, ends);
    auto outline = orve_downcast_core::obrys(*curve);
    return outline ? std::optional(std::move(outline->points)) : std::nullopt;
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
