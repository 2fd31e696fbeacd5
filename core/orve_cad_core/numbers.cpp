#include "orve_cad_core.h"
#include "support/number.h"
#include "support/text.h"

namespace orve_cad_core {

std::string_view sep_dziesietny(std::optional<orve_market::Market> rynek) {
    return (rynek ? *rynek : orve_market::rynek()) == orve_market::Market::PL ? "." : ",";
}

std::string fmt_liczba(std::optional<double> v, int nd, std::optional<orve_market::Market> rynek) {
    if (!v || nd < 0) return "-";
    return support::replaceAll(support::fixed(*v, nd), ".", sep_dziesietny(rynek));
}

}  // namespace orve_cad_core
