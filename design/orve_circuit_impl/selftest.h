#pragma once

#include "support/selftest.h"

namespace orve_circuit_impl {

// From three circuits, whose verdicts were worked out by hand, to the table.
support::SelfTest selftest();

}  // namespace orve_circuit_impl
