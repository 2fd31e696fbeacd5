#pragma once

#include <vector>

#include "evaluation.h"
#include "support/window.h"

// What the user enters: the network and its circuits.
namespace orve_circuit_impl {

struct Form {
    orve_circuit_core::Network network = {};
    std::vector<EnteredCircuit> obwody = {};
};
support::Shown panel(Form&);
Form panel_cli();  // without a window; the power factor and the voltage are the usual ones

}  // namespace orve_circuit_impl
