#include "support/selftest.h"

#include "orve_xlsx_core.h"
#include "support/file.h"
#include "support/number.h"

namespace orve_xlsx_core {
namespace {

// "[['Nr', 'Pole'], ['1', '10,5']]"
std::string shown(const auto& rows) {
    support::Value::List list;
    for (const auto& row : rows) list.items.emplace_back(support::Value::List{{row.begin(), row.end()}});
    return quoted(support::Value(list));
}

support::SelfTest selftest() {
    support::SelfTest test{.mark = "  - "};
    test.check(kolumna(0) == "A", "pierwsza kolumna to A");
    test.check(kolumna(25) == "Z", "26. kolumna to Z");
    test.check(kolumna(26) == "AA", "27. kolumna to AA");

    const support::TemporaryFolder folder;
    const auto file = folder.path() / "proba.xlsx";
    const std::string special = "Ścianka & <san.> 90\"";
    zapisz(file, {{"Typ", "Sztuk", "Pole [m2]"},
                  {"Oprawa awaryjna", 24, 3.75},
                  {"Żarówka ąęćłńóśżź", 28, 12.5},
                  {special, 63, 0.0}});
    test.check(exists(file), "plik powstal");
    const auto rows = czytaj(file);
    test.check(rows.size() == 4, support::fill("wrocily cztery wiersze, a nie %d", rows.size()));
    test.check(rows.at(2).at(0) == "Żarówka ąęćłńóśżź", "polskie znaki przezyly zapis i odczyt");
    test.check(rows.at(3).at(0) == special, "znaki specjalne XML nie psuja arkusza");
    test.check(rows.at(1).at(1) == "24", "liczba calkowita wraca jako 24");
    test.check(support::readReal(rows.at(1).at(2)).value() == 3.75, "liczba ulamkowa wraca jako 3.75");
    test.check(arkusze(file) == Texts{"ORVE"}, "nazwa arkusza");

    const auto gap = folder.path() / "dziura.xlsx";
    zapisz(gap, {{"A", {}, "C"}});
    const auto gapRows = czytaj(gap);
    test.check(!gapRows.empty() && gapRows[0].size() == 3 && gapRows[0][2] == "C",
               "pusta komorka w srodku nie przesuwa kolumn: " + shown(gapRows));
    test.check(czytaj(file, 9).empty(), "prosba o nieistniejacy arkusz oddaje pustke, nie wyjatek");

    test.check(
        shown(z_kolumn({{"Nr", "1", "2"}, {"Pole", "10,5", "8,0"}})) == "[['Nr', 'Pole'], ['1', '10,5'], ['2', '8,0']]",
        "kolumny zamienione na wiersze");
    test.check(shown(z_kolumn({{"A", "1", "2"}, {"B", "3"}})) == "[['A', 'B'], ['1', '3'], ['2', '']]",
               "krotsza kolumna dopelniona, kolumny sie nie rozjezdzaja");
    test.check(z_kolumn({}).empty(), "brak kolumn to brak wierszy");
    return test;
}

}  // namespace
}  // namespace orve_xlsx_core

extern "C" int orve_xlsx_core_selftest() { return orve_xlsx_core::selftest().printVerdict("orve_xlsx_core"); }
