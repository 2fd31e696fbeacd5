#pragma once

#include <set>
#include <span>
#include <string>
#include <string_view>

#include "host/database.h"
#include "stdlayers_data.h"

// Creates the standard layers of the market: a short set that is ready for use, or the full set by trades. A layer that
// the drawing holds already is never changed.
namespace orve_stdlayers_core {

using orve_data::LayerSpec;

struct Counts {
    int created = 0, existing = 0;
    bool operator==(const Counts&) const = default;
};

// The tables of the market that was active at the first call. They stay until the program is started anew.
const orve_data::StdLayers& dane();

// Creates the layers of a list in its order. Throws when the drawing is locked or refuses a layer; what was created
// until then stays. Without a drawing program nothing happens, here and below.
Counts utworz_liste(std::span<const LayerSpec> lista);
Counts utworz_short();                                        // the short set of the market
Counts utworz_warstwy(const std::set<std::string>& wybrane);  // all layers of the trades with these keys

inline constexpr std::string_view W = "ORVE_VEV";  // the tag of all that the full set says

// Lets the user choose trades, creates their layers and tells the outcome.
void generuj();

}  // namespace orve_stdlayers_core
