#include "support/window.h"

#include <algorithm>

#include "orve_cad_core.h"
#include "orve_texts.h"
#include "support/format.h"
#include "support/number.h"

namespace orve_cad_core {

using orve_texts::T;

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

support::Shown askOptions(support::Window& okno, const Buttons& buttons) {
    okno(".", "configure", "-padx", 6, "-pady", 6);
    const auto columns = okno.items(okno("grid", "size", ".")).front();
    const auto anuluj = buttons.anuluj.empty() ? T("wspolne.anuluj") : buttons.anuluj;
    okno("ttk::frame", ".przyciski");
    okno("ttk::button", ".ok", "-text", buttons.ok, "-width", -12, "-command", okno.on([&] { okno.accept(); }));
    okno("ttk::button", ".anuluj", "-text", anuluj, "-width", -10, "-command", okno.on([&] { okno.cancel(); }));
    okno("pack", ".ok", ".anuluj", "-in", ".przyciski", "-side", buttons.okFirst ? "left" : "right", "-padx", 6);
    okno("grid", ".przyciski", "-columnspan", columns, "-sticky", buttons.okFirst ? "" : "e", "-padx", 6, "-pady", 10);
    centruj_okno(okno);
    return okno.run() ? support::Shown::kConfirmed : support::Shown::kCancelled;
}

}  // namespace orve_cad_core
