#pragma once

#include "host/geometry.h"
#include "orve_sweptpath_core.h"

namespace orve_sweptpath_core {

// Where a trace lies farthest from the front axle's path.
struct Farthest {
    double distance;
    std::size_t station;
};
Farthest farthestFromFront(const Swept&, const Trace& trace);

// The second unit at a station, as a closed rectangle that ends `tail` behind its axle; empty when there is none.
Trace secondUnit(const Swept&, std::size_t station, double tail = 0);

// Of all bodies, from each station to the next. An obstacle that is hit counts once.
Clearance collisionOfBodies(const Swept&, std::span<const Trace> obstacles, double margin);

}  // namespace orve_sweptpath_core
