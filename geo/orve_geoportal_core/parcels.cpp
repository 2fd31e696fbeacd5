#include "parcels.h"

#include <algorithm>
#include <cmath>

#include "host/geometry.h"
#include "support/format.h"
#include "support/http.h"
#include "support/number.h"
#include "support/text.h"

namespace orve_geoportal_core {
namespace {

using support::fill;

// The line behind the status; nothing when the service has found nothing.
std::optional<std::string> payload(std::string_view request, GcGePoint2d sent, int srid, std::string_view result) {
    const auto text = http(fill("%s?request=%s&xy=%.3f,%.3f,%d&srid=%d&result=%s", serviceAddresses().ULDK, request,
                                sent.x, sent.y, srid, srid, result));
    const auto lines = support::lines(text);
    if (lines.empty() || support::trim(lines[0]) != "0") return std::nullopt;
    if (lines.size() < 2) throw support::Error("IndexError", "the reply of the parcel service ends too early");
    return std::string(lines[1]);
}

bool holds(const std::vector<Polygon>& polygons, GcGePoint2d point) {
    return std::ranges::any_of(polygons, [&](auto& polygon) { return isInside(point, polygon.front()); });
}

}  // namespace

ServiceAddresses& serviceAddresses() {
    static ServiceAddresses services;
    return services;
}

// A service that is overburdened sends callers on to a server that never stops sending: hence the limits.
std::string http(const std::string& address) {
    return support::repaired(
        support::httpGet({.address = address, .longest = std::chrono::seconds(100), .onlyThisHost = true}));
}

ParcelText uldk(GcGePoint2d sent, int srid) {
    const auto line = payload("GetParcelByXY", sent, srid, "geom_wkt,parcel");
    if (!line) return {};
    const auto fields = support::split(*line, '|');
    return {std::string(fields[0]), std::string(fields.size() > 1 ? fields[1] : "?")};
}

std::string uldk_geom(std::string_view request, GcGePoint2d sent, int srid) {
    return payload(request, sent, srid, "geom_wkt").value_or("");
}

std::optional<double> h_z_nmt(std::string_view resp) {
    const auto words = support::words(resp);
    if (words.empty() || words[0] == "0" || words[0] == "-0") return std::nullopt;
    const auto h = support::readTyped(words[0]);
    return h && *h >= -50 && *h <= 2600 ? h : std::nullopt;
}

std::optional<Found> findAt(GcGePoint2d point, const ParcelQuery& query) {
    std::optional<Found> other;
    for (const int srid : srid_candidates(point))
        for (const bool normal : {true, false}) {
            const auto [wkt, numer] = query(normal ? point : GcGePoint2d{point.y, point.x}, srid);
            const auto polygons = rings_poly(wkt);
            if (polygons.empty()) continue;
            const Found found{numer, polygons, srid, normal || point.x == point.y, holds(polygons, point)};
            if (found.holds) return found;
            if (normal && !other) other = found;
        }
    return other;
}

std::optional<Parcel> dzialka_centralna(GcGePoint2d point, const ParcelQuery& query) {
    auto found = findAt(point, query ? query : uldk);
    if (!found || !found->holds) return std::nullopt;
    Parcel parcel{found->numer, {}, found->srid, found->axis_normal};
    for (auto& polygon : found->polygons) std::ranges::move(polygon, std::back_inserter(parcel.rings));
    return parcel;
}

double wysokosc_opisu(std::span<const GcGePoint2d> ring, double pole) {
    if (pole == 0) pole = std::abs(host::area(ring));
    if (pole == 0) return 3;
    return std::clamp(std::sqrt(std::max(pole, 1.0)) / 60, 1.5, 25.0);
}

// The label has to be written anyway, and its size matters less.
double wysokosc_w_punkcie(GcGePoint2d point) {
    try {
        const auto parcel = dzialka_centralna(point);
        return parcel ? wysokosc_opisu(parcel->rings.front()) : wysokosc_opisu();
    } catch (const std::exception&) {
        return wysokosc_opisu();
    }
}

}  // namespace orve_geoportal_core
