#include "orve_geo_core.h"

#define BOOST_ALLOW_DEPRECATED_HEADERS  // its own headers include them

#include <algorithm>
#include <array>
#include <boost/geometry/algorithms/disjoint.hpp>  // newer versions want it beside the tree
#include <boost/geometry/geometries/box.hpp>
#include <boost/geometry/geometries/point_xy.hpp>
#include <boost/geometry/index/rtree.hpp>
#include <boost/polygon/voronoi.hpp>
#include <cmath>
#include <cstdint>
#include <set>

#include "host/geometry.h"

namespace orve_geo_core {

namespace bg = boost::geometry;

namespace {

using Triangle = std::array<std::size_t, 3>;  // places in the list of points
using Place = bg::model::d2::point_xy<double>;
using Box = bg::model::box<Place>;
using ByPlace = bg::index::rtree<std::pair<Box, Triangle>, bg::index::quadratic<16>>;

// Metres, and shares of a triangle: a place worked out on a border may come out beside it.
constexpr double kRounding = 1e-6;

// Whole numbers keep the geometry exact. The longer side of the survey gets 2^30 steps: a kilometre in micrometres.
std::vector<boost::polygon::point_data<std::int32_t>> onWholeNumbers(std::span<const GcGePoint3d> points) {
    const auto [west, east] = std::ranges::minmax(points, {}, &GcGePoint3d::x);
    const auto [south, north] = std::ranges::minmax(points, {}, &GcGePoint3d::y);
    const double step = std::max(east.x - west.x, north.y - south.y) / (1 << 30);
    const auto steps = [&](double metres) { return static_cast<std::int32_t>(std::lround(metres / step)); };

    std::vector<boost::polygon::point_data<std::int32_t>> whole;
    whole.reserve(points.size());
    for (const auto& point : points) whole.emplace_back(steps(point.x - west.x), steps(point.y - south.y));
    return whole;
}

// Where the areas nearest to three points meet, these points make a Delaunay triangle. Where more of them meet, the
// points lie on one circle, and any triangles between them will do.
std::vector<Triangle> trianglesOf(std::span<const GcGePoint3d> points) {
    std::vector<Triangle> triangles;
    if (points.size() < 3) return triangles;
    const auto whole = onWholeNumbers(points);
    boost::polygon::voronoi_diagram<double> areas;
    boost::polygon::construct_voronoi(whole.begin(), whole.end(), &areas);
    for (const auto& corner : areas.vertices()) {
        const auto* const first = corner.incident_edge();
        const auto* previous = first->rot_next();
        for (const auto* next = previous->rot_next(); next != first; previous = next, next = next->rot_next())
            triangles.push_back(
                {first->cell()->source_index(), previous->cell()->source_index(), next->cell()->source_index()});
    }
    return triangles;
}

std::optional<double> heightOn(const GcGePoint3d& a, const GcGePoint3d& b, const GcGePoint3d& c, GcGePoint2d place) {
    const host::GcGeVector2d toB{b.x - a.x, b.y - a.y}, toC{c.x - a.x, c.y - a.y}, to{place.x - a.x, place.y - a.y};
    const double whole = cross(toB, toC), shareB = cross(to, toC) / whole, shareC = cross(toB, to) / whole;
    const bool inside = std::min({shareB, shareC, 1 - shareB - shareC}) >= -kRounding;
    if (whole == 0 || !inside) return {};
    return a.z + shareB * (b.z - a.z) + shareC * (c.z - a.z);
}

}  // namespace

std::vector<GcGePoint3d> dedup_xyz(std::span<const GcGePoint3d> survey) {
    std::set<std::pair<double, double>> places;
    std::vector<GcGePoint3d> first;
    std::ranges::copy_if(survey, std::back_inserter(first), [&](const GcGePoint3d& p) {
        return std::isfinite(p.x) && std::isfinite(p.y) && std::isfinite(p.z) && places.emplace(p.x, p.y).second;
    });
    return first;
}

struct Tin::Triangles : ByPlace {
    using ByPlace::ByPlace;
};

Tin delaunay(std::span<const GcGePoint3d> survey) {
    Tin tin{.punkty = dedup_xyz(survey)};
    std::vector<std::pair<Box, Triangle>> boxed;
    for (const auto& triangle : trianglesOf(tin.punkty)) {
        const auto &a = tin.punkty[triangle[0]], &b = tin.punkty[triangle[1]], &c = tin.punkty[triangle[2]];
        const auto [west, east] = std::minmax({a.x, b.x, c.x});
        const auto [south, north] = std::minmax({a.y, b.y, c.y});
        boxed.emplace_back(Box({west, south}, {east, north}), triangle);
    }
    tin.triangles = std::make_shared<Tin::Triangles>(boxed);
    return tin;
}

std::optional<double> interp_z(const Tin& tin, GcGePoint2d place) {
    if (!tin.triangles) return {};
    const Box around({place.x - kRounding, place.y - kRounding}, {place.x + kRounding, place.y + kRounding});
    for (auto found = tin.triangles->qbegin(bg::index::intersects(around)); found != tin.triangles->qend(); ++found) {
        const auto& [a, b, c] = found->second;
        if (auto height = heightOn(tin.punkty[a], tin.punkty[b], tin.punkty[c], place)) return height;
    }
    return {};
}

}  // namespace orve_geo_core
