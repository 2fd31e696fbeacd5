#pragma once

#include <filesystem>

#include "support/json.h"

namespace orve_boot {

support::Json readObject(const std::filesystem::path&);  // empty when the file is missing or damaged

}  // namespace orve_boot
