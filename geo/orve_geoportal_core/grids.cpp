#include "grids.h"

#include <cmath>
#include <numbers>

#include "support/error.h"

namespace orve_geoportal_core {
namespace {

const orve_data::TransverseMercator& uklad(int srid) {
    for (const auto* dane : {&orve_data::xyz_PL, &orve_data::xyz_DE})
        for (const auto& grid : dane->UKLADY)
            if (grid.srid == srid) return grid.tm.value();
    throw support::Error("KeyError", std::to_string(srid));
}

void require(bool place) {
    if (!place) throw support::ValueError("the grid has no such place");
}

}  // namespace

Geo do_geo(GcGePoint2d punkt, int srid) {
    const auto miejsce = orve_mercator::do_geo(punkt.x, punkt.y, uklad(srid));
    require(std::isfinite(miejsce.lat) && std::isfinite(miejsce.lon));
    return miejsce;
}

GcGePoint2d z_geo(Geo miejsce, int srid) {
    require(std::abs(miejsce.lat) < std::numbers::pi / 2);  // all meridians meet at the poles
    const auto punkt = orve_mercator::z_geo(miejsce, uklad(srid));
    require(std::isfinite(punkt.x) && std::isfinite(punkt.y));
    return punkt;
}

GcGePoint2d przelicz(GcGePoint2d punkt, int z_srid, int na_srid) {
    return z_srid == na_srid ? punkt : z_geo(do_geo(punkt, z_srid), na_srid);
}

GcGePoint2d do_1992(GcGePoint2d punkt, int z_srid) { return przelicz(punkt, z_srid, PL_1992); }

}  // namespace orve_geoportal_core
