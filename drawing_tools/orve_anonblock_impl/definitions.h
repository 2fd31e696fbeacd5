#pragma once

#include <map>
#include <string>
#include <vector>

#include "host/database.h"
#include "orve_anonblock_core.h"

namespace orve_anonblock_impl {

// References by the name of the block that they show.
using References = std::map<std::string, std::vector<host::gds_name>>;

// The blocks with these names, in groups that draw the same picture at the same place: a reference may as well show
// another one of its group. Those that the drawing does not have are left out.
std::vector<orve_anonblock_core::Group> groupByPicture(const host::GcDbBlockTable& blocks, const References& anonimy);

}  // namespace orve_anonblock_impl
