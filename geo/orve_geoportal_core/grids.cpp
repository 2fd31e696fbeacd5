#include "grids.h"

#include <cmath>
#include <numbers>

#include "support/error.h"

namespace orve_geoportal_core {
namespace {

const orve_data::TransverseMercator& gridOf(int srid) {
    for (const auto* dane : {&orve_data::xyz_PL, &orve_data::xyz_DE})
        for (const auto& grid : dane->UKLADY)
            if (grid.srid == srid) return grid.tm.value();
    throw support::Error("KeyError", std::to_string(srid));
}

void require(bool place) {
    if (!place) throw support::ValueError("the grid has no such place");
}

}  // namespace

Geo do_geo(GcGePoint2d point, int srid) {
    const auto place = orve_mercator::do_geo(point.x, point.y, gridOf(srid));
    require(std::isfinite(place.lat) && std::isfinite(place.lon));
    return place;
}

GcGePoint2d z_geo(Geo place, int srid) {
    require(std::abs(place.lat) < std::numbers::pi / 2);  // all meridians meet at the poles
    const auto point = orve_mercator::z_geo(place, gridOf(srid));
    require(std::isfinite(point.x) && std::isfinite(point.y));
    return point;
}

GcGePoint2d przelicz(GcGePoint2d point, int z_srid, int na_srid) {
    return z_srid == na_srid ? point : z_geo(do_geo(point, z_srid), na_srid);
}

GcGePoint2d do_1992(GcGePoint2d point, int z_srid) { return przelicz(point, z_srid, PL_1992); }

}  // namespace orve_geoportal_core
