#include "support/selftest.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

#include "orve_dxf_core.h"

namespace orve_dxf_core {
namespace {

constexpr double pi = std::numbers::pi;

support::SelfTest selftest() {
    support::SelfTest test;
    const auto near = [&](double value, double expected, std::string_view what, double tolerance = 1e-9) {
        test.check(std::abs(value - expected) < tolerance, what);
    };
    constexpr std::array<GcGePoint2d, 4> kwadrat = {{{0, 0}, {40, 0}, {40, 40}, {0, 40}}};
    std::array<GcGePoint2d, 3> trojkat = {{{0, 0}, {4, 0}, {0, 3}}};
    constexpr std::array<GcGePoint2d, 2> segment = {{{0, 0}, {100, 0}}}, diagonal = {{{0, 0}, {1, 1}}},
                                         chord = {{{10, 0}, {0, 10}}};
    std::array<GcGePoint2d, 46> cw;
    for (std::size_t i = 0; i < cw.size(); ++i) {
        const double angle = static_cast<double>(i) * pi / 90;
        cw.at(i) = {10 * std::cos(angle), 10 * std::sin(angle)};
    }

    near(pole(kwadrat), 1600, "pole kwadratu 40x40 = 1600");
    near(dlugosc(kwadrat, true), 160, "obwod kwadratu 40x40 = 160");
    near(dlugosc(segment), 100, "dlugosc odcinka = 100");
    test.check(pole(diagonal) == 0, "pole z dwoch punktow = 0");
    test.check(dlugosc({}) == 0, "dlugosc pustej listy = 0");
    near(pole(trojkat), 6, "pole trojkata 3-4-5 = 6");
    std::ranges::reverse(trojkat);
    near(pole(trojkat), 6, "pole niezalezne od kierunku obiegu");
    near(dlugosc(cw), 2 * pi * 10 / 4, "cwiartka luku r=10 ~ 15.71", 0.05);
    near(dlugosc(chord), std::hypot(10, 10), "cieciwa NIE jest dlugoscia luku (roznica realna)");
    near(kat_na_radiany(90, 270), pi / 2, "90 i 270 -> stopnie");
    near(kat_na_radiany(1.5, 3), 1.5, "1.5 i 3.0 -> radiany (bez zmiany)");
    near(kat_na_radiany(0, 45), 0, "0 przy drugim 45 -> stopnie, 0 zostaje 0");
    near(kat_na_radiany(45, 0), pi / 4, "45 przy drugim 0 -> stopnie");
    return test;
}

}  // namespace
}  // namespace orve_dxf_core

extern "C" int orve_dxf_core_selftest() { return orve_dxf_core::selftest().printSummary("orve_dxf_core"); }
