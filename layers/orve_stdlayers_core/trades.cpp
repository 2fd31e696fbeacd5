#include "trades.h"

#include "host/commandline.h"
#include "host/commands.h"
#include "orve_cad_core.h"
#include "orve_stdlayers_core.h"
#include "orve_texts.h"
#include "orve_ui_core.h"
#include "support/format.h"
#include "support/text.h"
#include "support/window.h"

namespace orve_stdlayers_core {

using orve_texts::T;
using orve_ui_core::say;
using support::fill;

namespace {

std::set<std::string> usualTrades() { return {dane().DEFAULT_ON.begin(), dane().DEFAULT_ON.end()}; }

// The ticked trades come back in `wybrane`, which holds the preselected ones at first.
support::Shown panel(std::set<std::string>& wybrane) {
    auto window = support::Window::open(T("warstwy.okno_tytul"));
    if (!window) return support::Shown::kNoDisplay;
    auto& tk = *window;
    tk("ttk::label", ".pytanie", "-text", T("warstwy.okno_pytanie"), "-font", "TkHeadingFont");
    tk("grid", ".pytanie", "-sticky", "w", "-padx", 12, "-pady", 8);
    auto variable = [](std::string_view key) { return "branza_" + std::string(key); };
    int row = 0;
    for (auto& trade : dane().BRANZE) {
        auto box = ".box" + std::to_string(++row);
        auto name = T("warstwy.branza_" + std::string(trade.key));
        tk("set", variable(trade.key), wybrane.contains(std::string(trade.key)));
        tk("ttk::checkbutton", box, "-variable", variable(trade.key), "-text",
           fill(T("warstwy.panel_pozycja"), name, trade.layers.size()));
        tk("grid", box, "-sticky", "w", "-padx", 14, "-pady", 1);
    }
    const auto shown = orve_cad_core::askOptions(tk, {.ok = T("wspolne.utworz")});
    if (shown != support::Shown::kConfirmed) return shown;
    wybrane.clear();
    for (auto& trade : dane().BRANZE)
        if (tk("set", variable(trade.key)) == "1") wybrane.emplace(trade.key);
    return shown;
}

}  // namespace

std::set<std::string> panel_cli() {
    if (!host::hostPresent()) return usualTrades();
    auto keys = support::join(dane().kategorie(), " ");
    auto answer = host::gcedGetString(true, fill(T("warstwy.prompt_branze_cli"), keys));
    auto words = support::words(answer.value);
    if (!answer || words.empty()) return usualTrades();  // Escape, too, gives the usual trades
    return {words.begin(), words.end()};
}

void generuj() {
    if (!host::hostPresent()) return;
    auto wybrane = usualTrades();
    auto shown = panel(wybrane);
    if (shown == support::Shown::kCancelled) return say("warstwy.msg_anulowano", {W});
    if (shown == support::Shown::kNoDisplay) wybrane = panel_cli();
    if (wybrane.empty()) return say("warstwy.msg_brak_branzy", {W});
    auto [created, existing] = utworz_warstwy(wybrane);
    say("warstwy.msg_utworzono", {W, created, existing});
    say("warstwy.msg_kolory_info");
    if (created + existing == 0) host::commandFailed();  // what was typed names no trade
}

}  // namespace orve_stdlayers_core
