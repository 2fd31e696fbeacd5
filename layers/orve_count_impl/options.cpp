#include "options.h"

#include <algorithm>
#include <string>
#include <vector>

#include "criteria.h"
#include "host/commandline.h"
#include "orve_cad_core.h"
#include "orve_texts.h"
#include "support/format.h"
#include "support/number.h"
#include "support/text.h"

namespace orve_count_impl {

using orve_texts::T;

support::Shown panel(Options& options) {
    auto window = support::Window::open(T("zlicz.okno_tytul"));
    if (!window) return support::Shown::kNoDisplay;
    auto& tk = *window;
    std::vector<std::string> criteria;
    for (const auto& criterion : TRYBY) criteria.emplace_back(T(criterion.option));
    tk.choice(".kryterium", criteria, 0, 24);
    tk.choice(".skala", {"50", "100", "200", "500"}, 1, 6);
    tk.field(".wysokosc", "", 10);
    for (const std::string field : {"kryterium", "skala", "wysokosc"}) {
        tk("ttk::label", ".opis_" + field, "-text", T("zlicz.gui_" + field));
        tk("grid", ".opis_" + field, "." + field, "-sticky", "w", "-padx", 6, "-pady", 2);
    }
    tk("ttk::label", ".hint", "-text", T("zlicz.gui_hint"), "-foreground", "#555");
    tk("grid", ".hint", "-columnspan", 2, "-sticky", "w", "-padx", 6, "-pady", 6);

    const auto shown = orve_cad_core::askOptions(tk, {.ok = T("zlicz.gui_dalej")});
    if (shown != support::Shown::kConfirmed) return shown;
    options.tryb = TRYBY[std::ranges::find(criteria, tk("set", ".kryterium")) - criteria.begin()].tryb;
    options.h = support::positiveOr(tk("set", ".wysokosc"), support::readReal(tk("set", ".skala")).value() * 2.5 / 100);
    return shown;
}

std::optional<std::string_view> pytaj_tryb() {
    std::vector<std::string_view> words;
    for (const auto& criterion : TRYBY) words.push_back(orve_texts::kw(criterion.word, criterion.tryb));
    const auto answer = host::gcedGetString(
        false, support::fill(T("zlicz.prompt_kryterium_tpl"), support::join(words, "/"), words.front()));
    if (!answer) return {};
    return TRYBY[orve_texts::wybierz_kw(*answer, words).value_or(0)].tryb;
}

std::optional<double> pytaj_wysokosc(double domyslna) {
    const auto answer = host::gcedGetString(false, support::fill(T("zlicz.prompt_wysokosc"), domyslna));
    if (!answer) return {};
    return support::positiveOr(*answer, domyslna);
}

}  // namespace orve_count_impl
