#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "host/geometry.h"

// Slopes as numbers. A slope is a ratio, rise by run: 0.02 is 2 %, and 1:40 is 0.025.
namespace orve_slope_impl {

enum class Unit { kPercent, kPermille, kDegrees, kRatio };  // kRatio: 1:n

std::string_view signOf(Unit);  // "%", "1:n"

// A slope as it is typed: "2,5%", "5‰", "45st", "1:40"; a number alone is read in the given unit. Nothing when it is
// none.
std::optional<double> parse_ratio(std::string_view typed, Unit jed);

// As it stands beside an arrow: "2%", "12.5‰", "45°", "1:40". The separator is a point in all markets.
std::string fmt(double ratio, Unit jed);
std::string fmt_wszystkie(double ratio);  // "2.00%  /  20.0‰  /  1.15°  /  1:50"

// Anything shorter, in drawing units, has no direction, and gets no arrow.
inline constexpr double kShortest = 1e-6;

struct Ends {
    host::GcGePoint3d a, b;
};
struct Slope {
    double ratio;
    host::GcGePoint2d gora, dol;  // water runs from the first to the second
};
// What a line shows: with its ends at different heights its slope in space, else a section, where y is the height.
// Nothing when it is upright or has no length.
std::optional<Slope> spadek_z_koncow(const Ends& linia);
// In the plan, against a base line in place of the x axis; water runs towards that. Nothing when the two are square to
// each other, or one has no length.
std::optional<Slope> spadek_wzgl_bazowej(const Ends& bazowa, const Ends& linia);

}  // namespace orve_slope_impl
