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
constexpr Keys kUnits = {"spadek.jed_procent", "spadek.jed_promil", "spadek.jed_stopnie", "spadek.jed_ukos"};
constexpr Keys kModes = {"spadek.tryb_reczny", "spadek.tryb_auto", "spadek.tryb_linia", "spadek.tryb_bazowa"};
constexpr Keys kUnitWords = {"spadek.kw_procent", "spadek.kw_promil", "spadek.kw_stopnie", "spadek.kw_ukos"};
constexpr Keys kModeWords = {"spadek.kw_reczny", "spadek.kw_auto", "spadek.kw_zlinii", "spadek.kw_bazowa"};

constexpr std::size_t placeOf(auto value) { return static_cast<std::size_t>(value); }

void choice(support::Window& tk, std::string_view name, const Keys& keys, std::size_t chosen, int width) {
    std::vector<std::string> texts;
    for (const auto key : keys) texts.emplace_back(T(key));
    tk.choice(name, texts, chosen, width);
}
std::size_t chosenIn(support::Window& tk, std::string_view name, const Keys& keys) {
    return std::ranges::find(keys, tk("set", name), [](auto key) { return T(key); }) - keys.begin();
}

support::Shown askInWindow(Options& options) {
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
    choice(tk, ".jed", kUnits, placeOf(options.jed), 26);
    row(".jed", "spadek.lbl_jednostka", "12 2");
    choice(tk, ".tryb", kModes, placeOf(options.tryb), 34);
    row(".tryb", "spadek.lbl_skad", "2");
    tk.field(".h", "0", 10);
    row(".h", "spadek.lbl_h", "2");
    tk.field(".mpu", "1.0", 10);
    row(".mpu", "spadek.lbl_mpu", "2");
    tk("ttk::label", ".wskazowka", "-text", T("spadek.okno_hint"), "-foreground", "#555", "-justify", "left");
    tk("grid", ".wskazowka", "-columnspan", 2, "-sticky", "w", "-padx", 14, "-pady", "14 4");
    const auto shown = orve_cad_core::askOptions(tk, {.ok = T("spadek.btn_dalej")});
    if (shown != support::Shown::kConfirmed) return shown;

    options.jed = static_cast<Unit>(chosenIn(tk, ".jed", kUnits));
    options.tryb = static_cast<Mode>(chosenIn(tk, ".tryb", kModes));
    options.h = support::positiveOr(tk("set", ".h"), options.h);
    options.mpu = support::positiveOr(tk("set", ".mpu"), options.mpu);
    return shown;
}

bool askOnCommandLine(Options& options) {
    const auto jed = orve_ui_core::askKeyword("spadek.prompt_jednostka", kUnitWords, placeOf(options.jed));
    if (!jed) return false;
    const auto tryb = orve_ui_core::askKeyword("spadek.prompt_wartosc_tryb", kModeWords, placeOf(options.tryb));
    if (!tryb) return false;
    const auto number = [](std::string_view question, double otherwise) {
        return support::positiveOr(host::gcedGetString(true, T(question)).value, otherwise);
    };
    options.jed = static_cast<Unit>(*jed);
    options.tryb = static_cast<Mode>(*tryb);
    options.h = number("spadek.prompt_h", options.h);
    if (options.tryb == Mode::kFromHeights) options.mpu = number("spadek.prompt_mpu", options.mpu);
    return true;
}

}  // namespace

std::optional<Options> panel() {
    Options options{.h = orve_cad_core::textHeight()};
    const auto shown = askInWindow(options);
    const bool answered =
        shown == support::Shown::kNoDisplay ? askOnCommandLine(options) : shown == support::Shown::kConfirmed;
    return answered ? std::optional(options) : std::nullopt;
}

}  // namespace orve_slope_impl
