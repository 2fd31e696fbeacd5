#pragma once

#include <optional>
#include <string_view>

#include "host/values.h"
#include "orve_pipe_core.h"

// What pipes have to do with the drawing.
namespace orve_pipe_impl {

// The shape of a picked curve in the plan, with its corners and its bends. Of a closed polyline, only a ring repeats
// the first point, and so has the last side. Nothing when it is no curve.
enum class Ends { kOpen, kRing };
std::optional<orve_pipe_core::Points> shapeOf(host::gds_name en, Ends);

// One closed polyline, and the label when there is one. False: nothing was drawn.
struct Label {
    std::string_view text = {};
    double height = 0;
};
bool rysuj(const orve_pipe_core::Pipe&, const Label& = {});

// Follows the highest one of the labels in the drawing, all layouts included.
int kolejny_numer(std::string_view prefiks);

}  // namespace orve_pipe_impl
