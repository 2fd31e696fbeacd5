#include "support/selftest.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <iostream>
#include <numeric>
#include <source_location>

#include "drawing.h"
#include "layout.h"
#include "support/format.h"

namespace orve_table_core {
namespace {

using support::fill;
using support::Value;

struct SelfTest : support::SelfTest {
    // A failed check tells where it stands, and what was found there.
    void operator()(bool holds, const Value& found = "", std::source_location where = std::source_location::current()) {
        check(holds, fill("%s:%d", where.file_name(), where.line()), shown(found));
    }
};

bool near(double a, double b, double tolerance = 1e-9) { return std::abs(a - b) < tolerance; }
bool near(const std::optional<double>& a, double b) { return a && near(*a, b); }

double width(const Table& table) { return uklad(table).szer.at(0); }

void checkWidths(SelfTest& test) {
    auto u = uklad({.kolumny = {{"Warstwa", "OBRYS", "SUMA"}, {"Liczba", "12", "12"}}, .h = 2, .min_znaki = {0, 6}});
    test(u.n_rows == 3, u.n_rows);
    test(near(u.charw, 1.9));
    test(near(u.row_h, 3.6));
    test(near(u.szer.at(0), 15.7), u.szer[0]);
    test(near(u.szer.at(1), 13.8), u.szer[1]);
    test(near(u.lewe.at(0), 0) && near(u.lewe.at(1), 15.7));
    test(near(u.W, 29.5), u.W);
    test(near(u.Htab, 10.8));

    u = uklad({.kolumny = {{"Nr", "1", "SUMA"}, {"X", "5", "5"}}, .h = 2, .min_znaki = {0, 6}});
    test(near(u.szer.at(1), 13.8), u.szer[1]);
    u = uklad({.kolumny = {{"Nr", "1"}, {"Pole [m2]", "5000.00"}, {"Obwod [m]", "300.00"}}, .h = 2.5});
    test(u.n_rows == 2);
    test(u.lewe.size() == 3 && near(u.lewe[0], 0));
    u = uklad({.kolumny = {}, .h = 2});
    test(u.n_rows == 0 && u.W == 0);
    u = uklad({.kolumny = {{"Wynik", "obustronne 0,75 i 0,9 m; odstep 1,0-1,1 m"}}, .h = 2, .max_znaki = {10}});
    test(near(u.szer.at(0), 21.4), u.szer[0]);

    const Columns areas{{"Pole [m2]", "5000.00"}, {"Obwod [m]", "300.00"}};
    const auto free = uklad({.kolumny = areas, .h = 2.5}),
               unlimited = uklad({.kolumny = areas, .h = 2.5, .max_znaki = {}});
    test(free.szer == unlimited.szer && near(free.W, unlimited.W, 1e-12));

    u = uklad({.kolumny = {{"Nr", "1", "SUMA"}, {"Pole [m2]", "5,00", "5,00"}, {"Obwod [m]", "9,00", "9,00"}},
               .h = 25,
               .szer_kol = {160, 300, 300}});
    test(u.szer == std::vector<double>{160, 300, 300});
    test(near(u.W, 760) && u.lewe == std::vector<double>{0, 160, 460});
    u = uklad({.kolumny = {{"Nr", "1"}, {"Pole [m2]", "5,00"}}, .h = 25, .szer_kol = {160}});
    test(u.szer.size() == 2 && u.szer[0] != 160);
}

void checkShape(SelfTest& test, const Table& table) {
    const auto u = uklad(table);
    Value::List columns;
    for (const auto& column : table.kolumny) columns.items.emplace_back(Value::List{column});
    const auto label = fill("uklad(%r, h=%s)", columns, table.h);
    test(u.szer.size() == table.kolumny.size(), label);
    test(u.lewe.size() == table.kolumny.size(), label);
    test(u.n_rows == std::ssize(table.kolumny[0]), label);
    test(near(u.W, std::accumulate(u.szer.begin(), u.szer.end(), 0.0)), label);
    test(near(u.lewe[0], 0, 1e-12), label);
    test(std::ranges::adjacent_find(u.lewe, std::greater_equal()) == u.lewe.end(), label);
    test(near(u.lewe.back() + u.szer.back(), u.W), label);
    test(std::ranges::min(u.szer) >= 2 * u.inset - 1e-9, label);
    test(near(u.Htab, u.n_rows * u.row_h), label);
    test(u.row_h > table.h, label);
}

void checkLayout(SelfTest& test) {
    checkWidths(test);
    for (const Table& table : std::initializer_list<Table>{
             {.kolumny = {{"A"}, {"B"}}, .h = 2},
             {.kolumny = {{"Nr", "1", "2", "SUMA"}, {"Pole [m2]", "5,00", "7,00", "12,00"}}, .h = 2.5},
             {.kolumny = {{"", ""}, {"", ""}}, .h = 1},
             {.kolumny = {{"x"}}, .h = 0.5},
             {.kolumny = {{"Warstwa", "OBRYS"}, {"Liczba", "12"}}, .h = 2, .min_znaki = {0, 6}},
             {.kolumny = {{"dlugi naglowek tabeli", "a"}}, .h = 2, .max_znaki = {5}},
             {.kolumny = {{"Nr", "1"}, {"Pole", "5"}}, .h = 25, .szer_kol = {160, 300}}})
        checkShape(test, table);

    std::vector<double> growing;
    for (const std::size_t length : {0, 1, 2, 4, 8, 40})
        growing.push_back(width({.kolumny = {{std::string(length, 'a')}}, .h = 2}));
    test(std::ranges::is_sorted(growing), "monotonicznosc szerokosci");

    const Columns layers{{"Warstwa", "OBRYS"}};
    const double base = width({.kolumny = layers, .h = 2});
    test(width({.kolumny = layers, .h = 2, .min_znaki = {30}}) >= base);
    test(width({.kolumny = layers, .h = 2, .min_znaki = {1}}) == base);
    test(width({.kolumny = layers, .h = 2, .max_znaki = {3}}) <= base);
    test(width({.kolumny = layers, .h = 2, .max_znaki = {99}}) == base);

    const Columns areas{{"Nr", "1"}, {"Pole", "5"}};
    const auto r2 = uklad({.kolumny = areas, .h = 2}), r4 = uklad({.kolumny = areas, .h = 4});
    test(near(r4.W, 2 * r2.W), Value::Tuple{{r2.W, r4.W}});
    test(near(r4.Htab, 2 * r2.Htab));

    test.settled(1);  // a table without a list of columns cannot be written
    const auto none = uklad({.kolumny = {{}}, .h = 2}), empty = uklad({.kolumny = {}, .h = 2});
    test(none.n_rows == 0 && none.W == 0);
    test(empty.szer.empty() && empty.lewe.empty() && empty.W == 0);
}

void checkTexts(SelfTest& test) {
    std::string wrong;
    for (const auto* number : {"12", "-3,5", "1 234", "0", "12.7"})
        if (!liczbowe(number)) wrong = number;
    for (const auto* text : {"SUMA", "", "m2", "12a", "-"})
        if (liczbowe(text)) wrong = fill("%r", text);
    test(wrong.empty(), wrong);

    for (const auto* text : {"Pole [m2]", "V [m3]", "Pole [m²]", "SUMA", "", "12", "M2 i m3"}) {
        const auto unit = norm_jedn(text);
        if (norm_jedn(unit) != unit || unit.find("m2") != unit.npos || unit.find("m3") != unit.npos) wrong = unit;
    }
    test(wrong.empty(), wrong);

    test(wcell("ABCD") > wcell("abcd"));
    test(wcell("") == 0 && wcell("abc") == 3);
    test(wcell("Pole [m2]") == wcell("Pole [m²]"));
}

void checkWithoutHost(SelfTest& test) {
    const Table table{.tytul = "T", .kolumny = {{"a"}, {"b"}}, .h = 2};
    const auto drawn = rysuj_tabele({}, table);
    test(!drawn);
    test(!drawn.table);
    test(!aktualizuj_tabele({}, table));
    test(!rysuj_tabele_obiekt({}, table));
    test.settled(1);  // blocks are looked for only when a table was made
    test(!rysuj_tabele_siatka({}, table));
    test(!rysuj_tabele_natywna({}, table));
    test(!rysuj_tabele({}, {.kolumny = {{"a"}}, .h = 2, .tylko_natywna = true}));
}

void checkNativeWidths(SelfTest& test) {
    const auto width = [](const std::string& text, int least = 0, int most = 0) {
        return szerokosc_kolumny({text}, 2, least, most);
    };
    test(width("abc") > width("ab"));
    test(width("ABC") > width("abc"));
    test(near(width(std::string(100, 'x')), width(std::string(42, 'x'))));
    test(szerokosc_kolumny({}, 2) > 0);
    test(width("ab", 20) > width("ab"));
    test(width("abcdefghij", 0, 3) < width("abcdefghij"));
}

void checkScales(SelfTest& test) {
    test(near(skala_do_komorki(10, 10, 5, 5), 0.4));
    test(near(skala_do_komorki(20, 10, 5, 5), 0.2));
    test(near(skala_do_komorki(10, 20, 5, 5), 0.2));
    test(near(skala_do_komorki(10, 0, 5, 5), 0.4));
    test(near(skala_do_komorki(0, 10, 5, 5), 0.4));
    test(!skala_do_komorki(0, 0, 5, 5));
    test(!skala_do_komorki(10, 10, 0, 5));
    test(!skala_do_komorki(10, 10, -1, 5));
    test.settled(2);  // sizes are numbers
    test(near(skala_do_komorki(1, 1, 5, 5), 4));
    test(near(skala_do_komorki(-10, -10, 5, 5), 0.4));
}

SelfTest selftest() {
    SelfTest test;
    checkLayout(test);
    checkTexts(test);
    if (!host::hostPresent()) checkWithoutHost(test);
    checkNativeWidths(test);
    checkScales(test);
    return test;
}

}  // namespace
}  // namespace orve_table_core

extern "C" int orve_table_core_selftest() {
    const auto test = orve_table_core::selftest();
    if (test.failed == 0) std::cout << support::fill("orve_table_core self-test: %d OK\n", test.passed);
    return test.printLog();
}
