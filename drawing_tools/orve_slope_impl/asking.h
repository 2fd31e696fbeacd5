#pragma once

#include <optional>

#include "slope.h"

namespace orve_slope_impl {

enum class Mode {
    kTyped,        // the slope is typed
    kFromHeights,  // worked out from a difference in height
    kLines,        // measured on picked lines
    kBaseLine      // the same, against a base line
};

struct Options {
    Unit jed = Unit::kPercent;
    Mode tryb = Mode::kLines;
    double h;        // of the label, in drawing units
    double mpu = 1;  // metres in a drawing unit
};
// Asked in a window or, where there is none, on the command line. Nothing when the user gives up.
std::optional<Options> panel();

}  // namespace orve_slope_impl
