#pragma once

#include <set>
#include <string>

namespace orve_stdlayers_core {

// Asks for trades on the command line, where there is no display; Enter gives the usual ones.
std::set<std::string> panel_cli();

}  // namespace orve_stdlayers_core
