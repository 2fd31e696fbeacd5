#pragma once

#include <optional>

#include "slope.h"

namespace orve_slope_impl {

enum class Tryb {
    kReczny,  // the slope is typed
    kAuto,    // worked out from a difference in height
    kLinia,   // measured on picked lines
    kBazowa   // the same, against a base line
};

struct Opcje {
    Jednostka jed = Jednostka::kProcent;
    Tryb tryb = Tryb::kLinia;
    double h;        // of the label, in drawing units
    double mpu = 1;  // metres in a drawing unit
};
// Asked in a window or, where there is none, on the command line. Nothing when the user gives up.
std::optional<Opcje> panel();

}  // namespace orve_slope_impl
