#include "support/selftest.h"

#include "orve_anonblock_core.h"
#include "support/format.h"

namespace orve_anonblock_core {
namespace {

// So many lines of one length, and perhaps a text, which has no size.
Definition block(std::size_t lines, double length, double dx, double dy, bool text = true) {
    Definition definicja{.encje = std::vector<std::optional<double>>(lines, length), .bbox = {dx, dy}};
    if (text) definicja.encje.emplace_back();
    return definicja;
}

std::string podsumowanie(const std::vector<Group>& grupy) {
    const auto [definitions, shapes] = liczby(grupy);
    return support::fill("%d anonimowych definicji to w rzeczywistosci %d %s", definitions, shapes,
                         shapes == 1  ? "typ"
                         : shapes < 5 ? "typy"
                                      : "typow");
}

support::SelfTest selftest() {
    support::SelfTest test{.mark = "  - "};
    test.check(czy_anonim("*U253"), "*U253 ma byc anonimem");
    test.check(!czy_anonim("*D100"), "*D100 to blok wymiarowy - NIE anonim");
    test.check(!czy_anonim("2X36W_OPRAWA"), "nazwany blok to nie anonim");
    test.check(!czy_anonim(""), "pusta nazwa to nie anonim");

    const auto grupy =
        pogrupuj({{"*U1", block(24, 10, 100, 50)}, {"*U2", block(24, 10, 100, 50)}, {"*U3", block(48, 10, 200, 50)}});
    test.check(grupy.size() == 2, support::fill("dwa rozne ksztalty = dwie grupy, wyszlo %d", grupy.size()));
    test.check(grupy.front().nazwy.size() == 2, "wieksza grupa ma dwie nazwy");
    const auto shapes = [](const Definition& one, const Definition& other) {
        return pogrupuj({{"*U1", one}, {"*U2", other}}).size();
    };
    test.check(shapes(block(24, 10, 100, 50), block(24, 20, 200, 100)) == 2, "inny rozmiar to inny typ");
    test.check(shapes(block(24, 10, 100, 50), block(24, 10, 100.00001, 50)) == 1,
               "szum ponizej tolerancji to ten sam typ");
    test.check(shapes(block(25, 1, 59.5, 59.5, false), block(25, 1, 59.504, 59.504, false)) == 1,
               "59.500 i 59.504 to ten sam ksztalt");
    test.check(shapes(block(49, 1, 16.5, 18.291, false), block(49, 1, 10.205, 15.041, false)) == 2,
               "rozne rozmiary opraw zostaja osobnymi typami");
    test.check(pogrupuj({{"OPRAWA_01", block(1, 1, 1, 1)}, {"*D1", block(1, 1, 1, 1)}}).empty(),
               "nazwane i wymiarowe pomijamy");

    test.check(nazwa_dla_grupy(1, {}) == "SYMBOL_01", "pierwsza nazwa to SYMBOL_01");
    test.check(nazwa_dla_grupy(1, {"SYMBOL_01"}) == "SYMBOL_02", "zajeta nazwa -> nastepna");
    test.check(nazwa_dla_grupy(1, {}, "OPRAWA") == "OPRAWA_01", "wlasny rdzen wchodzi do nazwy");
    test.check(oczysc_rdzen("") == "SYMBOL", "pusto -> rdzen domyslny");
    test.check(oczysc_rdzen("   ") == "SYMBOL", "same spacje -> rdzen domyslny");
    test.check(oczysc_rdzen("*?<>") == "SYMBOL", "same zakazane znaki -> rdzen domyslny");
    test.check(oczysc_rdzen("oprawa") == "OPRAWA", "male litery -> wielkie");
    test.check(oczysc_rdzen("oprawa awaryjna") == "OPRAWA_AWARYJNA", "spacja -> podkreslenie");
    test.check(oczysc_rdzen("mebel/typ*1") == "MEBEL_TYP_1", "zakazane znaki -> podkreslenie");
    test.check(oczysc_rdzen("", "SIMBOL") == "SIMBOL", "rynkowy rdzen domyslny przechodzi");
    test.check(podsumowanie(grupy).find("2 typy") != std::string::npos, "podsumowanie mowi o dwoch typach");
    test.settled(1);  // a fingerprint knows nothing of the classes of entities, which a file does not tell
    return test;
}

}  // namespace
}  // namespace orve_anonblock_core

extern "C" int orve_anonblock_core_selftest() {
    return orve_anonblock_core::selftest().printVerdict("orve_anonblock_core");
}
