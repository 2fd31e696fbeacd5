#pragma once

#include <map>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "host/object.h"
#include "host/values.h"

// What the group list of an entity says, and the measures of a list of points. Outlines and lengths of entities come
// from orve_downcast_core.
namespace orve_dxf_core {

using host::GcGePoint2d;
using host::gds_name;

inline constexpr int G_TYP = 0, G_PKT = 10, G_PKT2 = 11, G_40 = 40, G_KAT1 = 50, G_KAT2 = 51, G_FLAGI = 70,
                     G_NWIERZ = 90;

// No value: there is no such entity, or no drawing program.
std::optional<gds_name> ename_z_encji(const host::GcDbObject& ent);
std::optional<gds_name> ename_z_uchwytu(std::string_view h);

struct Groups {
    std::string typ;             // "LWPOLYLINE"; empty when the entity could not be read
    std::map<int, double> dane;  // the groups 40, 50, 51, 70 and 90, as far as the entity has them
};
Groups czytaj(std::optional<gds_name> en);
std::vector<GcGePoint2d> punkty_krzywej(std::optional<gds_name> en);  // none: a group list is not read for coordinates
std::optional<bool> zamknieta(std::optional<gds_name> en);            // no value: neither closed nor open

// Angles of arcs come in degrees or in radians, depending on where they were read. The other angle of the same arc
// helps to tell.
double kat_na_radiany(double kat, double drugi = 0);

double dlugosc(std::span<const GcGePoint2d> punkty, bool zamkn = false);  // along straight lines
double pole(std::span<const GcGePoint2d> punkty);                         // never negative

}  // namespace orve_dxf_core
