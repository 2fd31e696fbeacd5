#pragma once

#include <cstddef>
#include <optional>
#include <utility>
#include <vector>

#include "host/geometry.h"

// Protective pipes along a cable or utility. Over an obstacle such a casing reaches from the first place where the
// obstacle crosses the route to the last one, and a margin farther on both sides. Its outline is that stretch of the
// route, moved aside by half the width and mitred at the corners. Nothing here fails: where there is nothing to give,
// the answer is empty.
namespace orve_pipe_core {

using Points = std::vector<host::GcGePoint2d>;

// A route is an open line. A station is a distance along it from its first point; those beyond an end mean that end.

double dlugosc_lamanej(const Points& trasa);
std::optional<double> dystans_wzdluz(const Points& trasa, host::GcGePoint2d pkt);  // of the nearest point of the route
std::optional<host::GcGePoint2d> punkt_na_dystansie(const Points& trasa, double s);

struct Stretch {
    double from, to;  // stations, in either order
};
Points wycinek(const Points& trasa, Stretch);  // in the direction of the route, with its corners

// Joins curves end to end, in whatever order and direction they come, into one route that runs like the first of them.
// Curves that do not touch the route are left out. `tol` is the widest gap that still counts as touching; when no `tol`
// is given, the gap depends on the size of the curves.
struct Joined {
    Points trasa = {};
    std::size_t count = 0;  // how many curves are in the route
};
Joined sklej_trase(const std::vector<Points>& krzywe, std::optional<double> tol = {});

// From the first to the last place where the obstacle crosses the route. The obstacle is an open line, too: a closed
// outline repeats its first point. What runs along the route does not cross it.
std::optional<Stretch> zakres_przeciecia(const Points& trasa, const Points& przeszkoda);
// The same with a margin on both sides, as far as the route goes; nothing when no length is left.
std::optional<Stretch> dlugosc_oslony(const Points& trasa, const Points& przeszkoda, double zapas);

// The edges run half the width beside the axis, also round corners, and have a point for each point of the axis.
struct Edges {
    Points lewa = {}, prawa = {};
};
Edges krawedzie(const Points& os, double szerokosc);
using Segment = std::pair<host::GcGePoint2d, host::GcGePoint2d>;
std::vector<Segment> zaslepki(const Edges&);  // the caps at the beginning and the end

struct Pipe {
    Points os = {}, lewa = {}, prawa = {};  // the axis and the edges; all empty when there is no pipe
    std::vector<Segment> zaslepki = {};     // of a closed pipe
    double dlugosc = 0;                     // of the axis
};
// The pipe between two points beside the route, in either order.
Pipe buduj(const Points& trasa, host::GcGePoint2d A, host::GcGePoint2d B, double szerokosc, bool zamknieta = true);
// The same by stations: a route that comes back to a place has several there, and points cannot tell them apart.
Pipe buduj(const Points& trasa, Stretch, double szerokosc, bool zamknieta = true);

}  // namespace orve_pipe_core
