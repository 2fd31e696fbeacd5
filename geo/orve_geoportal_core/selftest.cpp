#include "support/selftest.h"

#include <cmath>

#include "grids.h"
#include "host/geometry.h"
#include "parcels.h"
#include "support/format.h"
#include "support/geo.h"

namespace orve_geoportal_core {
namespace {

using support::fill;

constexpr std::string_view KWADRAT = "POLYGON((0 0,100 0,100 100,0 100,0 0))";
constexpr std::string_view Z_DZIURA = "POLYGON((0 0,100 0,100 100,0 100,0 0),(10 10,20 10,20 20,10 20,10 10))";
constexpr std::string_view MULTI = "MULTIPOLYGON(((0 0,100 0,100 100,0 0)),((200 200,300 200,300 300,200 200)))";
constexpr std::string_view MULTI_DZIURA =
    "MULTIPOLYGON(((0 0,100 0,100 100,0 100,0 0),(10 10,20 10,20 20,10 20,10 10)),((200 200,300 200,300 300,200 200)))";

const Ring kLShape = {{0, 0}, {60, 0}, {60, 20}, {30, 20}, {30, 40}, {0, 40}};

bool near(double value, double expected, double most) { return std::abs(value - expected) < most; }
bool between(double low, double value, double high) { return low < value && value < high; }
bool has(std::string_view text, std::string_view part) { return text.find(part) != text.npos; }

double thereAndBack(GcGePoint2d point, int srid) { return distance(point, z_geo(do_geo(point, srid), srid)); }

struct Place {
    GcGePoint2d point;
    int srid;
    std::string_view opis;
};

void grids(support::SelfTest& test) {
    for (const auto& [point, srid, opis] : {Place{{565000, 245000}, 2180, "Krakow"},
                                            {{486200, 639300}, 2180, "Warszawa"},
                                            {{300000, 600000}, 2180, "pn-zach"},
                                            {{700000, 300000}, 2180, "pd-wsch"}}) {
        const double d = thereAndBack(point, srid);
        test.check(d < 0.001, fill("H1 round-trip 1992 %s (<1mm) d=%.6fm", opis, d));
    }
    const auto [lat, lon] = do_geo({565000, 245000}, PL_1992);
    test.check(between(49, lat / support::kDegree, 51) && between(19, lon / support::kDegree, 21),
               "H2 Krakow ~50N,~20E");
    const auto back = przelicz(przelicz({565000, 245000}, 2180, 2178), 2178, 2180);
    test.check(distance({565000, 245000}, back) < 0.001, "H3 przelicz 2180<->2178 round-trip <1mm");
}

void points(support::SelfTest& test) {
    const auto stands = [](GcGePoint2d point, int srid) {
        const auto [found, powod] = ocen_punkt(point);
        return found == srid && powod.empty();
    };
    const auto refused = [](GcGePoint2d point, bool swapped) {
        const auto [found, powod] = ocen_punkt(point);
        return !found && !powod.empty() && has(powod, "zamienione") == swapped;
    };
    test.check(refused({5702839, 6554830}, true), "H4 punkt strefy 6 w kolejnosci geoportalu odrzucony z wyjasnieniem");
    test.check(stands({6554830, 5702839}, 2177), "H5 ten sam punkt w dobrej kolejnosci to PL-2000 strefa 6");
    test.check(stands({7428000, 5546000}, 2178), "H6 Krakow PL-2000 strefa 7 przechodzi");
    test.check(stands({637000, 486000}, 2180), "H7 PL-1992 przechodzi (inny rzad wielkosci, brak kolizji z 2000)");
    test.check(refused({390000, 5820000}, false), "H8 punkt spoza Polski odrzucony, i NIE jako zamiana osi");
    for (const auto* tag : {"Dzialki", "Budynki", "Wysokosc"}) {
        const auto line = powod_zamiany_osi({5702839, 6554830}, tag).value_or("");
        test.check(line.starts_with(fill("\n[%s] ", tag)) && has(line, "zamienione"),
                   fill("H9 %s: kolejnosc z geoportalu zatrzymana przed zapytaniem", tag));
    }
    test.check(!powod_zamiany_osi({6554830, 5702839}, "Dzialki"), "H10 punkt poprawny PL-2000 NIE jest zatrzymywany");
    test.check(!powod_zamiany_osi({637000, 486000}, "Wysokosc"), "H10 punkt poprawny PL-1992 NIE jest zatrzymywany");
    test.check(!powod_zamiany_osi({390000, 5820000}, "Budynki"),
               "H11 punkt spoza Polski przepuszczony do zapytania (to nie zamiana osi)");
}

void outlines(support::SelfTest& test) {
    const auto counts = [](std::string_view wkt) {
        std::vector<std::size_t> sizes;
        for (const auto& polygon : rings_poly(wkt)) sizes.push_back(polygon.size());
        return sizes;
    };
    const auto pole = [](std::string_view wkt) { return pole_netto(rings_poly(wkt)); };
    using Counts = std::vector<std::size_t>;

    test.check(near(host::area(Ring{{0, 0}, {100, 0}, {100, 100}, {0, 100}}), 10000, 1e-6), "H4 _area kwadrat=10000");
    test.check(near(host::area(Ring{{0, 0}, {100, 0}, {0, 100}}), 5000, 1e-6), "H4 _area trojkat=5000");
    test.check(isInside({10, 10}, kLShape), "H5 L ramie in");
    test.check(!isInside({45, 30}, kLShape), "H5 L zatoka out");
    const auto one = rings("POLYGON((0 0,10 0,10 10,0 10,0 0))");
    test.check(one.size() == 1 && one[0].size() > 3, "H6 _rings 1 pierscien 4+pkt");
    test.check(rings("niepoprawny").empty(), "H6 _rings smiec -> []");
    test.check(rings(Z_DZIURA).size() == 2, "H12 dzialka z enklawa ma 2 pierscienie");
    test.check(rings(KWADRAT).size() == 1, "H12 dzialka bez dziury bez zmiany");
    test.check(counts(Z_DZIURA) == Counts{2}, "H13 struktura POLYGON: jeden wielokat, dwa pierscienie");
    test.check(counts(MULTI) == Counts{1, 1}, "H13 struktura MULTIPOLYGON: dwa wielokaty po jednym");
    test.check(counts(MULTI_DZIURA) == Counts{2, 1}, "H13 struktura MULTIPOLYGON z dziura");
    test.check(near(pole(KWADRAT), 10000, 1e-6), "H14 pole bez dziury = obrys");
    test.check(near(pole(Z_DZIURA), 9900, 1e-6), "H14 pole z dziura = obrys minus enklawa");
    test.check(near(pole(MULTI_DZIURA), 14900, 1e-6), "H14 pole multi z dziura");
    test.check(pole("niepoprawny") == 0, "H15 pole ze smiecia = 0");
}

void gates(support::SelfTest& test) {
    test.check(!bramka_punktu({7423913.1, 5547823.8}, "T"), "H17 bramka: Krakow 2000/7 -> pytamy");
    test.check(has(bramka_punktu({1000, 1000}, "T").value_or(""), "[T]"), "H17 bramka: lokalny -> komunikat");
    test.check(has(bramka_punktu({5547823.8, 7423913.1}, "T").value_or(""), "zamienione"),
               "H17 bramka: osie zamienione -> komunikat");
}

void heights(support::SelfTest& test) {
    test.check(!h_z_nmt("0") && !h_z_nmt(" 0 \n"), "H16 NMT '0' -> brak");
    test.check(h_z_nmt("211.7") == 211.7, "H16 NMT '211.7' -> 211.7");
    test.check(h_z_nmt("-1.8") == -1.8, "H16 NMT '-1.8' (Zulawy) -> -1.8");
    test.check(!h_z_nmt("-9999") && !h_z_nmt("blad") && !h_z_nmt(""), "H16 NMT sentinel/smiec -> brak");
}

void german(support::SelfTest& test) {
    test.check(srid_candidates({7500000, 245000}).front() == 2178, "H7 srid 2000 str.7 (E~7.5M)");
    test.check(srid_candidates({486200, 639300}).back() == 2180, "H7 srid 1992 fallback (E~486k)");
    for (const auto& [point, srid, opis] : {Place{{356000, 5645000}, 25832, "Koln/32"},
                                            {{690000, 5335000}, 25832, "Monachium/32"},
                                            {{389000, 5820000}, 25833, "Berlin/33"}}) {
        const double d = thereAndBack(point, srid);
        test.check(d < 0.001, fill("D1 round-trip DE %s (<1mm) d=%.6fm", opis, d));
    }
    const auto at9 = z_geo(support::geoOfDegrees(51, 9), 25832), at15 = z_geo(support::geoOfDegrees(52, 15), 25833);
    test.check(near(at9.x, 500000, 0.001), fill("D2 25832 poludnik 9E -> E=500000 (<1mm) E=%.4f", at9.x));
    test.check(near(at15.x, 500000, 0.001), fill("D2 25833 poludnik 15E -> E=500000 (<1mm) E=%.4f", at15.x));
    const auto [lat, lon] = do_geo(at9, 25832);
    test.check(between(50, lat / support::kDegree, 52) && between(8.5, lon / support::kDegree, 9.5),
               "D3 25832 ~51N,9E");
}

void labels(support::SelfTest& test) {
    const auto box = [](double a, double b) { return Ring{{0, 0}, {a, 0}, {a, b}, {0, b}}; };
    test.check(near(wysokosc_opisu(box(120, 120)), 2, 1e-9), "T1 wysokosc: dzialka 120x120 -> 2.0 (bok z pola /60)");
    test.check(near(wysokosc_opisu(box(900, 28)), wysokosc_opisu({}, 25200), 1e-9),
               "T1b waska dluga (900x28) = ta sama wysokosc co z samego pola (METRYKA)");
    test.check(wysokosc_opisu({}, 3600) == 1.5, "T2 wysokosc: z pola 3600 m2 -> 1.5 (bok 60/60=1 -> dolna granica)");
    test.check(wysokosc_opisu() == 3 && wysokosc_opisu(box(9000, 9000)) == 25,
               "T3 wysokosc: bez dzialki 3.0, bardzo duza obcieta do 25");
}

support::SelfTest selftest() {
    support::SelfTest test{.mark = "  FAIL ", .passMark = "  OK "};
    for (const auto group : {grids, points, outlines, gates, heights, german, labels}) group(test);
    return test;
}

}  // namespace
}  // namespace orve_geoportal_core

extern "C" int orve_geoportal_core_selftest() { return orve_geoportal_core::selftest().printTotal(); }
