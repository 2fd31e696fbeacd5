#include "selftest.h"

#include <cmath>
#include <numbers>

#include "slope.h"
#include "support/format.h"

namespace orve_slope_impl {

using support::quoted, support::Value;

namespace {

using enum Unit;

Value shown(const std::optional<double>& ratio) { return ratio ? Value(*ratio) : Value(); }
Value shown(host::GcGePoint2d p) { return Value::Tuple{{p.x, p.y}}; }
Value shown(const std::optional<Slope>& s) {
    return s ? Value::Tuple{{s->ratio, shown(s->gora), shown(s->dol)}} : Value();
}

bool isNear(const std::optional<double>& ratio, double expected) { return ratio && std::abs(*ratio - expected) < 1e-6; }
bool isNear(const std::optional<Slope>& s, double expected) { return s && std::abs(s->ratio - expected) < 1e-9; }

void checkValues(support::SelfTest& test) {
    const auto reads = [&](std::string_view label, std::string_view typed, Unit jed, double expected) {
        const auto ratio = parse_ratio(typed, jed);
        test.check(isNear(ratio, expected), label, quoted(shown(ratio)));
    };
    reads("'2%' -> 0,02", "2%", kRatio, 0.02);
    reads("'5promil' -> 0,005", "5promil", kPercent, 0.005);
    reads("'1:40' -> 0,025", "1:40", kPercent, 0.025);
    reads("'45st' -> 1,0 (tan45)", "45st", kPercent, 1);
    reads("gola '2' @Procent -> 0,02", "2", kPercent, 0.02);
    reads("gola '20' @Promil -> 0,02", "20", kPermille, 0.02);
    reads("gola '45' @Stopnie -> 1,0", "45", kDegrees, 1);
    reads("gola '40' @Ukos -> 0,025", "40", kRatio, 0.025);
    test.check(parse_ratio("40", kPercent) != parse_ratio("40", kRatio), "'40' @Procent != '40' @Ukos");

    const auto writes = [&](std::string_view label, std::optional<double> ratio, Unit jed, std::string_view expected) {
        const auto text = ratio ? Value(fmt(*ratio, jed)) : Value();
        test.check(support::shown(text) == expected, label, quoted(text));
    };
    writes("_fmt 0,02 @Procent -> '2%'", 0.02, kPercent, "2%");
    writes("_fmt 0,005 @Promil -> '5‰'", 0.005, kPermille, "5‰");
    writes("_fmt 0,025 @Ukos -> '1:40'", 0.025, kRatio, "1:40");
    writes("_fmt 1,0 @Stopnie -> '45°'", 1, kDegrees, "45°");
    writes("round-trip Procent '2' -> '2%'", parse_ratio("2", kPercent), kPercent, "2%");
    writes("round-trip Promil '20' -> '20‰'", parse_ratio("20", kPermille), kPermille, "20‰");
    writes("round-trip Ukos '40' -> '1:40'", parse_ratio("40", kRatio), kRatio, "1:40");
    test.check(!parse_ratio("abc", kPercent), "'abc' -> None");
    test.check(!parse_ratio("", kPercent), "'' -> None");
}

void checkMeasuring(support::SelfTest& test) {
    const host::GcGePoint2d origin, far{10, 2};
    const auto r = spadek_z_koncow({{0, 0, 0}, {10, 2, 0}});
    test.check(isNear(r, 0.2), "2D linia (10,2): ratio 0,2", quoted(shown(r)));
    test.check(r && r->gora == far && r->dol == origin, "2D: gora = wyzszy Y (10,2)", quoted(shown(r)));
    const auto r3 = spadek_z_koncow({{0, 0, 5}, {30, 40, 2}});
    test.check(isNear(r3, 0.06), "3D linia: ratio |dz|/rzut = 3/50 = 0,06", quoted(shown(r3)));
    test.check(r3 && r3->gora == origin, "3D: gora = wyzszy Z (0,0)", quoted(shown(r3)));
    const auto r2 = spadek_z_koncow({{10, 2, 0}, {0, 0, 0}});
    test.check(r && isNear(r2, r->ratio), "2D symetria: ratio niezalezne od kolejnosci",
               quoted(Value::Tuple{{shown(r), shown(r2)}}));
    test.check(!spadek_z_koncow({{0, 0, 0}, {0, 5, 0}}), "linia pionowa -> None");

    const auto rb = spadek_wzgl_bazowej({{0, 0}, {10, 0}}, {{0, 0}, {10, 2}});
    test.check(isNear(rb, 0.2), "bazowa pozioma = globalne 2D (0,2)", quoted(shown(rb)));
    test.check(rb && rb->gora == far, "bazowa: gora = koniec dalej od bazowej (10,2)", quoted(shown(rb)));
    const auto turned = [](double x, double y) {
        constexpr double angle = std::numbers::pi / 6;
        return host::GcGePoint3d{x * std::cos(angle) - y * std::sin(angle), x * std::sin(angle) + y * std::cos(angle)};
    };
    const auto rr = spadek_wzgl_bazowej({{}, turned(10, 0)}, {{}, turned(10, 2)});
    test.check(isNear(rr, 0.2), "bazowa: obrot 30 st NIE zmienia ratio -> 0,2", quoted(shown(rr)));
    const auto rs = spadek_z_koncow({{}, turned(10, 2)});
    test.check(rs && std::abs(rs->ratio - 0.2) > 0.5, "stary tryb na obroconej linii ZAWYZA", quoted(shown(rs)));
    test.check(!spadek_wzgl_bazowej({{5, 5}, {5, 5}}, {{0, 0}, {1, 1}}), "bazowa punkt -> None");
    test.check(!spadek_wzgl_bazowej({{0, 0}, {10, 0}}, {{5, 0}, {5, 3}}), "spadek prostopadly do bazowej -> None");
}

}  // namespace

support::SelfTest selftest() {
    support::SelfTest test{.mark = " FAIL ", .passMark = "  OK  "};
    checkValues(test);
    checkMeasuring(test);
    return test;
}

}  // namespace orve_slope_impl

extern "C" int orve_slope_impl_selftest() { return orve_slope_impl::selftest().printSummary("orve_slope_impl"); }
