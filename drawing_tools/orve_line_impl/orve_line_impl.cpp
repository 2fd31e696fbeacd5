#include <array>
#include <string>

#include "host/commandline.h"
#include "inputs.h"
#include "orve_cad_core.h"
#include "orve_texts.h"
#include "orve_ui_core.h"
#include "record.h"
#include "support/error.h"
#include "support/format.h"
#include "support/number.h"
#include "support/text.h"
#include "support/window.h"

// Makes a linetype with a text in it, for pipes and cables.
namespace orve_line_impl {

using orve_texts::T;
using orve_ui_core::say, orve_ui_core::sayFailed;

namespace {

struct Field {
    std::string Fields::*value;
    std::string_view label, question;  // keys of the catalogue
    bool blanks = false;               // may stand in the answer
};
constexpr std::array<Field, 6> kFields{{{&Fields::nazwa, "linia.pole_nazwa", "linia.cli_nazwa", true},
                                        {&Fields::txt, "linia.pole_tekst", "linia.cli_tekst", true},
                                        {&Fields::kreska, "linia.pole_kreska", "linia.cli_kreska"},
                                        {&Fields::przerwa, "linia.pole_przerwa", "linia.cli_przerwa"},
                                        {&Fields::skala, "linia.pole_skala", "linia.cli_skala"},
                                        {&Fields::styl, "linia.pole_styl", "linia.cli_styl", true}}};

bool askInWindow(Fields& fields) {
    auto window = support::Window::open(T("linia.okno_tytul"));
    if (!window) throw support::NoDisplay();
    auto& tk = *window;
    for (int row = 0; const auto& field : kFields) {
        const auto label = ".pole" + std::to_string(row), entry = ".wartosc" + std::to_string(row);
        tk("set", field.label, fields.*field.value);
        tk("ttk::label", label, "-text", T(field.label));
        tk("ttk::entry", entry, "-textvariable", field.label, "-width", 22);
        tk("grid", label, entry, "-sticky", "w", "-padx", 12, "-pady", 4);
        ++row;
    }
    tk("focus", ".wartosc0");
    tk(".wartosc0", "selection", "range", 0, "end");
    const auto shown = orve_cad_core::askOptions(tk, {.ok = T("wspolne.utworz"), .okFirst = true});
    if (shown != support::Shown::kConfirmed) return false;
    for (const auto& field : kFields) fields.*field.value = tk("set", field.label);
    return true;
}

bool askOnCommandLine(Fields& fields) {
    for (const auto& field : kFields) {
        auto& value = fields.*field.value;
        const auto answer = host::gcedGetString(field.blanks, support::fill("\n%s <%s>: ", T(field.question), value));
        if (!answer && field.value != &Fields::styl) return false;  // a style can be left open
        if (!answer || !support::trim(answer.value).empty()) value = answer.value;
    }
    return true;
}

bool panel(Fields& fields) {
    try {
        return askInWindow(fields);
    } catch (const support::Error& error) {
        say("linia.msg_panel_niedostepny", {error.kind()});
    }
    return askOnCommandLine(fields);
}

void linia() {
    Fields fields;
    if (!panel(fields)) return say("linia.msg_anulowano");
    const auto par = parsuj(fields);
    if (!par) {
        sayFailed("linia.msg_pusty_tekst");
        return say("linia.msg_anulowano");
    }
    const auto nazwa = utworz_rodzaj(*par);
    if (!nazwa) return sayFailed("linia.msg_nie_utworzono");
    if (*nazwa != par->nazwa) say("linia.msg_nazwa_zajeta", {*nazwa});
    const auto fmt = [](double length) { return support::general(length); };
    say("linia.msg_utworzono", {*nazwa, par->txt, fmt(par->kreska), fmt(par->przerwa), fmt(par->skala)});
    say("linia.msg_przypisz");
}

}  // namespace
}  // namespace orve_line_impl

extern "C" void orve_line_impl_load() {
    orve_ui_core::add({"ORVE_LINIA", "ORVE_LINETYPE", &orve_line_impl::linia, "linia.msg_blad_ogolny"});
}
