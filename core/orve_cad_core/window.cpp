#include "support/window.h"

#include <algorithm>

#include "orve_cad_core.h"
#include "support/format.h"
#include "support/number.h"

namespace orve_cad_core {

std::string centruj_okno(support::Window& okno, Size wanted) {
    zapisz_kontekst_cad();
    okno("update", "idletasks");
    auto pixels = [&](const std::string& what) { return *support::readWhole(okno("winfo", what, ".")); };
    auto place = [&](std::optional<int> given, const std::string& side) {
        auto size = given ? *given : pixels(side);
        if (!given && size <= 1) size = pixels("req" + side);  // it was not shown yet
        auto screen = pixels("screen" + side);
        size = std::clamp<std::int64_t>(size, 1, screen);
        return std::pair(size, (screen - size) / 2);
    };
    auto [w, x] = place(wanted.w, "width");
    auto [h, y] = place(wanted.h, "height");
    auto geometry = support::fill("%dx%d+%d+%d", w, h, x, y);
    okno("wm", "geometry", ".", geometry);
    return geometry;
}

}  // namespace orve_cad_core
