#include "support/selftest.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "orve_road_core.h"
#include "support/format.h"

namespace orve_road_core {
namespace {

using support::shown;
using support::Value;

class Test : public support::SelfTest {
public:
    Test() : SelfTest{.mark = " FAIL ", .passMark = "  OK  "} {}
    void near(std::optional<double> value, double expected, std::string_view what) {
        check(value && std::abs(*value - expected) < 1e-6, what, shown(value ? Value(*value) : Value()));
    }
    void closed(const Line& ring, std::string_view what) { check(ring.front() == ring.back(), what); }
};

void checkSections(Test& test) {
    test.check(KLASY.size() == 7, "7 klas drogowych");
    const auto lane = polprzekroj("G", 2, {.z_poboczem = false}).punkty[1];
    test.near(lane.x, 3.5, "G 1 pas polowa x=3,50");
    test.near(lane.y, -0.07, "G spadek 2%% -> y=-0,07");
    const auto half = polprzekroj("G", 2, {.H_skarpy = 2, .z_poboczem = false}).punkty;
    const auto top = half.end()[-2], foot = half.back();
    test.check(std::abs(foot.x - top.x - 3) < 1e-6 && std::abs(foot.y - top.y + 2) < 1e-6,
               "skarpa 1:1,5 H=2 -> dx=3,0 dy=-2,0", shown(Value::Tuple{{foot.x - top.x, foot.y - top.y}}));
    test.check(skarpa_n("A", 2) == 3, "A skarpa H=2 -> n=3");
    test.check(skarpa_n("A", 5) == 1.5, "A skarpa H=5 -> n=1,5");
    test.check(skarpa_n("G", 5) == 1.5, "G skarpa zawsze 1,5");
    const auto full = przekroj_pelny("G", 2, {.z_poboczem = false}).punkty;
    test.near(full.front().x, -full.back().x, "pelny przekroj symetryczny (x min = -x max)");
    test.check(std::ranges::count(full, GcGePoint2d{0, 0}) == 1, "os (0,0) obecna raz");
}

void checkGrades(Test& test) {
    test.check(pochylenie_ok(80, 6).ok, "Vp80 6%% ok");
    test.check(!pochylenie_ok(80, 7.5).ok, "Vp80 7,5%% zle (std)");
    test.check(pochylenie_ok(80, 7.5, true).ok, "Vp80 7,5%% ok (trudne)");
    test.check(pochylenie_ok(80, 0).limit == 7, "Vp80 limit std = 7");
}

void checkPavement(Test& test) {
    test.near(szer_jezdni("G", 2), 7, "szer_jezdni G 2 pasy = 7,0 m");
    const auto crowned = nawierzchnia_gorna("G", 2), tilted = nawierzchnia_gorna("G", 2, false, 5);
    test.check(std::ranges::count(crowned, GcGePoint2d{0, 0}) > 0, "daszkowy: os w (0,0)");
    test.check(crowned.front().y < 0 && crowned.back().y < 0, "daszkowy: krawedz nizej od osi");
    test.near(tilted.front().y - tilted.back().y, 0.05 * 7, "przechylka 5%% na W=7 -> roznica 0,35 m");
    const auto layers = warstwy_konstrukcyjne(tilted);
    test.check(layers.size() == 4, "4 warstwy konstrukcyjne", shown(layers.size()));
    test.check(std::ranges::all_of(layers, [](const PavementBand& p) { return p.punkty.front() == p.punkty.back(); }),
               "kazda warstwa = ring zamkniety");
    test.near(grubosc_nawierzchni(), 0.5, "grubosc nawierzchni = 0,50 m");
}

void checkEarthworks(Test& test) {
    const Line level{{-5, 0}, {5, 0}};
    test.near(pole_ziemne(level, Earthwork::kEmbankment, 2), 20, "pole nasypu H=2 na szer.10 = 20 m2");
    test.near(pole_ziemne(level, Earthwork::kCutting, 2), 20, "pole wykopu H=2 na szer.10 = 20 m2");
    const auto road = przekroj_pelny("G", 2, {.H_skarpy = 2, .z_poboczem = false}).punkty;
    const double area = pole_ziemne(road, Earthwork::kEmbankment, 2);
    test.check(area > 0, "pole nasypu przekroju G > 0", shown(area));
}

void checkCulverts(Test& test) {
    constexpr double kQuarter = std::numbers::pi * 0.25;
    const auto pipe = przepust_rura(0, -2, 1), box = przepust_ramka(0, -3, 2, 1.5);
    test.near(pipe.swiatlo->r, 0.5, "rura r_wewn = 0,50");
    test.near(pipe.obrys->r, 0.62, "rura r_zewn = 0,62 (r_w+scianka)");
    test.near(pipe.pole_swiatla, kQuarter, "rura pole swiatla = pi*0,25");
    test.near(pipe.dno_y, -2.5, "rura dno_y = -2,5 (cy-r_w)");
    test.closed(pipe.swiatlo_ring, "rura swiatlo_ring zamkniety");
    test.near(pole_kola(0.5), kQuarter, "pole_kola(0,5) = pi*0,25");
    test.near(box.pole_swiatla, 3, "ramka pole swiatla = 3,0 m2");
    test.near(box.gora_y, -1.5, "ramka gora_y = -1,5 (dno+H)");
    test.near(box.obrys_ring[1].x - box.obrys_ring[0].x, 2.5, "ramka obrys szerszy o 2*scianke");
    test.closed(box.swiatlo_ring, "ramka swiatlo_ring zamkniety");
    test.closed(box.obrys_ring, "ramka obrys_ring zamkniety");
}

void checkQuantities(Test& test) {
    const auto road = pozycje_przedmiaru("G", 2, {.dlugosc = 100});
    test.near(road[0].na_mb, 0.28, "przedmiar w.scieralna na_mb = 0,28");
    test.near(road[0].ilosc, 28, "przedmiar w.scieralna ilosc 100 m = 28 m3");
    const auto volumes = std::ranges::count(road, "m3", &QuantityItem::jm);
    test.check(volumes == 4, "przedmiar 4 warstwy nawierzchni", shown(volumes));
    const Line level{{-5, 0}, {5, 0}};
    const auto raised = pozycje_przedmiaru("G", 2, {.H = 2, .punkty = level, .dlugosc = 100});
    test.near(raised.back().ilosc, 2000, "przedmiar roboty ziemne 100 m = 2000 m3");
    test.near(przedmiar_suma(road, "m3"), 350, "przedmiar suma nawierzchni = 350 m3");
    auto pipe = przepust_rura(0, -2, 1);
    pipe.dlugosc_przep = 12;
    const auto crossed = pozycje_przedmiaru("G", 2, {.przepust = pipe});
    test.check(std::ranges::count(crossed, "szt", &QuantityItem::jm) > 0, "przedmiar przepust: pozycja [szt]");
    test.near(przedmiar_suma(crossed, "m"), 12, "przedmiar przepust: dlugosc 12 m");
}

void checkTerrain(Test& test) {
    std::vector<host::GcGePoint3d> plane;
    for (const double x : {0, 25, 50, 75, 100})
        for (const double y : {-10, 0, 10}) plane.push_back({x, y, 0.02 * x + 0.05 * y + 10});
    const Line axis{{0, 0}, {100, 0}};
    const auto ground = teren_poprzeczny(orve_geo_core::delaunay(plane), axis, 50, 3);
    const auto at = [&](double away) {
        const auto sample = std::ranges::find(ground.linia, away, &GroundProfile::Sample::offset);
        return sample == ground.linia.end() ? std::nullopt : sample->z;
    };
    test.near(ground.km, 50, "teren: km przyciety do 50");
    test.near(ground.z_os, 11, "teren: z na osi = 11,0 (0,02*50+10)");
    test.near(at(0), 11, "teren: offset 0 -> z=11,0");
    test.near(at(3), 11.15, "teren: offset +3 -> z=11,15");
    test.near(at(-3), 10.85, "teren: offset -3 -> z=10,85");
    test.check(ground.poza_obrysem == 0, "teren: wszystkie probki w obrysie", shown(ground.poza_obrysem));
    test.check(ground.linia.size() == 7, "teren: 7 probek (-3..3 co 1)", shown(ground.linia.size()));
}

}  // namespace
}  // namespace orve_road_core

extern "C" int orve_road_core_selftest() {
    using namespace orve_road_core;
    Test test;
    for (auto* check :
         {checkSections, checkGrades, checkPavement, checkEarthworks, checkCulverts, checkQuantities, checkTerrain})
        check(test);
    return test.printSummary("orve_road_core");
}
