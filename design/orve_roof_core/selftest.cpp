#include "support/selftest.h"

#include <algorithm>
#include <cmath>
#include <set>

#include "check.h"
#include "support/format.h"
#include "support/number.h"

namespace orve_roof_core {
namespace {

using support::fill;
using support::SelfTest;
using support::Value;

struct Named {
    std::string_view name;
    Outline outline;
};

Outline reversed(Outline poly) {
    std::ranges::reverse(poly);
    return poly;
}
Segments ridges(const Outline& poly) { return straight_skeleton(poly).ridges; }
Value pair(GcGePoint2d p) { return Value::Tuple{{support::rounded(p.x, 3), support::rounded(p.y, 3)}}; }

// The self-test, with the outlines that its parts share.
struct RoofTest : SelfTest {
    const Outline kw{{0, 0}, {10, 0}, {10, 10}, {0, 10}}, pr{{0, 0}, {10, 0}, {10, 4}, {0, 4}};
    const Outline L{{0, 0}, {10, 0}, {10, 4}, {4, 4}, {4, 10}, {0, 10}};
    const Outline plus{{2, 0}, {4, 0}, {4, 2}, {6, 2}, {6, 4}, {4, 4}, {4, 6}, {2, 6}, {2, 4}, {0, 4}, {0, 2}, {2, 2}};
    const Outline zetka{{0, 0}, {9, 0}, {9, 3}, {3, 3}, {3, 6}, {9, 6}, {9, 9}, {0, 9}};
    const Outline triangle{{0, 0}, {12, 0}, {0, 9}}, gable{{0, 0}, {8, 0}, {8, 6}, {4, 10}, {0, 6}};
    const Outline comb{{0, 0}, {12, 0}, {12, 3}, {10, 3}, {10, 8}, {8, 8}, {8, 3},
                       {6, 3}, {6, 8},  {4, 8},  {4, 3},  {2, 3},  {2, 8}, {0, 8}};

