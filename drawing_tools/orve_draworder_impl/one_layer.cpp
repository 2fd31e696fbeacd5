#include <algorithm>

#include "choice.h"
#include "host/commandline.h"
#include "list_box.h"
#include "orve_cad_core.h"
#include "orve_texts.h"
#include "orve_ui_core.h"
#include "support/error.h"
#include "support/format.h"
#include "support/text.h"

namespace orve_draworder_impl {

using orve_texts::T;

namespace {

std::optional<Choice> askInWindow(const Layers& warstwy) {
    auto window = support::Window::open(T("kol.tytul_panel"));
    if (!window) throw support::NoDisplay();
    auto& tk = *window;
    tk("ttk::label", ".wybierz", "-text", T("kol.wybierz_warstwe"), "-font", "TkHeadingFont");
    tk("grid", ".wybierz", "-sticky", "w", "-padx", 12, "-pady", "12 4");

    Choice choice{warstwy.front()};
    ListBox lista(tk, ".lista", 42, std::clamp<std::size_t>(warstwy.size(), 4, 14));
    lista.show(warstwy, 0);
    tk("bind", lista.path(), "<<ListboxSelect>>", tk.on([&] {
        if (const auto row = lista.selected()) choice.warstwa = warstwy[*row];
    }));
    tk("grid", ".lista", "-sticky", "nsew", "-padx", 12);

    tk("set", "na_spod", false);
    tk("ttk::labelframe", ".akcja", "-text", T("kol.akcja_ramka"));
    tk("ttk::radiobutton", ".akcja.wierzch", "-text", T("kol.radio_wierzch"), "-variable", "na_spod", "-value", false);
    tk("ttk::radiobutton", ".akcja.spod", "-text", T("kol.radio_spod"), "-variable", "na_spod", "-value", true);
    tk("pack", ".akcja.wierzch", ".akcja.spod", "-anchor", "w");
    tk("grid", ".akcja", "-sticky", "we", "-padx", 12, "-pady", "8 0");

    const auto shown = orve_cad_core::askOptions(tk, {.ok = T("kol.zastosuj"), .okFirst = true});
    if (shown != support::Shown::kConfirmed) return {};
    if (tk("set", "na_spod") == "1") choice.akcja = Move::kToBack;
    return choice;
}

std::optional<Choice> fallback(const Layers& warstwy) {
    const auto typed = host::gcedGetString(true, T("kol.prompt_nazwa_warstwy"));  // most names have blanks
    const auto name = support::trim(typed.value);
    if (!typed || name.empty()) return {};
    const auto layer = std::ranges::find_if(warstwy, [&](auto& its) { return support::sameIgnoringCase(its, name); });
    if (layer == warstwy.end()) {
        orve_ui_core::sayFailed("kol.brak_warstwy", {name});
        return {};
    }
    const auto front = orve_texts::kw("kol.kw_nawierzch", "NaWierzch"),
               back = orve_texts::kw("kol.kw_naspod", "NaSpod");
    const auto answer = host::gcedGetString(false, support::fill(T("kol.prompt_akcja_tpl"), front, back, front));
    if (!answer) return {};
    const auto chosen = orve_texts::wybierz_kw(answer.value, {front, back}, {{1, {"=s", "spod", "nas"}}});
    return Choice{*layer, chosen == 1U ? Move::kToBack : Move::kToFront};
}

}  // namespace

std::optional<Choice> panel(const Layers& warstwy) {
    try {
        return askInWindow(warstwy);
    } catch (const support::Error& error) {
        orve_ui_core::say("kol.panel_brak_tkinter", {error.kind()});
    }
    return fallback(warstwy);
}

}  // namespace orve_draworder_impl
