#pragma once

#include <optional>
#include <string_view>

#include "support/window.h"

namespace orve_count_impl {

struct Options {
    std::string_view tryb;         // the word of a criterion
    std::optional<double> h = {};  // text height of the table; on the command line it is asked after the table's point
};
support::Shown panel(Options&);

// The same on the command line. Nothing after Escape.
std::optional<std::string_view> pytaj_tryb();
std::optional<double> pytaj_wysokosc(double domyslna);

}  // namespace orve_count_impl
