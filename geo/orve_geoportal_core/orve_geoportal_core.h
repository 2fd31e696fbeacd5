#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "host/values.h"

// Where on earth a drawing lies. Grids go by their EPSG codes: 2176 to 2179 are the zones 5 to 8 of PL-2000, 2180 is
// PL-1992, 25832 and 25833 are ETRS89/UTM 32N and 33N. In every point x is the easting and y the northing, in metres.
namespace orve_geoportal_core {

using host::GcGePoint2d;

// The same place in another grid. Throws a KeyError that names the code of a grid that is not known, and a ValueError
// where a grid has no such place. A point that stays in its grid comes back as it is, whatever the grid.
GcGePoint2d przelicz(GcGePoint2d punkt, int z_srid, int na_srid);
GcGePoint2d do_1992(GcGePoint2d punkt, int z_srid);

// Services answer about any point, with a white picture or with nothing when it lies elsewhere; so look first.
struct Verdict {
    std::optional<int> srid;  // the Polish grid in which the point makes sense
    std::string powod;        // without one: a sentence for the user that says why
};
// This and what follows throws ValueError for a point that is not finite.
Verdict ocen_punkt(GcGePoint2d punkt);

// A line for the command line that stops a tool, "\n[TAG] sentence"; nothing when its query may be sent.
std::optional<std::string> powod_zamiany_osi(GcGePoint2d punkt, std::string_view tag);  // northing and easting swapped
std::optional<std::string> bramka_punktu(GcGePoint2d punkt, std::string_view tag);      // swapped, or in no grid at all

// The grids in which services are to be asked about a point, the best first; never empty.
std::vector<int> srid_candidates(GcGePoint2d punkt);
std::string uklad_nazwa(int srid);  // "PL-2000 str.7 (21E)"; "EPSG:3844" when it is none of the seven

}  // namespace orve_geoportal_core
