#include "orve_sweptpath_core.h"

#include <gtest/gtest.h>

#include <cmath>
#include <numbers>

#include "host/geometry.h"
#include "support/text.h"

extern "C" int orve_sweptpath_core_selftest();

namespace orve_sweptpath_core {
namespace {

constexpr host::GcGeVector2d kGrid{7500000, 5600000};  // plans lie there, where doubles have nine decimals left

constexpr double radians(double degrees) { return degrees * std::numbers::pi / 180; }

// 30 m straight on, a quarter turn to the left, 30 m straight on.
Trace bend(double radius) {
    Trace path{{-30, 0}};
    for (int degrees = 0; degrees <= 90; degrees += 2)
        path.push_back({radius * std::sin(radians(degrees)), radius * (1 - std::cos(radians(degrees)))});
    path.push_back({radius, radius + 30});
    for (auto& point : path) point = point + kGrid;
    return path;
}

Trace post(GcGePoint2d middle, double half) {
    const auto corner = [&](double x, double y) { return middle + kGrid + host::GcGeVector2d{x, y}; };
    return {corner(-half, -half), corner(half, -half), corner(half, half), corner(-half, half), corner(-half, -half)};
}

TEST(SweptPath, PassesItsSelfTest) {
    testing::internal::CaptureStdout();
    EXPECT_EQ(orve_sweptpath_core_selftest(), 0);
    EXPECT_TRUE(testing::internal::GetCapturedStdout().ends_with(" 32 OK / 0 FAIL\n"));
}

TEST(SweptPath, AxlesFollowTheKnownFormulas) {
    constexpr double R = 30, kStep = 0.005;
    Trace circle;
    for (int i = 0; i <= 1200; ++i) circle.push_back({R * std::cos(radians(i / 4.0)), R * std::sin(radians(i / 4.0))});
    for (const auto& vehicle : POJAZDY) {
        const auto [L2, hitch] = vehicle.czlon.value_or(SecondUnit{0, 0});
        const double lastAxle = std::sqrt(R * R - vehicle.L * vehicle.L + hitch * hitch - L2 * L2);
        EXPECT_NEAR(swept(vehicle, circle, kStep)->off_tracking, R - lastAxle, 0.002) << vehicle.nazwa;
    }

    // It turns right on the spot, its rear axle 5 m to the left of the new road.
    auto vehicle = pojazd("PO osobowy");
    vehicle.L = 5;
    const auto rear = swept(vehicle, Trace{{0, 1e-6}, {0, 0}, {20, 0}}, kStep)->rear.back();
    EXPECT_NEAR(rear.x, 20 - 5 * std::tanh(4), 0.001);
    EXPECT_NEAR(rear.y, 5 / std::cosh(4), 0.001);
}

TEST(SweptPath, AStraightRoadIsAsWideAsTheVehicle) {
    Trace road;
    for (int i = 0; i <= 2000; ++i) road.push_back(GcGePoint2d{0.04 * i, 0.03 * i} + kGrid);
    for (const auto& vehicle : POJAZDY) {
        const auto s = *swept(vehicle, road);
        EXPECT_NEAR(s.off_tracking, 0, 1e-6) << vehicle.nazwa;
        EXPECT_NEAR(dlugosc_sciezki(obwiednia_polygon(s)), 2 * (100 + vehicle.szer), 0.001) << vehicle.nazwa;
    }
}

// Shapely finds the same distances to within 2 cm, from the bodies at a thousand places.
TEST(SweptPath, EveryBodyKeepsClearOfObstacles) {
    struct Case {
        std::string_view vehicle;
        double radius;
        GcGePoint2d post;
        double half;
        std::string_view told;
    };
    constexpr std::string_view kHit = "KOLIZJA z przeszkoda w 1 pkt!";
    for (const auto& [vehicle, radius, middle, half, told] : {
             Case{"PN ciezarowy z naczepa", 10, {4.46, 6.20}, 0.1, kHit},  // by the trailer
             Case{"PN ciezarowy z naczepa", 10, {4.16, 6.50}, 0.1, "Przeswit do przeszkod: 0.23 m (< margines 0.25)"},
             Case{"PN ciezarowy z naczepa", 10, {-6.5, -1.6}, 0.1, kHit},  // by the tail of the trailer
             Case{"AP autobus przegubowy", 12, {6.23, 6.30}, 0.1, kHit},
             Case{"AP autobus przegubowy", 12, {5.93, 6.60}, 0.1, "Przeswit do przeszkod: 0.23 m (< margines 0.25)"},
             Case{"PK smieciarka", 8, {2.26, 2.78}, 0.1, kHit},  // by the side, between the corners
             Case{"PK smieciarka", 8, {1.96, 3.08}, 0.1, "Przeswit do przeszkod: 0.33 m (OK)"},
             Case{"PK smieciarka", 8, {9.82, 8.83}, 0.05, kHit},  // by the tail, between two stations
             Case{"PP0 ciezarowy", 0, {-9, -2.4}, 0.05, kHit},
             Case{"A2 autobus 2-osiowy", 12, {5, -1.9}, 0.1, "Przeswit do przeszkod: 0.77 m (OK)"},
         }) {
        const std::vector obstacles{post(middle, half), post({500, 500}, half)};
        const auto report = raport_zgodnosci(*swept(pojazd(vehicle), bend(radius)), 0.25, obstacles);
        EXPECT_EQ(report.lines.back(), told) << vehicle;
    }
}

TEST(SweptPath, WhatLiesInsideIsNoClearance) {
    const Trace square{{0, 0}, {10, 0}, {10, 10}, {0, 10}, {0, 0}}, inside{{4, 4}, {6, 6}};
    const auto found = kolizja(square, {&inside, 1}, 2);
    EXPECT_EQ(found.kolizje, Trace{inside[0]});
    EXPECT_FALSE(found.ok);

    const Trace kerb{{0, 0}, {0, 10}}, beside{{-3, 5}, {-4, 5}};  // an open line has no inside
    EXPECT_EQ(kolizja(kerb, {&beside, 1}, 2).min_odleg, 3);
}

TEST(SweptPath, TheReportJudgesTheWholeTurn) {
    const std::vector<Trace> kerb{{GcGePoint2d{14, -5} + kGrid, GcGePoint2d{14, 50} + kGrid}};
    const auto report = raport_zgodnosci(*swept(pojazd("PK smieciarka"), bend(12)), 0, kerb);
    EXPECT_EQ(support::join(report.lines, "\n"),
              "Pojazd: PK smieciarka\n"
              "Off-tracking (sciecie zakretu): 1.02 m\n"
              "Szer. pasa zajetosci ~ 3.57 m (nadwozie 2.55 + off 1.02)\n"
              "Oficjalny korytarz Zal.1: 4.25 m -> zapas 0.68 m (OK)\n"
              "Pole zajetosci: 209.2 m2\n"
              "Przeswit do przeszkod: 0.20 m (OK)");
    EXPECT_TRUE(report.ok);
    EXPECT_FALSE(raport_zgodnosci(*swept(pojazd("PK smieciarka"), bend(5))).ok);  // leaves its corridor
}

TEST(SweptPath, SilhouettesStandWhereTheVehicleIs) {
    const auto s = *swept(pojazd("PN ciezarowy z naczepa"), bend(10));
    const std::size_t inBend = 100;
    const auto drawn = sylwetka_pojazdu(s, std::vector<std::size_t>{inBend, s.front.size()});
    ASSERT_EQ(drawn.size(), 1);
    EXPECT_LT(distance(drawn[0].obrys[0], s.rogi.rl[inBend]), 1e-6);
    EXPECT_LT(distance(drawn[0].obrys[5], s.rogi.rr[inBend]), 1e-6);
    EXPECT_LT(distance(drawn[0].naczepa[0], s.czlon->hitch[inBend]), s.pojazd.szer);
    EXPECT_EQ(sylwetka_pojazdu(s).size(), 3);
}

TEST(SweptPath, MarksFollowThePathAndStepsStayPossible) {
    const Trace corner{{0, 0}, {10, 0}, {10, 0}, {10, 10}};
    const auto marks = pikietaz(corner, 5);
    ASSERT_EQ(marks.size(), 5);
    EXPECT_EQ(marks[2].kat, 0);  // on the vertex, where the first segment ends
    EXPECT_EQ(marks[3].point, (GcGePoint2d{10, 5}));
    EXPECT_DOUBLE_EQ(marks[3].kat, radians(90));

    EXPECT_TRUE(pikietaz(corner, 1e-300).empty());
    EXPECT_LE(probkuj_sciezke(corner, 0).size(), 1'000'003);
    EXPECT_FALSE(swept(POJAZDY[0], Trace{{1, 1}, {1, 1}}));
}

}  // namespace
}  // namespace orve_sweptpath_core
