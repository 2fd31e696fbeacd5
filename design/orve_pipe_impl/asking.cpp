#include "asking.h"

#include <algorithm>
#include <array>

#include "host/commandline.h"
#include "orve_cad_core.h"
#include "orve_texts.h"
#include "orve_ui_core.h"
#include "support/format.h"
#include "support/number.h"
#include "support/text.h"

namespace orve_pipe_impl {

using orve_texts::T;
using support::fill;

namespace {

struct LastUsed {
    double szerokosc = 0.5, zapas = 1;
};

struct ModeChoice {
    Mode tryb;
    std::string_view value, text;
};
constexpr std::array<ModeChoice, 3> kModes{{{Mode::kBetweenPoints, "punkty", "rura.tryb_punkty"},
                                            {Mode::kOverCrossings, "przeszkoda", "rura.tryb_przeszkoda"},
                                            {Mode::kAskEachMargin, "przeszkoda_pytaj", "rura.tryb_przeszkoda_pytaj"}}};

}  // namespace

std::string fieldText(double length) { return support::replaceAll(support::fixed(length, 2), ".", ","); }

double readLength(std::string_view typed, double before) {
    return typed == fieldText(before) ? before : support::positiveOr(typed, before);
}

support::Shown panel(Options& options) {
    auto window = support::Window::open(T("rura.tytul_okno"));
    if (!window) return support::Shown::kNoDisplay;
    auto& tk = *window;
    const auto whole = [&](std::string_view name, std::string_view padding) {
        tk("grid", name, "-columnspan", 2, "-sticky", "w", "-padx", 14, "-pady", padding);
    };
    const auto pair = [&](std::string_view left, std::string_view right, std::string_view padding) {
        tk("grid", left, right, "-sticky", "w", "-pady", padding);
        tk("grid", "configure", left, "-padx", "14 0");
        tk("grid", "configure", right, "-padx", "6 14");
    };
    const auto hint = [&](std::string_view name, std::string_view text) {
        tk("ttk::label", name, "-text", T(text), "-foreground", "#777", "-wraplength", 330, "-justify", "left");
        whole(name, "2 6");
    };

    tk.field(".szer", fieldText(options.szer), 12);
    tk("ttk::label", ".szer_opis", "-text", T("rura.label_szerokosc"));
    pair(".szer_opis", ".szer", "12 3");

    tk("ttk::label", ".tryb_opis", "-text", T("rura.label_tryb"));
    whole(".tryb_opis", "10 2");
    const auto follow =
        tk.on([&] { tk(".zapas", "configure", "-state", tk("set", "tryb") == "przeszkoda" ? "normal" : "disabled"); });
    for (const auto& [tryb, value, text] : kModes) {
        const auto button = fill(".%s", value);
        tk("ttk::radiobutton", button, "-text", T(text), "-variable", "tryb", "-value", value, "-command", follow);
        whole(button, "0");
        if (tryb == options.tryb) tk("set", "tryb", value);
    }

    tk.field(".zapas", fieldText(options.zapas), 12);
    tk("ttk::label", ".zapas_opis", "-text", T("rura.label_zapas"));
    pair(".zapas_opis", ".zapas", "8 2");
    hint(".zapas_wskazowka", "rura.hint_zapas");

    tk("set", "opisuj", options.opisuj);
    tk("ttk::checkbutton", ".opisuj", "-text", T("rura.opcja_opisz"), "-variable", "opisuj");
    tk.field(".prefiks", options.prefiks, 6);
    pair(".opisuj", ".prefiks", "6 2");
    hint(".opis_wskazowka", "rura.hint_opisz");

    tk("wm", "resizable", ".", false, false);
    tk("focus", ".szer");
    tk(".szer", "selection", "range", 0, "end");
    tk.enterAndEscape();
    const auto shown = orve_cad_core::askOptions(tk, {.ok = T("rura.btn_ok"), .anuluj = T("rura.btn_anuluj")});
    if (shown != support::Shown::kConfirmed) return shown;

    options.szer = readLength(tk("set", ".szer"), options.szer);
    options.zapas = readLength(tk("set", ".zapas"), options.zapas);
    options.tryb = std::ranges::find(kModes, tk("set", "tryb"), &ModeChoice::value)->tryb;
    options.opisuj = tk("set", "opisuj") == "1";
    if (const auto prefiks = tk("set", ".prefiks"); !support::trim(prefiks).empty())
        options.prefiks = support::trim(prefiks);
    return shown;
}

double& lastWidth() { return host::thisRun<LastUsed>().szerokosc; }

double pytaj_szerokosc() {
    auto& last = lastWidth();
    const auto typed = host::gcedGetString(true, fill(T("rura.prompt_szerokosc"), last)).value;
    return last = support::positiveOr(typed, last);
}

std::optional<double> pytaj_zapas() {
    auto& last = host::thisRun<LastUsed>().zapas;
    for (;;) {
        const auto answer = host::gcedGetString(true, fill(T("rura.prompt_zapas_od_krawedzi"), last));
        if (!answer) return {};
        const auto typed = support::trim(answer.value);
        if (typed.empty()) return last;
        if (const auto margin = support::readTyped(typed); margin && *margin > 0) return last = *margin;
        orve_ui_core::say("rura.msg_zly_zapas", {typed});
    }
}

}  // namespace orve_pipe_impl
