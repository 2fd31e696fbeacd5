#include "support/selftest.h"

#include <algorithm>
#include <cmath>

#include "orve_pipe_core.h"

// Cases worked out by hand.
namespace orve_pipe_core {
namespace {

using support::SelfTest;

bool near(double a, double b, double tolerance = 1e-9) { return std::abs(a - b) < tolerance; }

void checkPipes(SelfTest& test) {
    const Points straight{{0, 0}, {100, 0}}, corner{{0, 0}, {50, 0}, {50, 50}};
    const Points bend{{0, 0}, {50, 0}, {85.355339, 35.355339}};

    auto r = buduj(straight, {20, 5}, {60, -3}, 2);
    test.check(near(r.dlugosc, 40, 1e-6), "dlugosc rury = odleglosc miedzy rzutami A i B");
    test.check(r.lewa.size() == 2 && r.prawa.size() == 2, "prosta daje dwie krawedzie po dwa punkty");
    test.check(!r.lewa.empty() && near(r.lewa[0].y, 1) && near(r.prawa[0].y, -1),
               "krawedzie odsuniete o polowe szerokosci w obie strony");
    test.check(r.zaslepki.size() == 2, "rura domknieta na obu koncach");
    test.check(near(buduj(straight, {60, 0}, {20, 0}, 2).dlugosc, 40, 1e-6),
               "kolejnosc klikniecia A i B nie ma znaczenia");

    r = buduj(corner, {10, 0}, {50, 30}, 4);
    test.check(std::ranges::count(r.os, host::GcGePoint2d{50, 0}) > 0,
               "wycinek zachowuje wierzcholek trasy, nie idzie na skroty");
    test.check(near(r.dlugosc, 70, 1e-6), "dlugosc liczona PO TRASIE, nie w linii prostej");
    test.check(std::ranges::any_of(r.lewa, [](auto p) { return !near(p.x, 50) && !near(p.y, 0); }),
               "naroznik dostaje wlasny punkt na krawedzi");
    const auto hasOnce = [](const Points& edge, double x, double y) {
        return std::ranges::count_if(edge, [&](auto p) { return near(p.x, x) && near(p.y, y); }) == 1;
    };
    test.check(hasOnce(r.lewa, 48, 2), "na zalamaniu 90 stopni krawedz zewnetrzna trzyma pelna szerokosc");
    test.check(hasOnce(r.prawa, 52, -2), "na zalamaniu 90 stopni krawedz wewnetrzna trzyma pelna szerokosc");
    test.check(std::ranges::all_of(buduj(bend, {10, 0}, {75, 25}, 4).lewa,
                                   [](auto p) { return p.x >= 50 || std::abs(p.y) > 1.999; }),
               "na ostrym zakrecie rura nie zweza sie przed wierzcholkiem");

    test.check(buduj(straight, {20, 0}, {20, 0}, 2).os.empty(), "A i B w tym samym miejscu = brak rury");
    test.check(buduj(straight, {0, 0}, {10, 0}, 0).os.empty(), "zerowa szerokosc = brak rury");
    test.check(buduj({{0, 0}}, {0, 0}, {1, 0}, 2).os.empty(), "jeden punkt to nie trasa");
    test.check(buduj({}, {0, 0}, {1, 0}, 2).os.empty(), "brak trasy nie wywala sie");
    test.check(buduj(straight, {20, 0}, {60, 0}, 2, false).zaslepki.empty(), "rura otwarta nie dostaje zaslepek");
}

void checkJoining(SelfTest& test) {
    const Points first{{0, 0}, {10, 0}}, second{{10, 0}, {20, 0}}, third{{20, 0}, {30, 0}};
    const Points all{{0, 0}, {10, 0}, {20, 0}, {30, 0}};

    auto joined = sklej_trase({first, second, third});
    test.check(joined.count == 3 && joined.trasa.front() == all.front() && joined.trasa.back() == all.back(),
               "trzy odcinki skladaja sie w jedna trase");
    test.check(joined.trasa.size() == 4, "wspolne konce nie dubluja sie w sklejonej trasie");
    joined = sklej_trase({second, third, first});
    test.check(joined.count == 3 && joined.trasa.size() == 4, "kolejnosc wskazania nie ma znaczenia");
    joined = sklej_trase({first, {{20, 0}, {10, 0}}});
    test.check(joined.count == 2 && joined.trasa == Points{{0, 0}, {10, 0}, {20, 0}},
               "odcinek narysowany w druga strone tez sie dokleja");
    joined = sklej_trase({first, second, {{100, 100}, {110, 100}}});
    test.check(joined.count == 2 && joined.trasa.back() == second.back(),
               "odcinek nieprzylegajacy jest pomijany, nie doklejany na sile");
    joined = sklej_trase({first});
    test.check(joined.count == 1 && joined.trasa == first,
               "jedna krzywa przechodzi bez zmian (stara sciezka narzedzia)");
    test.check(sklej_trase({}).count == 0, "pusta lista nie daje trasy");
    test.settled(1);  // there is always a list: "None nie wywraca sklejania"
    test.check(sklej_trase({{{0, 0}}}).count == 0, "krzywa z jednym punktem odpada");
    joined = sklej_trase({second, first});
    test.check(joined.count == 2 && joined.trasa.size() == 3, "doklejanie dziala takze OD POCZATKU trasy");
    test.check(sklej_trase({first, {{10, 0}, {10, 10}}}).trasa == Points{{0, 0}, {10, 0}, {10, 10}},
               "zalamanie zachowane przy sklejaniu");
}

void checkCrossings(SelfTest& test) {
    const Points straight{{0, 0}, {100, 0}}, crossing{{50, -5}, {50, 5}}, beyond{{200, -5}, {200, 5}};
    const auto is = [](std::optional<Stretch> range, double from, double to) {
        return range && near(range->from, from) && near(range->to, to);
    };
    test.check(is(zakres_przeciecia(straight, crossing), 50, 50),
               "pojedynczy odcinek daje zerowy zakres przeciecia w punkcie 50");
    test.check(is(dlugosc_oslony(straight, crossing, 0.5), 49.5, 50.5),
               "zapas 0.5 z obu stron daje oslone 49.5-50.5 (norma: po 50 cm)");
    test.check(is(dlugosc_oslony(straight, {{48, -5}, {48, 5}, {52, 5}, {52, -5}}, 0.5), 47.5, 52.5),
               "szerokosc krzyzowanego obiektu (4 j.) powieksza oslone o te 4 jednostki");
    test.check(is(dlugosc_oslony(straight, crossing, 1), 49, 51), "zapas 1.0 daje oslone dlugosci 2.0");
    test.check(!zakres_przeciecia(straight, beyond), "przeszkoda poza trasa nie daje przeciecia");
    test.check(!dlugosc_oslony(straight, beyond, 0.5), "brak przeciecia -> brak dlugosci oslony");
    test.check(!zakres_przeciecia(straight, {{10, 0}, {90, 0}}), "rownolegla do trasy nie liczy sie jako skrzyzowanie");
    test.check(is(dlugosc_oslony(straight, {{0.2, -5}, {0.2, 5}}, 0.5), 0, 0.7),
               "oslona nie wychodzi przed poczatek trasy");
    test.check(!zakres_przeciecia({}, crossing), "brak trasy -> brak przeciecia");
    test.check(!zakres_przeciecia(straight, {}), "brak przeszkody -> brak przeciecia");
    test.check(!zakres_przeciecia(straight, {{1, 1}}), "przeszkoda jednopunktowa odpada");
}

SelfTest selftest() {
    SelfTest test;
    checkPipes(test);
    checkJoining(test);
    checkCrossings(test);
    return test;
}

}  // namespace
}  // namespace orve_pipe_core

extern "C" int orve_pipe_core_selftest() { return orve_pipe_core::selftest().printSummary("orve_pipe_core"); }
