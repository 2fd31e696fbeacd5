#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "support/window.h"

// How the user wants the pipes. Lengths are in drawing units.
namespace orve_pipe_impl {

enum class Mode {
    kBetweenPoints,  // between two points of the route
    kOverCrossings,  // a casing over each crossed utility, with the same margin
    kAskEachMargin,  // the same; the margin is asked each time
};

struct Options {
    double szer;
    Mode tryb = Mode::kOverCrossings;
    double zapas = 0.5;  // on each side of what is crossed
    bool opisuj = false;
    std::string prefiks = "R";
};
support::Shown panel(Options&);

// The width as it stands in a field, and back. What was not touched keeps its exact value, and what is no length above
// zero is answered with the one before.
std::string fieldText(double length);
double readLength(std::string_view typed, double before);

// On the command line. What was used last is offered again, for as long as the program runs.
double& lastWidth();
double pytaj_szerokosc();             // Escape keeps the last one
std::optional<double> pytaj_zapas();  // nothing after Escape

}  // namespace orve_pipe_impl
