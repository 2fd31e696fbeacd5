#include "support/selftest.h"

#include <algorithm>
#include <cmath>
#include <iostream>

#include "orve_legend_core.h"
#include "support/format.h"
#include "support/number.h"

namespace orve_legend_core {
namespace {

using support::fill;
using support::fixed;
using support::Value;

struct SelfTest : support::SelfTest {
    SelfTest() : support::SelfTest{.mark = "  [!!] ", .passMark = "  [OK] "} {}
    void operator()(std::string_view label, bool holds, const Value& found) {
        check(holds, fill("%s -> %s", label, found));
    }
    void equal(std::string_view label, std::string_view found, std::string_view expected) {
        (*this)(label, found == expected, found);
    }
};

host::GcCmColor index(int aci) {
    host::GcCmColor kolor;
    kolor.setColorIndex(aci);
    return kolor;
}
host::GcCmColor rgb(int red, int green, int blue) {
    host::GcCmColor kolor;
    kolor.setRGB(red, green, blue);
    return kolor;
}

constexpr auto kLong = "BARDZO-DLUGA-NAZWA-WARSTWY-KONSTRUKCJA-ZELBET";
std::vector<Layer> layers() {
    return {{.nazwa = "0", .kolor = index(7), .lw = -1},
            {.nazwa = kLong, .kolor = index(1), .lw = 50, .opis = "sciany nosne"},
            {.nazwa = "OPIS", .kolor = rgb(12, 200, 30), .lw = 0, .plot = false, .opis = "warstwa opisowa"},
            {.nazwa = "cienka", .kolor = index(3), .lw = 13}};
}

Value shownEach(const auto& items, const auto& part) {
    Value::List list;
    for (const auto& item : items) list.items.emplace_back(part(item));
    return list;
}

void checkTexts(SelfTest& test) {
    test.equal("lw 25 -> 0.25 mm", lw_mm(25), "0.25 mm");
    test.equal("lw 0 -> 0.00 mm", lw_mm(0), "0.00 mm");
    test.equal("lw 211 -> 2.11 mm", lw_mm(211), "2.11 mm");
    test.equal("lw -3 -> domyslna", lw_mm(-3), "domyslna");
    test.equal("lw -1 -> wg warstwy", lw_mm(-1), "wg warstwy");
    test.equal("druk True -> Tak", druk_txt(true), "Tak");
    test.equal("druk False -> Nie", druk_txt(false), "Nie");
    test.equal("kolor ACI 3", kolor_txt(3), "ACI 3");
    test.equal("kolor RGB gdy aci poza 1-255", kolor_txt(256, {{10, 20, 30}}), "RGB 10,20,30");
    test.equal("kolor_rysunek RGB", kolor_rysunek({.kolor = rgb(255, 0, 0)}), "255,0,0");
    test.equal("kolor_rysunek ACI", kolor_rysunek({.kolor = index(5)}), "5");
    test.equal("kolor_rysunek brak", kolor_rysunek({}), "-");
}

void checkLayout(SelfTest& test) {
    const auto [kolumny, szer] = uklad_kolumn(layers(), 2.5);
    const double first = kolumny.front().w, needed = 45 * CHAR_W * 2.5, line = kolumny.at(2).w;
    test("6 kolumn", kolumny.size() == 6, shownEach(kolumny, [](auto& column) { return column.naglowek; }));
    test("x rosnace", std::ranges::adjacent_find(kolumny, std::greater_equal(), &Column::x) == kolumny.end(),
         shownEach(kolumny, [](auto& column) { return support::rounded(column.x, 1); }));
    test("kolumna Warstwa dobrana do najdluzszej nazwy", first >= needed, fixed(first, 1) + " >= " + fixed(needed, 1));
    test("kolumna linia = stala", std::abs(line - PROBKA_LINII_TH * 2.5) < 1e-6, line);
    test("szer_calkowita = suma kolumn+gap", szer > first, fixed(szer, 1));
}

void checkOrders(SelfTest& test) {
    const auto byName = sortuj_warstwy(layers()), byWidth = sortuj_warstwy(layers(), "szer"),
               byColour = sortuj_warstwy(layers(), "kolor");
    test("sort nazwa: '0' pierwsza", byName[0].nazwa == "0", shownEach(byName, [](auto& w) { return w.nazwa; }));
    test("sort szer: dodatnie rosnaco, ujemne na koniec",
         std::ranges::equal(byWidth, std::array{0, 13, 50, -1}, {}, &Layer::lw),
         shownEach(byWidth, [](auto& w) { return w.lw; }));
    test("sort kolor: ACI rosnaco potem RGB",
         byColour[0].nazwa == kLong && byColour[1].nazwa == "cienka" && byColour[2].nazwa == "0",
         shownEach(byColour, &kolor_rysunek));
}

}  // namespace
}  // namespace orve_legend_core

extern "C" int orve_legend_core_selftest() {
    orve_legend_core::SelfTest test;
    checkTexts(test);
    checkLayout(test);
    checkOrders(test);
    const int status = test.printLog();
    std::cout << support::fill("=== SELF-TEST orve_legend_core: %d/%d ===\n", test.passed, test.passed + test.failed);
    return status;
}
