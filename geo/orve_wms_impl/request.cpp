#include "request.h"

#include <algorithm>
#include <array>

#include "host/geometry.h"
#include "orve_geoportal_core.h"
#include "support/format.h"
#include "support/text.h"

namespace orve_wms_impl {

using orve_geoportal_core::przelicz;
using support::fill;

namespace {

std::string encoded(std::string_view text) {
    std::string result;
    for (const char byte : text) {
        const bool plain = (byte >= 'a' && byte <= 'z') || (byte >= 'A' && byte <= 'Z') || (byte >= '0' && byte <= '9');
        if (plain || std::string_view("_.-~/").find(byte) != std::string_view::npos)
            result += byte;
        else
            result += fill("%%%02X", static_cast<unsigned char>(byte));
    }
    return result;
}

// People type a blank behind the comma, which services take for a part of the name.
std::string layersOf(std::string_view typed) {
    std::vector<std::string> names;
    for (const auto name : support::split(typed, ',')) names.push_back(encoded(support::trim(name)));
    return support::join(names, ",");
}

// The address of a service can hold a question of its own, such as "?map=city".
std::string_view separatorFor(std::string_view base) {
    if (base.ends_with('?') || base.ends_with('&')) return "";
    return base.find('?') == base.npos ? "?" : "&";
}

// The grids in which version 1.3.0 wants the northing first, as their definitions have it.
bool isNorthFirst(int srid) { return (srid >= 2176 && srid <= 2180) || srid == 3844; }

}  // namespace

std::string getmap_url(const Wms& wms, int srid, const Area& area, int px) {
    const bool isNew = wms.wersja == "1.3.0";
    std::array bbox{area.minx, area.miny, area.maxx, area.maxy};
    if (isNew && isNorthFirst(srid)) bbox = {area.miny, area.minx, area.maxy, area.maxx};
    return fill(
        "%s%sSERVICE=WMS&VERSION=%s&REQUEST=GetMap&LAYERS=%s&STYLES=&%s=EPSG:%d&BBOX=%.2f,%.2f,%.2f,%.2f"
        "&WIDTH=%d&HEIGHT=%d&FORMAT=%s%s",
        wms.base, separatorFor(wms.base), wms.wersja, layersOf(wms.layers), isNew ? "CRS" : "SRS", srid, bbox[0],
        bbox[1], bbox[2], bbox[3], px, px, encoded(wms.fmt), wms.transp ? "&TRANSPARENT=TRUE" : "");
}

Area boxInGrid(const Area& area, int z_srid, int na_srid) {
    Area box{1e300, 1e300, -1e300, -1e300};
    for (const auto corner : orve_cad_core::cornersOf(area)) {
        const auto [x, y] = przelicz(corner, z_srid, na_srid);
        box = {std::min(box.minx, x), std::min(box.miny, y), std::max(box.maxx, x), std::max(box.maxy, y)};
    }
    return box;
}

Placement geo_dla_rysunku(const Area& area, int srid_rys, int srid_zapytania) {
    const auto placed = [&](double x, double y) { return przelicz({x, y}, srid_zapytania, srid_rys); };
    const auto origin = placed(area.minx, area.miny);
    return {origin, placed(area.maxx, area.miny) - origin, placed(area.minx, area.maxy) - origin};
}

std::string_view ext_for(std::string_view fmt) { return fmt.find("png") == fmt.npos ? ".jpg" : ".png"; }

}  // namespace orve_wms_impl
