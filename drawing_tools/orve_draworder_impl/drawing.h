#pragma once

#include <cstddef>
#include <string>
#include <string_view>

#include "layout.h"

// The order of drawing of the space that the user works in, a layout or model space.
namespace orve_draworder_impl {

Layers lista_warstw();  // of the drawing, A to Z

enum class Move { kToFront, kToBack };

struct Outcome {
    bool ok = false;
    std::size_t n = 0;          // what was moved
    std::string_view reason{};  // the step that decided: "przestrzen", "brak" (of objects), "sortents", "status"
};
// Brings all objects of a layer in front of the others, or behind them; `n` counts the objects.
Outcome reorder_native(const std::string& warstwa, Move);
// The first layer of the list comes to lie on top, the last one lowest; `n` counts the layers that have objects.
Outcome apply_full_order(const Layers& kolej);

}  // namespace orve_draworder_impl
