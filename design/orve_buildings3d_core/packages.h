#pragma once

#include <optional>

#include "orve_buildings3d_core.h"

// The model comes as one zip archive for each county.
namespace orve_buildings3d_core {

struct Package {
    std::string teryt;  // the code of the county
    std::string link;
};
// The package of the county at a point of PL-1992; none when the service names none that can be used.
std::optional<Package> link_powiatu(GcGePoint2d point, const Query& query);

// The package as a file, fetched unless it is there already. Throws when it cannot be fetched, or is no archive.
std::filesystem::path pobierz_zip_powiatu(const Package& package, const Query& query);

}  // namespace orve_buildings3d_core
