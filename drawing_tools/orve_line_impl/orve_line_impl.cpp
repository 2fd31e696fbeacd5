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
using orve_ui_core::powiedz;

namespace {

struct Pole {
    std::string Pola::*wartosc;
    std::string_view okno, pytanie;  // keys of the catalogue
    bool blanks = false;             // may stand in the answer
};
constexpr std::array<Pole, 6> kPola{{{&Pola::nazwa, "linia.pole_nazwa", "linia.cli_nazwa", true},
                                     {&Pola::txt, "linia.pole_tekst", "linia.cli_tekst", true},
                                     {&Pola::kreska, "linia.pole_kreska", "linia.cli_kreska"},
                                     {&Pola::przerwa, "linia.pole_przerwa", "linia.cli_przerwa"},
                                     {&Pola::skala, "linia.pole_skala", "linia.cli_skala"},
                                     {&Pola::styl, "linia.pole_styl", "linia.cli_styl", true}}};

bool okno(Pola& pola) {
    auto window = support::Window::open(T("linia.okno_tytul"));
    if (!window) throw support::NoDisplay();
    auto& tk = *window;
    for (int row = 0; const auto& pole : kPola) {
        const auto label = ".pole" + std::to_string(row), entry = ".wartosc" + std::to_string(row);
        tk("set", pole.okno, pola.*pole.wartosc);
        tk("ttk::label", label, "-text", T(pole.okno));
        tk("ttk::entry", entry, "-textvariable", pole.okno, "-width", 22);
        tk("grid", label, entry, "-sticky", "w", "-padx", 12, "-pady", 4);
        ++row;
    }
    tk("focus", ".wartosc0");
    tk(".wartosc0", "selection", "range", 0, "end");
    if (orve_cad_core::askOptions(tk, T("wspolne.utworz")) != support::Shown::kConfirmed) return false;
    for (const auto& pole : kPola) pola.*pole.wartosc = tk("set", pole.okno);
    return true;
}

bool pytania(Pola& pola) {
    for (const auto& pole : kPola) {
        auto& value = pola.*pole.wartosc;
        const auto answer = host::gcedGetString(pole.blanks, support::fill("\n%s <%s>: ", T(pole.pytanie), value));
        if (!answer && pole.wartosc != &Pola::styl) return false;  // a style can be left open
        if (!answer || !support::trim(answer.value).empty()) value = answer.value;
    }
    return true;
}

bool panel(Pola& pola) {
    try {
        return okno(pola);
    } catch (const support::Error& error) {
        powiedz("linia.msg_panel_niedostepny", {error.kind()});
    }
    return pytania(pola);
}

void linia() {
    Pola pola;
    if (!panel(pola)) return powiedz("linia.msg_anulowano");
    const auto par = parsuj(pola);
    if (!par) {
        powiedz("linia.msg_pusty_tekst");
        return powiedz("linia.msg_anulowano");
    }
    const auto nazwa = utworz_rodzaj(*par);
    if (!nazwa) return powiedz("linia.msg_nie_utworzono");
    if (*nazwa != par->nazwa) powiedz("linia.msg_nazwa_zajeta", {*nazwa});
    const auto fmt = [](double length) { return support::general(length); };
    powiedz("linia.msg_utworzono", {*nazwa, par->txt, fmt(par->kreska), fmt(par->przerwa), fmt(par->skala)});
    powiedz("linia.msg_przypisz");
}

}  // namespace
}  // namespace orve_line_impl

extern "C" void orve_line_impl_load() {
    orve_ui_core::add({"ORVE_LINIA", "ORVE_LINETYPE", &orve_line_impl::linia, "linia.msg_blad_ogolny"});
}
