#include "legend.h"

#include <algorithm>
#include <cmath>

#include "orve_reactive_core.h"
#include "support/format.h"
#include "support/number.h"
#include "support/text.h"

namespace orve_legend_impl {

std::string params_pack(const Legend& legend) {
    return support::fill("%s;%.6f;%.6f;%.6f;%d;%s;%d", legend.ident, legend.pt.x, legend.pt.y, legend.th,
                         legend.tylko_uzyte, legend.klucz, legend.natywna);
}

std::optional<Legend> params_unpack(std::string_view s) {
    const auto fields = support::split(s, ';');
    if (fields.size() != 6 && fields.size() != 7) return {};  // the last one came later
    const auto x = support::readReal(fields[1]), y = support::readReal(fields[2]), th = support::readReal(fields[3]);
    if (!x || !y || !th || !std::isfinite(*x + *y + *th) || *th <= 0) return {};
    return Legend{.ident = std::string(fields[0]),
                  .pt = {*x, *y},
                  .th = *th,
                  .tylko_uzyte = fields[4] == "1",
                  .klucz = std::string(fields[5]),
                  .natywna = fields.size() == 7 && fields[6] == "1"};
}

int wstaw_legende(const Legend& legend, const Layers& warstwy) {
    const auto sorted = orve_legend_core::sortuj_warstwy(warstwy, legend.klucz);
    auto pieces = legend.natywna ? rysuj_legende_natywna(legend, sorted) : Pieces();
    if (pieces.empty()) pieces = rysuj_legende(legend, sorted);
    if (pieces.empty()) return 0;

    const auto params = params_pack(legend);
    const auto marked = std::ranges::count_if(
        pieces, [&](auto piece) { return orve_reactive_core::zapisz_sygnature(piece, TYP_XD, params); });
    orve_reactive_core::Handles sources;
    for (const auto& w : sorted) sources.push_back(w.h);
    orve_reactive_core::zapisz_reakt(pieces.front(), TYP_XD, sources, support::Json::Object{{"p", params}});
    return static_cast<int>(marked);
}

}  // namespace orve_legend_impl
