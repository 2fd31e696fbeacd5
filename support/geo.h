#pragma once

#include <numbers>

namespace support {

// A place on the earth. Radians everywhere; degrees stand only in tables and in texts.
struct Geo {
    double lat, lon;
};

inline constexpr double kDegree = std::numbers::pi / 180;
constexpr Geo geoOfDegrees(double lat, double lon) { return {lat * kDegree, lon * kDegree}; }

}  // namespace support
