#include "asking.h"

#include <algorithm>
#include <array>
#include <string>
#include <string_view>
#include <vector>

#include "host/commandline.h"
#include "orve_cad_core.h"
#include "orve_texts.h"
#include "orve_ui_core.h"
#include "support/number.h"
#include "support/window.h"

namespace orve_slope_impl {

using orve_texts::T;

namespace {

// In the order of the values that they stand for: as the window lists them, and as words on the command line.
using Keys = std::array<std::string_view, 4>;
constexpr Keys kJednostki = {"spadek.jed_procent", "spadek.jed_promil", "spadek.jed_stopnie", "spadek.jed_ukos"};
constexpr Keys kTryby = {"spadek.tryb_reczny", "spadek.tryb_auto", "spadek.tryb_linia", "spadek.tryb_bazowa"};
constexpr Keys kSlowaJednostek = {"spadek.kw_procent", "spadek.kw_promil", "spadek.kw_stopnie", "spadek.kw_ukos"};
constexpr Keys kSlowaTrybow = {"spadek.kw_reczny", "spadek.kw_auto", "spadek.kw_zlinii", "spadek.kw_bazowa"};

constexpr std::size_t placeOf(auto value) { return static_cast<std::size_t>(value); }

// What was typed, when it is a number above zero.
double dodatnia(std::string_view typed, double otherwise) {
    const double number = support::readTyped(typed).value_or(0);
    return number > 0 ? number : otherwise;
}

// Each field has a variable of its own name, since the fields are gone when the window has closed.
void choice(support::Window& tk, std::string_view name, const Keys& keys, std::size_t chosen, int width) {
    std::vector<std::string> texts;
    for (const auto key : keys) texts.emplace_back(T(key));
    tk("set", name, texts[chosen]);
    tk("ttk::combobox", name, "-textvariable", name, "-values", tk.list(texts), "-state", "readonly", "-width", width);
}
std::size_t chosenIn(support::Window& tk, std::string_view name, const Keys& keys) {
    return std::ranges::find(keys, tk("set", name), [](auto key) { return T(key); }) - keys.begin();
}

void field(support::Window& tk, std::string_view name, std::string_view text) {
    tk("set", name, text);
    tk("ttk::entry", name, "-textvariable", name, "-width", 10);
}

support::Shown okno(Opcje& opcje) {
    auto window = support::Window::open(T("spadek.okno_tytul"));
    if (!window) return support::Shown::kNoDisplay;
    auto& tk = *window;
    const auto row = [&](std::string_view name, std::string_view label, std::string_view padding) {
        const auto opis = std::string(name) + "_opis";
        tk("ttk::label", opis, "-text", T(label));
        tk("grid", opis, name, "-sticky", "w", "-pady", padding);
        tk("grid", "configure", opis, "-padx", "14 0");
        tk("grid", "configure", name, "-padx", "6 14");
    };
    choice(tk, ".jed", kJednostki, placeOf(opcje.jed), 26);
    row(".jed", "spadek.lbl_jednostka", "12 2");
    choice(tk, ".tryb", kTryby, placeOf(opcje.tryb), 34);
    row(".tryb", "spadek.lbl_skad", "2");
    field(tk, ".h", "0");
    row(".h", "spadek.lbl_h", "2");
    field(tk, ".mpu", "1.0");
    row(".mpu", "spadek.lbl_mpu", "2");
    tk("ttk::label", ".wskazowka", "-text", T("spadek.okno_hint"), "-foreground", "#555", "-justify", "left");
    tk("grid", ".wskazowka", "-columnspan", 2, "-sticky", "w", "-padx", 14, "-pady", "14 4");
    const auto shown = orve_cad_core::askOptions(tk, T("spadek.btn_dalej"));
    if (shown != support::Shown::kConfirmed) return shown;

    opcje.jed = static_cast<Jednostka>(chosenIn(tk, ".jed", kJednostki));
    opcje.tryb = static_cast<Tryb>(chosenIn(tk, ".tryb", kTryby));
    opcje.h = dodatnia(tk("set", ".h"), opcje.h);
    opcje.mpu = dodatnia(tk("set", ".mpu"), opcje.mpu);
    return shown;
}

bool pytania(Opcje& opcje) {
    const auto jed = orve_ui_core::pytaj_kw("spadek.prompt_jednostka", kSlowaJednostek, placeOf(opcje.jed));
    if (!jed) return false;
    const auto tryb = orve_ui_core::pytaj_kw("spadek.prompt_wartosc_tryb", kSlowaTrybow, placeOf(opcje.tryb));
    if (!tryb) return false;
    const auto number = [](std::string_view question, double otherwise) {
        return dodatnia(host::gcedGetString(true, T(question)).value, otherwise);
    };
    opcje.jed = static_cast<Jednostka>(*jed);
    opcje.tryb = static_cast<Tryb>(*tryb);
    opcje.h = number("spadek.prompt_h", opcje.h);
    if (opcje.tryb == Tryb::kAuto) opcje.mpu = number("spadek.prompt_mpu", opcje.mpu);
    return true;
}

}  // namespace

std::optional<Opcje> panel() {
    Opcje opcje{.h = orve_cad_core::textHeight()};
    const auto shown = okno(opcje);
    const bool answered = shown == support::Shown::kNoDisplay ? pytania(opcje) : shown == support::Shown::kConfirmed;
    return answered ? std::optional(opcje) : std::nullopt;
}

}  // namespace orve_slope_impl
