#include "form.h"

#include <algorithm>
#include <array>

#include "host/commandline.h"
#include "host/commands.h"
#include "orve_cad_core.h"
#include "support/format.h"
#include "support/number.h"
#include "support/text.h"

namespace orve_circuit_impl {

using namespace orve_circuit_data;
using support::fill;

namespace {

constexpr int LICZBA_WIERSZY = 12;
constexpr std::string_view kSinglePhase = "1-fazowa (230V)";

struct Heading {
    std::string_view text;
    int width;
};
constexpr std::array<Heading, 6> kHeadings{
    {{"Nazwa", 12}, {"IB [A]", 7}, {"In [A]", 7}, {"IZ [A]", 7}, {"L [m]", 7}, {"s [mm²]", 7}}};

double number(std::string_view typed, double otherwise = 0) { return support::readTyped(typed).value_or(otherwise); }

std::string cell(int row, std::size_t column) { return fill(".obwody.r%dc%d", row, column); }

void placeNetwork(support::Window& tk) {
    tk("ttk::frame", ".siec");
    std::vector<std::string> materials;
    for (const auto& [material, gamma] : GAMMA) materials.emplace_back(material);
    tk.choice(".siec.material", materials, 0, 8);
    tk.choice(".siec.faza", {"3-fazowa (400V)", std::string(kSinglePhase)}, 0, 14);
    tk.field(".siec.cosfi", support::fixed(COSFI_DOMYSLNE, 2), 8);
    tk.field(".siec.u", "0", 8);

    const auto place = [&](int row, int column, std::string_view text, std::string_view name) {
        const auto label = std::string(name) + "_opis";
        tk("ttk::label", label, "-text", text);
        tk("grid", label, "-row", row, "-column", column, "-sticky", "w", "-pady", 2, "-padx", column ? "12 0" : "0");
        tk("grid", name, "-row", row, "-column", column + 1, "-sticky", "w", "-padx", 6);
    };
    place(0, 0, "Materiał żyły:", ".siec.material");
    place(0, 2, "Sieć:", ".siec.faza");
    place(1, 0, "cosφ:", ".siec.cosfi");
    place(1, 2, "U [V] (0=auto):", ".siec.u");
    tk("grid", ".siec", "-sticky", "we", "-padx", 14, "-pady", 10);
}

void placeCircuits(support::Window& tk) {
    tk("ttk::labelframe", ".obwody", "-padding", "10 6", "-text",
       "Obwody (Nazwa · IB · In · IZ · długość L · przekrój s)");
    const auto place = [&](int row, std::size_t column, int below) {
        tk("grid", cell(row, column), "-row", row, "-column", column, "-sticky", "w", "-padx", 3, "-pady", below);
    };
    for (std::size_t column = 0; column < kHeadings.size(); ++column) {
        tk("ttk::label", cell(0, column), "-text", kHeadings[column].text, "-foreground", "#333");
        place(0, column, 0);
    }
    // The Tab key follows the order in which the fields are made.
    for (int row = 1; row <= LICZBA_WIERSZY; ++row)
        for (std::size_t column = 0; column < kHeadings.size(); ++column) {
            tk.field(cell(row, column), "", kHeadings[column].width);
            place(row, column, 1);
        }
    tk("grid", ".obwody", "-sticky", "we", "-padx", 14);
}

// Rows without a design current are left out, whatever else they hold.
std::vector<EnteredCircuit> readCircuits(support::Window& tk) {
    std::vector<EnteredCircuit> obwody;
    for (int row = 1; row <= LICZBA_WIERSZY; ++row) {
        const auto value = [&](std::size_t column) { return number(tk("set", cell(row, column))); };
        if (!(value(1) > 0)) continue;
        const auto typed = tk("set", cell(row, 0));
        const auto name = support::trim(typed);
        obwody.push_back(
            {name.empty() ? fill("Obw%d", row) : std::string(name), value(1), value(2), value(3), value(4), value(5)});
    }
    return obwody;
}

orve_circuit_core::Network readNetwork(support::Window& tk) {
    const double voltage = number(tk("set", ".siec.u"));
    return {.material = std::ranges::find(GAMMA, tk("set", ".siec.material"), &Entry::key)->key,
            .faza = tk("set", ".siec.faza") == kSinglePhase ? 1 : 3,
            .cosfi = std::clamp(number(tk("set", ".siec.cosfi"), COSFI_DOMYSLNE), 0.0, 1.0),
            .U = voltage > 0 ? std::optional(voltage) : std::nullopt};
}

std::string ask(std::string_view question) {
    return std::string(support::trim(host::gcedGetString(true, question).value));
}

}  // namespace

support::Shown panel(Form& form) {
    auto window = support::Window::open("ORVE Obwód — dobór zabezpieczenia + spadek napięcia");
    if (!window) return support::Shown::kNoDisplay;
    auto& tk = *window;
    placeNetwork(tk);
    placeCircuits(tk);
    tk("ttk::label", ".wskazowka", "-foreground", "#555", "-justify", "left", "-wraplength", 560, "-text",
       "Wypełnij tyle wierszy, ile obwodów. Puste (bez IB) pomijam.\nProg spadku liczę sam wg długości (4% + "
       "dodatek WLZ >100 m). Po policzeniu wskażesz punkt wstawienia tabeli werdyktów.");
    tk("grid", ".wskazowka", "-sticky", "w", "-padx", 14, "-pady", 4);
    tk("focus", cell(1, 0));
    const auto shown = orve_cad_core::askOptions(tk, {.ok = "Policz >", .anuluj = "Anuluj"});
    if (shown == support::Shown::kConfirmed) form = {readNetwork(tk), readCircuits(tk)};
    return shown;
}

Form panel_cli() {
    Form form;
    if (support::lower(ask("\nMaterial Cu/Al <Cu>: ")).starts_with("al")) form.network.material = "Al";
    if (ask("\nSiec 3/1 faz <3>: ") == "1") form.network.faza = 1;
    for (int n = 1;; ++n) {
        const auto nazwa = ask(fill("\nNazwa obwodu %d (Enter=koniec): ", n));
        if (nazwa.empty()) return form;
        const auto typed = ask("  IB [A]: ");
        const double Ib = number(typed);
        if (!(Ib > 0)) {  // the circuit is left out
            if (!typed.empty()) host::commandFailed();
            continue;
        }
        // Braces are read from left to right, and so are the questions asked.
        form.obwody.push_back({nazwa, Ib, number(ask("  In [A]: ")), number(ask("  IZ [A]: ")),
                               number(ask("  L [m]: ")), number(ask("  s [mm2]: "))});
    }
}

}  // namespace orve_circuit_impl
