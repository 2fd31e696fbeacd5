#include <cmath>

#include "orve_geoportal_core.h"
#include "support/error.h"
#include "support/format.h"

namespace orve_geoportal_core {
namespace {

using support::fill;

struct Range {
    double min, max;
    bool holds(double value) const { return min <= value && value <= max; }
};
constexpr Range POLNOC_2000 = {5400000, 6100000};
constexpr Range WSCHOD_1992 = {170000, 880000}, POLNOC_1992 = {120000, 790000};
constexpr double kMillion = 1e6, kHalfZone = 110000;

struct Zone {
    int srid;
    double FE;
};
// PL-2000 carries the number of the zone in the millions of its eastings.
std::optional<Zone> zoneAt(double E) {
    const double number = std::floor(E / kMillion);
    if (number < 5 || number > 8) return std::nullopt;
    return Zone{2171 + static_cast<int>(number), number * kMillion + kMillion / 2};
}

std::optional<int> pasuje(double E, double N) {
    const auto zone = zoneAt(E);
    if (zone && std::abs(E - zone->FE) <= kHalfZone && POLNOC_2000.holds(N)) return zone->srid;
    if (WSCHOD_1992.holds(E) && POLNOC_1992.holds(N)) return PL_1992;
    return std::nullopt;
}

void refuseInfinite(GcGePoint2d point) {
    if (!std::isfinite(point.x) || !std::isfinite(point.y)) throw support::ValueError("the point is not finite");
}

std::string line(std::string_view tag, std::string_view powod) { return fill("\n[%s] %s", tag, powod); }

}  // namespace

Verdict ocen_punkt(GcGePoint2d point) {
    refuseInfinite(point);
    const auto [cx, cy] = point;
    if (const auto srid = pasuje(cx, cy)) return {srid, ""};
    if (const auto swapped = pasuje(cy, cx))
        return {
            {},
            fill("Współrzędne wyglądają na zamienione miejscami. W geoportalu X to PÓŁNOC, a Y to WSCHÓD — w "
                 "rysunku pierwsza liczba to WSCHÓD. Punkt (%.0f, %.0f) nie leży w Polsce, ale (%.0f, %.0f) leży, "
                 "w układzie %s. Wstaw punkt z zamienioną kolejnością albo przesuń rysunek na właściwe współrzędne.",
                 cx, cy, cy, cx, uklad_nazwa(*swapped))};
    return {{},
            fill("Punkt (%.0f, %.0f) nie leży w żadnym z obsługiwanych układów (PL-2000 strefy 5-8 oraz PL-1992). "
                 "Sprawdź, czy rysunek jest osadzony we współrzędnych państwowych — podkład pobieramy po współrzędnych "
                 "rysunku, nie po nazwie miejscowości.",
                 cx, cy)};
}

// A drawing that stretches its zone beyond the usual width still reaches the services.
std::optional<std::string> powod_zamiany_osi(GcGePoint2d point, std::string_view tag) {
    const auto [srid, powod] = ocen_punkt(point);
    if (srid || !pasuje(point.y, point.x)) return std::nullopt;
    return line(tag, powod);
}

std::optional<std::string> bramka_punktu(GcGePoint2d point, std::string_view tag) {
    const auto [srid, powod] = ocen_punkt(point);
    if (srid) return std::nullopt;
    return line(tag, powod);
}

std::vector<int> srid_candidates(GcGePoint2d point) {
    refuseInfinite(point);
    const auto zone = zoneAt(point.x);
    return zone ? std::vector{zone->srid, PL_1992} : std::vector{PL_1992};
}

std::string uklad_nazwa(int srid) {
    switch (srid) {
        case 2176: return "PL-2000 str.5 (15E)";
        case 2177: return "PL-2000 str.6 (18E)";
        case 2178: return "PL-2000 str.7 (21E)";
        case 2179: return "PL-2000 str.8 (24E)";
        case 2180: return "PL-1992";
        case 25832: return "ETRS89/UTM32N (DE, 9E)";
        case 25833: return "ETRS89/UTM33N (DE, 15E)";
        default: return fill("EPSG:%d", srid);
    }
}

}  // namespace orve_geoportal_core
