#pragma once

#include <optional>
#include <string>

#include "drawing.h"
#include "layout.h"
#include "support/window.h"

// What the user wants to lie above what.
namespace orve_draworder_impl {

// The window in which the whole order is arranged, saved and restored.
support::Shown panel_menedzer(Layers& kolej);

struct Choice {
    std::string warstwa;
    Move akcja = Move::kToFront;
};
// One layer of the list: in a small window or, without one, on the command line. Nothing when the user gives up.
std::optional<Choice> panel(const Layers& warstwy);

}  // namespace orve_draworder_impl
