#include "orve_road_core.h"

#include <gtest/gtest.h>

#include "support/error.h"
#include "support/format.h"
#include "support/number.h"
#include "support/text.h"

extern "C" int orve_road_core_selftest();

namespace orve_road_core {
namespace {

using support::fill;

std::string shown(const CrossSection& section) {
    const auto place = [](GcGePoint2d p) { return fill("%s,%s", support::rounded(p.x, 4), support::rounded(p.y, 4)); };
    std::vector<std::string> points;
    for (const auto point : section.punkty) points.push_back(place(point));
    std::string text = support::join(points, " ");
    for (const auto& [at, label] : section.ety) text += "\n" + place(at) + " " + label;
    return text;
}

TEST(Road, PassesItsSelfTest) {
    testing::internal::CaptureStdout();
    EXPECT_EQ(orve_road_core_selftest(), 0);
    EXPECT_TRUE(testing::internal::GetCapturedStdout().ends_with(" 48 OK / 0 FAIL\n"));
}

TEST(Road, SectionsHaveAllTheirElements) {
    SectionShape shape{.H_skarpy = 2, .z_pas_awaryjnym = true, .z_rowem = true, .kierunek = Earthwork::kCutting};
    EXPECT_EQ(shown(polprzekroj("A", 4, shape)),
              R"(0.0,0.0 7.5,-0.1875 10.5,-0.2625 11.25,-0.3225 11.75,-0.8225 12.15,-0.8225 12.65,-0.3225 18.65,1.6775
3.75,-0.0938 2 x 3.75 m, 2.5%
9.0,-0.1875 pas awar. 3.00 m
10.875,-0.3225 pobocze 0.75 m
11.95,-0.8225 rów h=0.50 🔴approx
15.65,0.6775 skarpa 1:3.0)");
    shape.H_skarpy = 3;
    shape.kierunek = Earthwork::kEmbankment;
    EXPECT_EQ(shown(polprzekroj("A", 4, shape)),
              R"(0.0,0.0 7.5,-0.1875 10.5,-0.2625 11.25,-0.3225 15.75,-3.3225 15.75,-3.8225 16.15,-3.8225
3.75,-0.0938 2 x 3.75 m, 2.5%
9.0,-0.1875 pas awar. 3.00 m
10.875,-0.3225 pobocze 0.75 m
13.5,-1.8225 skarpa 1:1.5
15.95,-3.8225 rów h=0.50 🔴approx)");
    EXPECT_EQ(shown(przekroj_pelny("G", 2)),
              R"(-6.25,-1.17 -4.75,-0.17 -3.5,-0.07 0.0,0.0 3.5,-0.07 4.75,-0.17 6.25,-1.17
-1.75,-0.035 1 x 3.50 m, 2.0%
-4.125,-0.17 pobocze 1.25 m
-5.5,-0.67 skarpa 1:1.5
1.75,-0.035 1 x 3.50 m, 2.0%
4.125,-0.17 pobocze 1.25 m
5.5,-0.67 skarpa 1:1.5)");
}

TEST(Road, GradesGoByTheNearestDesignSpeed) {
    struct Case {
        double Vp, grade;
        bool difficult, ok;
        int limit;
    };
    for (const auto& [Vp, grade, difficult, ok, limit] : {Case{80, -7.5, false, false, 7},
                                                          {85, 6.5, false, true, 7},
                                                          {86, 6.5, false, false, 6},
                                                          {65, 9, false, false, 8},
                                                          {200, 4, false, true, 4},
                                                          {10, 12, true, true, 12}}) {
        const auto found = pochylenie_ok(Vp, grade, difficult);
        EXPECT_EQ(std::pair(found.ok, found.limit), std::pair(ok, limit)) << Vp;
    }
}

TEST(Road, QuantitiesReadAsInATender) {
    const Line bottom{{-5, -1}, {5, -1}};
    auto pipe = przepust_rura(0, -2, 1);
    pipe.dlugosc_przep = 12;
    std::string text;
    for (const auto& item : pozycje_przedmiaru(
             "G", 2, {.kierunek = Earthwork::kCutting, .H = 2, .punkty = bottom, .przepust = pipe, .dlugosc = 100}))
        text += fill("%s: %.2f %s\n", item.opis, item.ilosc, item.jm);
    EXPECT_EQ(text, R"(Nawierzchnia: w. scieralna (gr. 4 cm): 28.00 m3
Nawierzchnia: w. wiazaca (gr. 8 cm): 56.00 m3
Nawierzchnia: podbudowa zasadnicza (gr. 18 cm): 126.00 m3
Nawierzchnia: podbudowa pomocnicza (gr. 20 cm): 140.00 m3
Roboty ziemne — wykop: 3000.00 m3
Przepust rura — dlugosc: 12.00 m
Przepust rura (swiatlo 0.79 m2): 1.00 szt
)");
    EXPECT_THROW(przepust_rura(0, 0, 0), support::ValueError);
    EXPECT_THROW(przepust_ramka(0, 0, 2, -1), support::ValueError);
}

TEST(Road, TerrainIsSampledAcrossTheAxis) {
    std::vector<host::GcGePoint3d> survey;
    for (const double x : {0, 50, 100})
        for (const double y : {-10, 10}) survey.push_back({x, y, 0.02 * x + 0.05 * y + 10});
    const auto tin = orve_geo_core::delaunay(survey);
    const Line straight{{0, 0}, {100, 0}}, repeated{{0, 0}, {0, 0}, {100, 0}}, corner{{0, 0}, {10, 0}, {10, 10}};

    struct Case {
        const Line& axis;
        double km, polszer, ds;
        std::string_view heights;
    };
    for (const auto& [axis, km, polszer, ds, heights] : {
             Case{straight, -5, 3, 2, "0.0: -3.0=9.85 -1.0=9.95 1.0=10.05 3.0=10.15"},
             Case{straight, 250, 12, 8, "100.0: -12.0=None -4.0=11.8 4.0=12.2 12.0=None"},
             Case{repeated, 0, 1, 2, "0.0: -1.0=9.95 1.0=10.05"},
             Case{corner, 10, 4, 8, "10.0: -4.0=10.0 4.0=10.4"},  // across the segment that ends there
         }) {
        const auto ground = teren_poprzeczny(tin, axis, km, polszer, ds);
        std::string text = support::shown(ground.km) + ":";
        for (const auto& [away, z] : ground.linia)
            text += " " + support::shown(away) + "=" + (z ? support::shown(support::rounded(*z, 6)) : "None");
        EXPECT_EQ(text, heights);
    }

    EXPECT_EQ(teren_poprzeczny(tin, straight, 0, 3, 0).blad, "ds musi byc > 0");
    for (const double polszer : {0, 3})
        EXPECT_EQ(teren_poprzeczny(tin, straight, 0, polszer, 1e-300).blad, "ds musi byc > 0");
    EXPECT_EQ(teren_poprzeczny({}, straight, 0, 3).blad, "za malo punktow TIN (min 3)");
    EXPECT_EQ(teren_poprzeczny(tin, Line{{1, 1}}, 0, 3).blad, "os za krotka (min 2 pkt)");
    EXPECT_EQ(teren_poprzeczny(tin, Line{{1, 1}, {1, 1}}, 0, 3).blad, "os zerowej dlugosci");
}

}  // namespace
}  // namespace orve_road_core
