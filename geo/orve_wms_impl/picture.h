#pragma once

#include <filesystem>
#include <optional>

#include "orve_raster_core.h"

// What stands beside the pixels of a picture.
namespace orve_wms_impl {

// Writes beside a picture of so many pixels each way where it lies, for other programs; answers the path of that file.
std::filesystem::path zapisz_world_file(const std::filesystem::path& raster, const orve_raster_core::Placement&,
                                        int px);

std::optional<double> dpi_obrazu(const std::filesystem::path&);  // as a PNG or JPEG itself has it

}  // namespace orve_wms_impl
