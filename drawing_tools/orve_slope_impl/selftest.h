#pragma once

#include "support/selftest.h"

namespace orve_slope_impl {

// Reading, labels and measuring, against values that were worked out by hand.
support::SelfTest selftest();

}  // namespace orve_slope_impl
