#pragma once

#include <array>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "host/geometry.h"

// The room that a design vehicle takes on the road while its front axle follows a path. The other axles follow as
// tractrices: the path is cut into small steps, with each of them the point in front pulls its axle straight towards
// itself, the corners of the bodies follow from the axles, and the outermost corners are the edge of the swept area.
// Lengths are in metres, left and right are those of the driver.
namespace orve_sweptpath_core {

using host::GcGePoint2d;
using Trace = std::vector<GcGePoint2d>;  // a path, or the trace of a part of the vehicle, in the order of travel

// The rear of an articulated bus, or a semi-trailer.
struct SecondUnit {
    double L2;     // from the coupling to its axle
    double hitch;  // from the rear axle of the first unit back to the coupling; below zero ahead of that axle
};
struct Vehicle {
    std::string_view nazwa;
    double dl, szer;  // length of the whole vehicle, from which the tail of a second unit follows, and its width
    double L;         // wheelbase of the first unit
    double FO, RO;    // its overhangs, in front of the front axle and behind the rear axle
    std::optional<SecondUnit> czlon = {};
};
extern const std::array<Vehicle, 7> POJAZDY;

// The turning corridor that the rules grant a vehicle: radii about the centre of the turn.
struct Corridor {
    std::string_view pojazd;
    double R_zewn, R_min_zewn, R_wewn;
    double R_proj;  // of the arc that the front axle follows
};
extern const std::array<Corridor, 7> KORYTARZ;

std::vector<std::string_view> pojazdy_lista();
const Vehicle& pojazd(std::string_view nazwa);  // an unknown name throws
std::optional<Corridor> korytarz(std::string_view pojazd);
std::optional<double> szerokosc_korytarza(std::string_view pojazd);

struct CorridorVerdict {
    std::optional<bool> ok;  // no verdict without a corridor
    std::string comment;
};
// Whether the radii that a vehicle takes on the arc R_proj lie within its corridor.
CorridorVerdict mie_w_korytarzu(std::string_view pojazd, double r_wewn_obw, double r_zewn_obw);

// The same path with points at most `krok` apart. Repeated points are left out.
Trace probkuj_sciezke(std::span<const GcGePoint2d> punkty, double krok);
double dlugosc_sciezki(std::span<const GcGePoint2d> punkty);
double pole_wielokata(std::span<const GcGePoint2d> ring);  // closed or not, in either direction; never negative

// A vehicle on its way. All traces have one point for each station, a point of the front axle's path.
struct Swept {
    Vehicle pojazd;
    double krok;  // stations are at most so far apart
    Trace front, rear;
    struct Corners {
        Trace fl, fr, rl, rr;
    };
    Corners rogi;  // corners of the first unit: front left to rear right
    struct SecondUnitTraces {
        Trace hitch, rear2;
    };
    std::optional<SecondUnitTraces> czlon;  // coupling and axle of the second unit
    double off_tracking;  // how far an axle cuts the corner, once the vehicle has moved two wheelbases
};
// A vehicle of other dimensions is a changed copy of one from the list. Without `krok` ten stations make a wheelbase.
// Nothing when the path has no length.
std::optional<Swept> swept(const Vehicle&, std::span<const GcGePoint2d> sciezka, double krok = 0);

// The outline of the area that the first unit takes: closed, forward along the left side and back along the right one.
Trace obwiednia_polygon(const Swept&);

struct Clearance {
    Trace kolizje;     // where obstacles cross the ring, and the first point of each that lies inside
    double min_odleg;  // 0 when there are collisions, or nothing to measure
    bool ok;           // no collision, and at least the margin is kept
};
// Obstacles are lines, closed only when the first point is repeated; so is the ring.
Clearance kolizja(std::span<const GcGePoint2d> ring, std::span<const Trace> przeszkody, double margines = 0);

struct StationMark {
    GcGePoint2d point;
    double chainage;  // along the path from its beginning
    double kat;       // direction of the path, radians from the x axis
};
// A mark at the beginning, and then one every `co_m`.
std::vector<StationMark> pikietaz(std::span<const GcGePoint2d> punkty, double co_m);

struct Report {
    bool ok;
    std::vector<std::string> lines;
};
// Whether the vehicle keeps within the width of its corridor and clear of the obstacles with all its bodies.
Report raport_zgodnosci(const Swept&, double margines = 0, std::span<const Trace> przeszkody = {});

// The vehicle from above. All but the cab line is closed.
struct Silhouette {
    Trace obrys;
    std::array<Trace, 4> kola;         // front left, front right, rear left, rear right
    std::array<GcGePoint2d, 2> detal;  // the rear edge of the cab
    Trace naczepa;                     // the second unit from the coupling to its axle; empty when there is none
};
// At the given stations; those that do not exist are passed over.
std::vector<Silhouette> sylwetka_pojazdu(const Swept&, std::span<const std::size_t> stacje);
// At the beginning, where the vehicle cuts the corner most, and at the end.
std::vector<Silhouette> sylwetka_pojazdu(const Swept&);

}  // namespace orve_sweptpath_core
