#pragma once

#include <optional>
#include <string>

#include "choice.h"

// Where the user wants to see a map, and in which grid.
namespace orve_wms_impl {

// The grid of the market in which these services work and a place with this easting lies; nothing in Poland, where
// drawings lie in several.
std::optional<int> marketGrid(const Selection&, double easting);

struct Grid {
    int srid;
    bool isBlank;  // the drawing has nothing to read it from: the usual grid was taken
};
Grid uklad_rysunku(const Selection&);

// The area that a link to a view of the national map shows, in the grid of the drawing.
struct ViewArea {
    std::optional<Area> area = {};
    std::string reason = {};  // for the user, when there is none
};
ViewArea obszar_z_zakladki(const std::string& address, int srid_rysunku);

std::optional<Area> obszar_od_prostokata();  // between two picked corners; nothing when the user gives up
Area obszar_od_srodka(host::GcGePoint2d centre, double bok);

}  // namespace orve_wms_impl
