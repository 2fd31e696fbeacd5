#pragma once

#include "rings.h"

// What the services answer about a point.
namespace orve_geoportal_core {

std::string http(const std::string& address);  // the text of a reply

ParcelText uldk(GcGePoint2d sent, int srid);
std::string uldk_geom(std::string_view request, GcGePoint2d sent, int srid);  // the outline; empty: there is none

// The height in a reply of the elevation service. Where the service has none it answers "0", so ground at just 0 m
// counts as none, unless it comes with decimals.
std::optional<double> h_z_nmt(std::string_view resp);

struct Found {
    std::string numer;
    std::vector<Polygon> polygons;
    int srid;
    bool axis_normal;
    bool holds;  // the point lies in it
};
// Asks in every grid and order of the numbers that the point may be meant in, until something holds the point.
// Otherwise the first answer in the point's own order comes back, such as a parcel on whose border it lies.
std::optional<Found> findAt(GcGePoint2d point, const ParcelQuery& query);

}  // namespace orve_geoportal_core
