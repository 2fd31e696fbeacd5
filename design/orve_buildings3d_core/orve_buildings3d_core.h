#pragma once

#include <chrono>
#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

#include "host/geometry.h"

// The buildings round a site, from the national 3D model in its simplest form: blocks that throw shadows.
namespace orve_buildings3d_core {

using host::GcGePoint2d;

struct Obstacle {
    std::vector<GcGePoint2d> obrys;  // easting and northing; the first point is not repeated
    double wys;                      // metres
    bool operator==(const Obstacle&) const = default;
};

// The buildings of a CityGML document that have an outline and a height, in its grid. Throws ValueError when it cannot
// be read to its end.
std::vector<Obstacle> parsuj_citygml_lod1(std::string_view xml_text);
std::vector<Obstacle> parsuj_citygml_lod1_plik(const std::filesystem::path& path);

struct Area {
    double minE, minN, maxE, maxN;
};
struct Query {
    int srid = 2180;        // the grid of the area and of the outlines: one of those that the geoportal core knows
    int rok = 2024;         // edition of the model: 2019, 2021, 2022 or 2024
    double margines = 250;  // metres round the area, from where shadows still reach it
    std::chrono::seconds timeout{120};
};
// The buildings in and round an area. They come in packages of whole counties: the one at the middle of the area is
// fetched once and then kept among the temporary files. Throws when the service or the package fails, and when there is
// no model.
std::vector<Obstacle> pobierz_budynki(const Area& area, const Query& query = {});

// Where the national services are. What is set here holds from the next request on.
struct ServiceAddresses {
    std::string WMS_BUD3D = "https://mapy.geoportal.gov.pl/wss/service/PZGIK/FOTO/WMS/ModeleBudynkow3D";
    std::string OPENDATA_TPL = "https://opendata.geoportal.gov.pl/InneDane/Budynki3D/LOD1/%d/%s/%s.zip";
};
ServiceAddresses& serviceAddresses();

}  // namespace orve_buildings3d_core
