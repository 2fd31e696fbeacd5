#pragma once

namespace orve_market {

// The markets that Orve serves; each has its own language, layer standard, norms and national grids.
enum class Market { PL, DE, RO };

}  // namespace orve_market
