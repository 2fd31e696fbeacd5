#include "grid.h"

#include <algorithm>
#include <cmath>

#include "orve_mercator.h"
#include "orve_stereo70.h"

namespace orve_xyz_impl {
namespace {

constexpr std::size_t kSamples = 200;
constexpr double kFits = 0.9;

// Comparisons with what is not finite are false, here and below: a place that the grid does not have fits none.
bool within(double value, const orve_data::Range& range) { return range.min <= value && value <= range.max; }
bool near(double value, double centre, std::optional<double> most) {
    return !most || std::abs(value - centre) <= *most;
}

// The box of the country alone does not tell the two orders apart: zones overlap, and swapped points land inside it.
bool sensowny(double E, double N, const Grid& grid, const XyzData& dane) {
    const auto* zone = grid.tm && !grid.zone_exempt ? &*grid.tm : nullptr;
    if (zone && !near(E, zone->FE, dane.EASTING_HALF)) return false;
    const auto place = do_geo(E, N, grid);
    const double lat = place.lat / support::kDegree, lon = place.lon / support::kDegree;
    return within(lat, dane.KRAJ_LAT) && within(lon, dane.KRAJ_LON) && (!zone || near(lon, zone->lon0, dane.LON_HALF));
}

}  // namespace

support::Geo do_geo(double E, double N, const Grid& grid) {
    return grid.tm ? orve_mercator::do_geo(E, N, *grid.tm) : orve_stereo70::stereo70_do_geo(E, N);
}

std::vector<Variant> wykryj_uklad(std::span<const Pair> pary, const XyzData& dane) {
    const auto probki = pary.first(std::min(pary.size(), kSamples));
    std::vector<Variant> out;
    if (probki.empty()) return out;
    for (const auto& grid : dane.UKLADY)
        for (const bool swap : {false, true}) {
            const auto ok = std::ranges::count_if(probki, [&](const Pair& para) {
                return swap ? sensowny(para.b, para.a, grid, dane) : sensowny(para.a, para.b, grid, dane);
            });
            const double frac = static_cast<double>(ok) / static_cast<double>(probki.size());
            if (frac >= kFits) out.push_back({&grid, swap, frac});
        }
    std::ranges::stable_sort(out, std::ranges::greater(), &Variant::frac);
    return out;
}

}  // namespace orve_xyz_impl
