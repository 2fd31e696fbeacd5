#include "selftest.h"

#include <algorithm>
#include <cmath>

#include "evaluation.h"
#include "support/error.h"
#include "support/format.h"

namespace orve_circuit_impl {

using support::quoted, support::Value;

namespace {

void checkCore(support::SelfTest& test) try {
    test.check(orve_circuit_core::selftest() == "OK", "rdzen core.selftest()");
} catch (const std::exception& error) {
    test.check(false, "rdzen core.selftest()", support::fill("%s: %s", support::kindOf(error), error.what()));
}

}  // namespace

support::SelfTest selftest() {
    support::SelfTest test{.mark = " FAIL ", .passMark = "  OK  "};
    checkCore(test);

    const orve_circuit_core::Network network{.cosfi = 0.95, .U = 400};
    const auto a = oblicz_obwod({"A", 18, 20, 27, 50, 4}, network);
    const auto b = oblicz_obwod({"B", 18, 30, 27, 50, 4}, network);
    const auto c = oblicz_obwod({"C", 25, 25, 27, 200, 2.5}, network);
    test.check(a.ok(), "obwod A: obie kontrole OK -> werdykt OK", quoted(a.ok()));
    test.check(!a.mp, "obwod A: brak podpowiedzi przekroju (spadek OK)");
    test.check(!b.ok() && !b.zab.w14_1, "obwod B: 14.1 zle -> werdykt SPRAWDZ", quoted(b.ok()));
    test.check(!c.ok() && !c.isDropPermitted, "obwod C: spadek przekroczony -> werdykt SPRAWDZ",
               quoted(c.dU_proc.value_or(0)));
    test.check(c.mp && c.mp->s_min_mm2 > 2.5, "obwod C: jest podpowiedz min. przekroju",
               c.mp ? quoted(c.mp->s_min_mm2) : "");

    const auto table = tabela_dane({a, b, c});
    const auto& kol = table.kolumny;
    const auto& kolory = table.kolory;
    test.check(kol.size() == 11, "tabela: 11 kolumn", quoted(kol.size()));
    Value::List lengths;
    for (const auto& column : kol) lengths.items.emplace_back(column.size());
    test.check(std::ranges::all_of(kol, [](auto& column) { return column.size() == 4; }),
               "tabela: naglowek + 3 wiersze danych", quoted(lengths));
    test.check(kolory.size() == 3, "tabela: kolory dlugosc = liczba obwodow", quoted(kolory.size()));
    Value::List coloured;
    for (const auto& colour : kolory) coloured.items.emplace_back(colour.isByColor());
    test.check(quoted(coloured) == "[False, True, True]", "tabela: wiersz A bez koloru, B i C oznaczone",
               quoted(coloured));

    using orve_circuit_core::prog_spadku_proc;
    test.check(std::abs(prog_spadku_proc(50) - 4.0) < 1e-9, "prog: 50 m = 4,0%");
    test.check(std::abs(prog_spadku_proc(300) - 4.5) < 1e-9, "prog: 300 m = 4,5%");
    return test;
}

}  // namespace orve_circuit_impl

extern "C" int orve_circuit_impl_selftest() { return orve_circuit_impl::selftest().printSummary("orve_circuit_impl"); }
