#pragma once

#include <optional>
#include <string_view>

#include "orve_stdlayers_core.h"

// By which rules a layer gets its colour and its lineweight.
namespace orve_stdlayers_core {

using orve_data::Rgb;

std::optional<int> semantyka_aci(std::string_view nazwa);  // the colour that a norm gives to a layer of this name
std::optional<Rgb> semantyka_rgb(std::string_view nazwa);  // the exact colour of a safety sign

// One of the 24 lineweights, or none: the layer then keeps the host's default.
std::optional<host::GcDb::LineWeight> lw_val(std::optional<double> mm);
std::optional<host::GcDb::LineWeight> lw(std::string_view nazwa, double otherwise);

}  // namespace orve_stdlayers_core
