#pragma once

#include <span>
#include <string>

#include "host/values.h"

// What a drawing holds, as text. Tests compare these lines: change their form only on purpose.
namespace host {

std::string shown(const GcGePoint3d&);             // "(0,2.5)", with z only when it is not 0
std::string listing(std::span<const gds_name>);    // entities in order of drawing, one line each
std::string layerListing(std::string_view layer);  // one line

}  // namespace host
