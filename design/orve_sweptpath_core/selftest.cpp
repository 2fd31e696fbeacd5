/*
 * Checks the swept-path calculations against values known from geometry: a straight run, a circle,
 * the vehicle tables, and a square with obstacles near it. The straight run is computed once and
 * serves the tracking, envelope and report checks. The results gather in one SelfTest that is
 * passed by reference from group to group, and the exported function prints its summary.
 */
#include "support/selftest.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "host/geometry.h"
#include "orve_sweptpath_core.h"
#include "support/format.h"

namespace orve_sweptpath_core {
namespace {

using support::fill;
using support::shown;
using support::Value;

std::string pair(double a, double b) { return shown(Value::Tuple{{a, b}}); }

// Once the trace has settled on its circle about the origin.
double meanRadius(const Trace& trace) {
    // The early points still show the run-in from the straight start, so only the last 40 count,
    // or all of a shorter trace. An empty trace would divide zero by zero.
    const auto last = std::span(trace).last(std::min<std::size_t>(trace.size(), 40));
    double sum = 0;
    for (const auto point : last) sum += distance(point, {0, 0});
    return sum / static_cast<double>(last.size());
}

void trackVehicles(support::SelfTest& test, const Swept& straight) {
    // The rear axle starts in line with the first step, so on a straight path it has no reason to
    // leave the line of the front axle.
    test.check(straight.off_tracking < 0.05, "prosta: off-tracking ~0", shown(straight.off_tracking));
    test.check(std::ranges::all_of(straight.rear, [](GcGePoint2d p) { return std::abs(p.y) < 1e-6; }),
               "prosta: slad tylny na osi Y=0");

    const auto& lorry = pojazd("PP0 ciezarowy");
    constexpr double R = 30;
    Trace circle;
    // Three quarters of a circle, about 141 m, leaves the trailing axles room to settle before the
    // end that `meanRadius` looks at.
    for (int degrees = 0; degrees <= 270; degrees += 2) {
        const double angle = degrees * std::numbers::pi / 180;
        circle.push_back({R * std::cos(angle), R * std::sin(angle)});
    }
    const auto turning = *swept(lorry, circle, 0.3), car = *swept(pojazd("PO osobowy"), circle, 0.3),
               trailer = *swept(pojazd("PN ciezarowy z naczepa"), circle, 0.3);
    // Once settled, the wheelbase is tangent to the rear axle's circle, which makes a right
    // triangle with R as its longest side. With R = 30 and L = 6.76 the rear radius is about 29.23
    // m and the off-tracking about 0.77 m.
    const double rear = meanRadius(turning.rear), expected = std::sqrt(R * R - lorry.L * lorry.L);
    test.check(std::abs(rear - expected) < 0.15, fill("okrag: R_tyl ~ sqrt(R^2-L^2)=%.3f", expected),
               pair(rear, expected));
    test.check(std::abs(turning.off_tracking - (R - expected)) < 0.3,
               fill("okrag: off-tracking ~ R - R_tyl = %.3f", R - expected), pair(turning.off_tracking, R - expected));
    // Compares the lorry with the car: a wheelbase of 6.76 m cuts in by about 0.77 m, one of 2.99
    // m by about 0.15 m.
    test.check(turning.off_tracking > car.off_tracking, "naczepa off-tracking > osobowy",
               pair(turning.off_tracking, car.off_tracking));
    test.check(turning.rogi.fl.size() == turning.front.size(), "rogi maja tyle punktow co front");
    test.check(trailer.czlon && !trailer.czlon->rear2.empty(), "PN: slad naczepy istnieje");
    // The semitrailer's axle is pulled by a coupling that itself follows the tractor, so its
    // circle is smaller still: about 28.87 m against 29.76 m.
    const double semi = meanRadius(trailer.czlon->rear2), tractor = meanRadius(trailer.rear);
    test.check(semi < tractor, "naczepa scina bardziej niz os tylna ciagnika", pair(semi, tractor));
}

void checkTables(support::SelfTest& test) {
    for (const auto& corridor : KORYTARZ)
        test.check(corridor.R_zewn > corridor.R_wewn, fill("korytarz '%s': R_zewn>R_wewn", corridor.pojazd),
                   pair(corridor.R_zewn, corridor.R_wewn));
    const double width = szerokosc_korytarza("PO osobowy").value();
    test.check(std::abs(width - 2.9) < 1e-6, "szer. korytarza PO = 7,75-4,85 = 2,90", shown(width));
    // The car's corridor runs from 4.85 to 7.75 m: 5 to 7 fits inside it, while 8 passes the outer
    // radius.
    test.check(mie_w_korytarzu("PO osobowy", 5, 7).ok == true, "mie_w_korytarzu: 5..7 w PO -> ok");
    test.check(mie_w_korytarzu("PO osobowy", 5, 8).ok == false, "mie_w_korytarzu: obwiednia poza R_zewn -> nie ok");
    for (const auto& vehicle : POJAZDY) {
        // `dl` covers both units of an articulated vehicle, but FO, L and RO only the first: for
        // PN they add up to 8.24 m of 16.5 m.
        if (vehicle.czlon) continue;
        const double sum = vehicle.FO + vehicle.L + vehicle.RO;
        const auto code = vehicle.nazwa.substr(0, vehicle.nazwa.find(' '));
        test.check(std::abs(sum - vehicle.dl) < 0.05, fill("%s: FO+L+RO = dl %.2f m (pomiar spojny)", code, vehicle.dl),
                   pair(sum, vehicle.dl));
    }
}

void measureClearance(support::SelfTest& test) {
    // The first point is repeated at the end to close the ring.
    const Trace square{{0, 0}, {10, 0}, {10, 10}, {0, 10}, {0, 0}};
    const auto met = [&](const Trace& obstacle, double margin) { return kolizja(square, {&obstacle, 1}, margin); };
    const double area = pole_wielokata(square);
    test.check(std::abs(area - 100) < 1e-6, "pole_wielokata 10x10 = 100", shown(area));
    // The first obstacle crosses the bottom edge and ends inside. The others run parallel to the
    // right edge at x = 10, so their clearances are 10 m and 1 m against a margin of 2 m.
    const auto hit = met({{5, -1}, {5, 5}}, 0), clear = met({{20, 0}, {20, 10}}, 2), near = met({{11, 0}, {11, 10}}, 2);
    test.check(!hit.kolizje.empty() && !hit.ok, "kolizja: przeszkoda tnie ring -> kolizja");
    test.check(clear.ok && std::abs(clear.min_odleg - 10) < 1e-6, "kolizja: przeswit 10 m, margines 2 -> ok",
               shown(clear.min_odleg));
    test.check(!near.ok, "kolizja: przeswit 1 m < margines 2 -> nie ok", shown(near.min_odleg));
}

support::SelfTest selftest() {
    support::SelfTest test{.mark = " FAIL ", .passMark = "  OK  "};
    const auto straight = *swept(pojazd("PK smieciarka"), Trace{{0, 0}, {50, 0}}, 0.5);
    trackVehicles(test, straight);
    checkTables(test);
    measureClearance(test);

    const auto ring = obwiednia_polygon(straight);
    test.check(ring.size() > 3 && ring.front() == ring.back(), "obwiednia_polygon: ring domkniety i niepusty");
    // The path runs along the X axis, so the spread in y is the width of the swept band.
    const auto [low, high] = std::ranges::minmax(ring, {}, &GcGePoint2d::y);
    test.check(std::abs(high.y - low.y - 2.55) < 0.1, "obwiednia na prostej: szer. pasa ~ szer PK 2.55",
               shown(high.y - low.y));
    const Trace road{{0, 0}, {100, 0}};
    const auto marks = pikietaz(road, 25).size();
    // Both ends of the road get a mark: 0, 25, 50, 75 and 100.
    test.check(marks == 5, "pikietaz co 25 m na 100 m -> 5 znacznikow", shown(marks));
    test.check(std::abs(dlugosc_sciezki(road) - 100) < 1e-6, "dlugosc_sciezki 100 m");
    test.check(raport_zgodnosci(straight).lines.size() > 2, "raport_zgodnosci: linie + bool");
    return test;
}

}  // namespace
}  // namespace orve_sweptpath_core

extern "C" int orve_sweptpath_core_selftest() {
    return orve_sweptpath_core::selftest().printSummary("orve_sweptpath_core");
}
