#pragma once

#include "host/geometry.h"
#include "support/geo.h"

// The Romanian national grid Stereo 70 (EPSG 3844): an oblique stereographic projection of the Krassowsky ellipsoid,
// which is first mapped conformally onto a sphere. Between that ellipsoid and WGS 84 places go as Cartesian coordinates
// through a Helmert transformation with seven parameters.
// Nothing is checked: a place that the projection does not reach comes out as numbers that are not finite.
namespace orve_stereo70 {

using support::Geo;

// Places on the Krassowsky ellipsoid.
host::GcGePoint2d geo_do_stereo70(Geo);
Geo stereo70_do_geo(double E, double N);

// Places on WGS 84, at sea level: there and back differs by less than a millimetre.
host::GcGePoint2d wgs84_do_stereo70(Geo);
Geo stereo70_do_wgs84(double E, double N);

}  // namespace orve_stereo70