    void planes();
    void known();
    void above(const Outline& outline, const Segments& rs, std::string_view form, auto... name);
    void invariants();
    void repeated();
    void refused();
};

void RoofTest::planes() {
    const Outline small{{0, 0}, {3, 0}, {0, 4}}, line{{0, 0}, {1, 0}, {2, 0}};
    check(std::abs(area(kw) - 100) < 1e-9, "kwadrat 10: pole ze znakiem 100");
    check(std::abs(area(reversed(kw)) + 100) < 1e-9, "obieg odwrotny: pole -100");
    check(std::abs(area(small) - 6) < 1e-9, "trojkat 3-4-5: pole 6");
    check(std::abs(area(line)) < 1e-12, "punkty wspolliniowe: pole 0");

    for (const auto& [name, outline] : {Named{"[(0.0, 0.0), (10.0, 0.0)]", kw},
                                        {"[(0.0, 10.0), (10.0, 10.0)]", reversed(kw)},
                                        {"[(0, 0), (5, 0)]", {{0, 0}, {5, 0}, {10, 0}, {10, 10}, {0, 10}}},
                                        {"[(0, 0), (0, 0)]", {{0, 0}, {0, 0}, {10, 0}, {10, 10}, {0, 10}, {0, 10}}},
                                        {"[(0, 0), (10, 0)]", {{0, 0}, {10, 0}, {10, 10}, {0, 10}, {0, 0}}}}) {
        const Outline c = clean(outline);
        check(area(c) > 0, fill("_clean(%s...) oddaje CCW", name));
        check(c.size() == 4, fill("_clean redukuje do 4 wierzcholkow (jest %d)", c.size()));
        check(clean(c) == c, "_clean jest idempotentne");
        check(std::abs(area(c) - 100) < 1e-9, "_clean nie zmienia pola figury");
    }
    check(liczba_wkleslych(kw) == 0, "kwadrat: zero wierzcholkow wkleslych");
    check(liczba_wkleslych(small) == 0, "trojkat: zero wkleslych");
    check(liczba_wkleslych(L) == 1, fill("ksztalt L: dokladnie jeden wklesly (jest %d)", liczba_wkleslych(L)));
    check(liczba_wkleslych(reversed(L)) == 1, "ksztalt L obiegany odwrotnie: nadal jeden wklesly");
    check(liczba_wkleslych(plus) == 4, fill("krzyz: cztery wklesle (jest %d)", liczba_wkleslych(plus)));

    check(isInside({5, 5}, kw), "srodek kwadratu jest wewnatrz");
    check(!isInside({-1, 5}, kw), "punkt na lewo od kwadratu jest na zewnatrz");
    check(!isInside({11, 11}, kw), "punkt poza obwiednia jest na zewnatrz");
    check(!isInside({8, 8}, L), "wciecie ksztaltu L jest na zewnatrz");
    check(isInside({2, 8}, L), "ramie ksztaltu L jest wewnatrz");
    check(std::abs(host::distance({0, 5}, {0, 0}, {10, 0}) - 5) < 1e-9, "odleglosc od odcinka: 5");
    check(std::abs(host::distance({5, 0}, {0, 0}, {10, 0})) < 1e-9, "punkt NA odcinku: 0");
    check(std::abs(host::distance({-3, 4}, {0, 0}, {10, 0}) - 5) < 1e-9, "poza odcinkiem: do konca (3-4-5)");
    check(std::abs(host::distance({3, 4}, {0, 0}, {0, 0}) - 5) < 1e-9, "odcinek zdegenerowany do punktu");
}

void RoofTest::known() {
    const Skeleton sq = straight_skeleton(kw);
    check(sq.ok, "kwadrat: szkielet zbiegl");
    check(sq.ridges.size() == 4, fill("kwadrat: cztery naroza (jest %d)", sq.ridges.size()));
    std::set<Node> ends;
    for (const auto& [a, b] : sq.ridges)
        for (const auto p : {a, b}) ends.insert({support::rounded(p.x, 6), support::rounded(p.y, 6)});
    check(ends.contains({5, 5}), "kwadrat: naroza schodza sie w srodku (5,5)");
    check(ends.size() == 5, fill("kwadrat: 4 rogi + 1 wierzcholek srodkowy (jest %d)", ends.size()));

    const Skeleton sp = straight_skeleton(pr);
    check(sp.ok, "prostokat 10x4: szkielet zbiegl");
    Segments kalenice;
    for (const auto& [a, b] : sp.ridges)
        if (std::abs(a.y - 2) < 1e-6 && std::abs(b.y - 2) < 1e-6) kalenice.push_back({a, b});
    check(kalenice.size() == 1, fill("prostokat 10x4: dokladnie jedna kalenica (jest %d)", kalenice.size()));
    if (!kalenice.empty()) {
        const auto [a, b] = kalenice[0];
        const double dl = distance(a, b);
        check(std::abs(dl - 6) < 1e-6, fill("prostokat 10x4: kalenica dlugosci 6 (jest %.6f)", dl));
        check(std::abs(std::min(a.x, b.x) - 2) < 1e-6 && std::abs(std::max(a.x, b.x) - 8) < 1e-6,
              "prostokat 10x4: kalenica od x=2 do x=8");
    }
    check(sp.ridges.size() == 5, fill("prostokat 10x4: 4 naroza + kalenica (jest %d)", sp.ridges.size()));
}

// Three points on every line: none may lie outside the roof.
void RoofTest::above(const Outline& outline, const Segments& rs, std::string_view form, auto... name) {
    const Outline c = clean(outline);
    for (const auto& [a, b] : rs)
        for (const double t : {0.25, 0.5, 0.75}) {
            const auto sp = a + (b - a) * t;
            check(isInside(sp, c) || distanceToOutline(c, sp) <= 1e-6, fill(form, name..., pair(sp)));
        }
}

void RoofTest::invariants() {
    for (const auto& [name, P] : {Named{"kwadrat", kw},
                                  {"prostokat", pr},
                                  {"L", L},
                                  {"trojkat", triangle},
                                  {"domek", gable},
                                  {"grzebien", comb}}) {
        const Segments rs = ridges(P);
        const Shape wzor = ksztalt_szkieletu(rs);
        check(!rs.empty(), fill("%s: szkielet niepusty", name));
        const auto moved = [&](double k, GcGeVector2d by) {
            Outline result;
            for (const auto p : P) result.push_back({p.x * k + by.x, p.y * k + by.y});
            return ksztalt_szkieletu(ridges(result), k, by.x, by.y);
        };
        for (const auto by : {GcGeVector2d{100, 50}, {-1000, 2000}})
            check(moved(1, by) == wzor, fill("%s: przesuniecie o (%s,%s) przesuwa szkielet", name, by.x, by.y));
        for (const double k : {0.25, 3.0, 100.0})
            check(moved(k, {0, 0}) == wzor, fill("%s: skalowanie x%s skaluje szkielet", name, k));
        check(ksztalt_szkieletu(ridges(reversed(P))) == wzor, fill("%s: obieg odwrotny daje ten sam szkielet", name));
        Outline twice = P;
        twice.insert(twice.begin(), P[0]);
        check(ksztalt_szkieletu(ridges(twice)) == wzor, fill("%s: powtorzony wierzcholek nie zmienia szkieletu", name));

        const Validation w = waliduj_szkielet(P, rs);
        Value::List bad;
        for (std::size_t i = 0; i < std::min<std::size_t>(w.bad.size(), 3); ++i) bad.items.push_back(pair(w.bad[i]));
        check(w.ok, fill("%s: kazdy koniec grzbietu lezy w obrysie (poza: %s)", name, bad));
        const auto [left, right] = std::ranges::minmax(P, {}, &GcGePoint2d::x);
        const auto [low, high] = std::ranges::minmax(P, {}, &GcGePoint2d::y);
        for (const auto& [a, b] : rs)
            for (const auto p : {a, b})
                check(left.x - 1e-6 <= p.x && p.x <= right.x + 1e-6 && low.y - 1e-6 <= p.y && p.y <= high.y + 1e-6,
                      fill("%s: grzbiet %s w obwiedni", name, pair(p)));
        for (const auto& [a, b] : rs) check(distance(a, b) > EPS, fill("%s: grzbiet niezerowej dlugosci", name));
        above(P, rs, "%s: grzbiet przecina wnetrze poza obrysem w %s", name);
        check(w.reflex == liczba_wkleslych(P), fill("%s: walidator liczy wklesle tak samo", name));
    }
}

void RoofTest::repeated() {
    for (const auto& [name, P] : {Named{"kwadrat", kw}, {"prostokat", pr}, {"L", L}, {"krzyz", plus}, {"zetka", zetka}})
        for (int run = 0; run < 5; ++run) {
            const Segments rs = ridges(P);
            check(!rs.empty(), fill("%s (przebieg %d): szkielet niepusty", name, run));
            check(waliduj_szkielet(P, rs).ok, fill("%s (przebieg %d): konce grzbietow w obrysie", name, run));
            above(P, rs, "%s (przebieg %d): grzbiet nad pustka w %s", name, run);
        }
    for (const auto& [name, P] :
         {Named{"kwadrat", kw}, {"prostokat", pr}, {"L", L}, {"trojkat", triangle}, {"domek", gable}}) {
        std::set<Shape> wyniki;
        for (int run = 0; run < 5; ++run) wyniki.insert(ksztalt_szkieletu(ridges(P)));
        check(wyniki.size() == 1,
              fill("%s: piec przebiegow daje TEN SAM szkielet (jest %d roznych)", name, wyniki.size()));
    }
}

void RoofTest::refused() {
    const Validation zly = waliduj_szkielet(kw, {{{5, 5}, {100, 100}}});
    check(!zly.ok && !zly.bad.empty(), "walidator odrzuca grzbiet wybiegajacy poza obrys");
    check(waliduj_szkielet(kw, {}).ok, "walidator akceptuje pusty szkielet");
    for (const auto& [opis, wej] : {Named{"pusta lista", {}},
                                    {"jeden punkt", {{0, 0}}},
                                    {"dwa punkty", {{0, 0}, {1, 1}}},
                                    {"trzy punkty pokrywajace sie", {{0, 0}, {0, 0}, {0, 0}}},
                                    {"trzy punkty wspolliniowe", {{0, 0}, {1, 0}, {2, 0}}}}) {
        const Skeleton r = straight_skeleton(wej);
        settled(1);  // that a skeleton has lines and a verdict
        check(r.ridges.empty(), fill("%s: bez wyjatku", opis));
        check(liczba_wkleslych(wej) == 0, fill("%s: liczba_wkleslych bez wyjatku", opis));
    }
    check(!straight_skeleton({{0, 0}, {1, 1}}).ok, "dwa punkty: szkielet zglasza porazke");
    check(!straight_skeleton({}).ok, "pusta lista: szkielet zglasza porazke");
}

}  // namespace
}  // namespace orve_roof_core

extern "C" int orve_roof_core_selftest() {
    orve_roof_core::RoofTest test;
    test.planes();
    test.known();
    test.invariants();
    test.repeated();
    test.refused();
    return test.printSummary("orve_roof_core");
}
