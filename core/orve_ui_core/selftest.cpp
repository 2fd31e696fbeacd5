#include "support/selftest.h"

#include <array>
#include <cmath>
#include <numbers>

#include "orve_ui_core.h"
#include "support/format.h"
#include "support/number.h"

namespace orve_ui_core {
namespace {

using support::fill;

support::SelfTest selftest() {
    support::SelfTest test;
    for (auto [x, expected] : {std::pair(5.0, "5"),
                               {5.5, "5.5"},
                               {0.0, "0"},
                               {-5.0, "-5"},
                               {-2.5, "-2.5"},
                               {10.25, "10.25"},
                               {1000.0, "1000"},
                               {0.1, "0.1"},
                               {99.99, "99.99"}})
        test.check(fmt(x) == expected, fill("fmt(%r) == %r (jest %r)", x, expected, fmt(x)));

    for (double x :
         {0.0, 1.0, -1.0, 3.14159, -3.14159, 150.0, -150.0, 1500.0, 0.005, 12.345, -0.75, 2.5, 100.0, 0.125}) {
        auto s = fmt(x);
        auto shown = fill("fmt(%r)=%r", x, s);
        auto y = support::readReal(s);
        if (!y) {
            test.check(false, shown + " nie jest liczba");
            continue;
        }
        test.check(std::abs(*y - x) <= 0.005 + 1e-12, fill("round-trip %s -> %r", shown, *y));
        test.check(s.size() < 2 || s.back() != '.', shown + " bez wiszacej kropki");
        test.check((x < 0) == s.starts_with('-'), shown + " zachowuje znak");
    }
    for (double x : {5.001, -5.001, 0.0000011, 123.0009, -0.0009}) {
        auto s = fmt(x);
        auto shown = fill("fmt(%r)=%r", x, s);
        test.check(!s.ends_with('.'), shown + " bez wiszacej kropki");
        test.check(!s.empty() && s != "-", shown + " nie jest pusty");
        test.check(support::readReal(s).has_value(), shown + " da sie odczytac jako liczbe");
    }
    test.check(fmt(5.001) == "5", "fmt(5.001) = '5' (zaokraglenie do 2 miejsc zeruje ulamek)");
    test.check(fmt(7.0).find('.') == std::string::npos, "fmt(7.0) bez kropki");
    test.check(fmt(-7.0).find('.') == std::string::npos, "fmt(-7.0) bez kropki");

    if (!host::hostPresent()) {
        constexpr std::array<std::string_view, 2> opcje{"a", "b"};
        test.check(!pytaj_float("x", 1), "poza CAD pytaj_float -> None");
        test.check(!pytaj_int("x", {.domyslny = 1}), "poza CAD pytaj_int -> None");
        test.check(!pytaj_wybor("x", opcje, "a"), "poza CAD pytaj_wybor -> None");
        test.check(!pytaj_punkt("x"), "poza CAD pytaj_punkt -> None");
        test.check(!pytaj_naroznik("x", {}), "poza CAD pytaj_naroznik -> None");
        double quarter = kat_interakcyjny("x", {}, 90);
        test.check(std::abs(quarter - std::numbers::pi / 2) < 1e-12,
                   fill("poza CAD kat_interakcyjny(90) = pi/2 (jest %r)", quarter));
        test.check(std::abs(kat_interakcyjny("x", {}, 0)) < 1e-12, "poza CAD kat_interakcyjny(0) = 0");
        test.check(std::abs(kat_interakcyjny("x", {}, 180) - std::numbers::pi) < 1e-12,
                   "poza CAD kat_interakcyjny(180) = pi");
    }
    return test;
}

}  // namespace
}  // namespace orve_ui_core

extern "C" int orve_ui_core_selftest() { return orve_ui_core::selftest().printSummary("orve_ui_core"); }
