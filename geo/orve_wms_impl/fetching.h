#pragma once

#include <cstddef>
#include <filesystem>
#include <optional>
#include <string>

#include "request.h"

// One picture from one service, as a file and with its place in the drawing.
namespace orve_wms_impl {

struct Basemap {
    std::filesystem::path path;
    Placement geo;
};
struct OwnAddress {
    std::string base, layers;
};

// Nothing when the service sends no picture; the user knows why then. `srid` is the grid of the drawing, in which the
// area is given. What the network refuses is thrown as an HttpError. No file is ever changed that a drawing may show.
std::optional<Basemap> pobierz(const Service&, const Area&, int px, int srid);
std::optional<Basemap> pobierz_url(const OwnAddress&, const Area&, int px, int srid);

bool wyglada_na_pusty(std::size_t bytes, int px);  // so few bytes for so many pixels

}  // namespace orve_wms_impl
