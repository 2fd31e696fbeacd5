#include "evaluation.h"
#include "form.h"
#include "host/commandline.h"
#include "host/commands.h"
#include "orve_boot.h"
#include "orve_cad_core.h"
#include "selftest.h"
#include "support/error.h"
#include "support/format.h"

// Checks low-voltage circuits: a report on the command line, and a table of the verdicts in the drawing.
namespace orve_circuit_impl {
namespace {

using host::gcutPrintf;
using support::fill;

void insertTable(const std::vector<Assessment>& wyniki) {
    const auto point = host::gcedGetPoint("\nPunkt wstawienia tabeli werdyktow (Enter=pomin): ");
    if (!point) return gcutPrintf("\n[3/3] Tabela pominieta (wynik w konsoli powyzej).");
    const auto table = tabela_dane(wyniki);
    const bool drawn = orve_table_core::rysuj_tabele({point.value.x, point.value.y}, table).ok;
    if (drawn)
        orve_cad_core::zaproponuj_arkusz(table.kolumny, {.baza = "obwody", .tytul = table.tytul});
    else
        host::commandFailed();
    gcutPrintf(fill("\n[3/3] Tabela %s.", drawn ? "wstawiona" : "NIE wstawiona (patrz konsola)"));
}

void obwod() try {
    orve_boot::zdarzenie("ORVE_OBWOD");
    Form form;
    const auto shown = panel(form);
    if (shown == support::Shown::kCancelled) return gcutPrintf("\nAnulowano.");
    if (shown == support::Shown::kNoDisplay) form = panel_cli();
    if (form.obwody.empty()) return gcutPrintf("\n[Obwod] Brak obwodow (podaj przynajmniej IB).");

    std::vector<Assessment> wyniki;
    for (const auto& entered : form.obwody) wyniki.push_back(oblicz_obwod(entered, form.network));
    gcutPrintf(fill("\n[1/3] Policzono %d obwodow.", wyniki.size()));
    for (const auto& line : raport_linie(wyniki, form.network)) gcutPrintf("\n" + line);
    gcutPrintf("\n[2/3] Werdykty policzone.");
    insertTable(wyniki);
} catch (const std::exception& error) {
    host::commandFailed();
    orve_boot::blad("ORVE_OBWOD", error);
    gcutPrintf(fill("\n[Obwod BLAD] %s: %s", support::kindOf(error), error.what()));
}

void obwod_test() try {
    const auto test = selftest();
    for (const auto& line : test.log) gcutPrintf("\n" + line);
    gcutPrintf(fill("\n[OBWOD TEST] %d OK / %d FAIL.", test.passed, test.failed));
} catch (const std::exception& error) {
    host::commandFailed();
    gcutPrintf(fill("\n[OBWOD TEST BLAD] %s: %s", support::kindOf(error), error.what()));
}

}  // namespace
}  // namespace orve_circuit_impl

extern "C" void orve_circuit_impl_load() {
    host::command({"ORVE_OBWOD", "ORVE_CIRCUIT", "ORVE", &orve_circuit_impl::obwod});
    host::command({"ORVE_OBWOD_TEST", "ORVE_CIRCUIT_TEST", "ORVE", &orve_circuit_impl::obwod_test});
}
