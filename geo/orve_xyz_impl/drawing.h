#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "host/database.h"
#include "host/dictionary.h"
#include "layout.h"

// What an import leaves in the drawing.
namespace orve_xyz_impl {

double rowna_wysokosc(double h);                       // the nearest text height that people use
double labelHeight(const std::vector<Point>& punkty);  // one that fits the extent of the points

// What the drawing took: points alone, and with their labels.
struct Inserted {
    std::vector<host::GcDbObjectId> punkty, all;
};
// Each point with its label. `swap`: the first coordinate of the list is the northing.
Inserted insertPoints(host::GcDbBlockTableRecord& space, const std::vector<Point>& punkty, bool swap);

// A free name for the group of an import: "PIKIETY_2026-03-04_pomiar_2".
std::string nazwa_grupy(const host::GcDbDictionary& groups, std::string_view path);

}  // namespace orve_xyz_impl
