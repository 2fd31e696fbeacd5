#include "support/selftest.h"

#include <algorithm>
#include <cmath>

#include "orve_stairs_core.h"
#include "support/format.h"

namespace orve_stairs_core {
namespace {

support::SelfTest selftest() {
    support::SelfTest test{.mark = ""};
    const auto& dane = orve_data::stairs_PL;
    test.check(fmt(25.0) == "25", "fmt(25.0)");
    test.check(fmt(17.5) == "17.5", "fmt(17.5)");
    test.check(fmt(62.5) == "62.5", "fmt(62.5)");

    const auto [n, h, s] = auto_stopnie(300, 19, dane.BLONDEL, dane.PROGI);
    const auto& [min, max, cel] = dane.BLONDEL;
    test.check(n >= 1 && h >= 12 && h <= 19 + 1e-6, support::fill("auto_stopnie h w zakresie (n=%d h=%.3f)", n, h));
    test.check(std::abs(n * h - 300) < 1e-6, "auto_stopnie suma wys = kondygnacja");
    test.check(s >= dane.PROGI.s_auto_min - 1e-6 && s <= dane.PROGI.s_auto_max + 1e-6, "auto_stopnie s w zakresie");
    test.check(std::abs(2 * h + s - cel) <= max - cel + 0.5, "auto_stopnie Blondel blisko celu");

    const auto is = [&](const std::vector<Check>& checks, std::string_view nazwa, Verdict expected,
                        std::string_view opis) {
        const auto found = std::ranges::find(checks, nazwa, &Check::nazwa);
        test.check(found != checks.end() && found->ok == expected, opis);
    };
    using enum Verdict;
    const auto house = ocena_normy(dane, "jednorodzinny", {.h = 18, .s = 27, .szer = 90});
    is(house, "Wys. stopnia h", kMeets, "h=18 OK dla jednorodzinnego (max 19)");
    is(house, "Głębokość s", kMeets, "s=27 OK (min 25)");
    is(house, "Blondel 2h+s", kMeets, "2h+s=63 OK (60..65)");
    is(house, "Szer. biegu", kMeets, "szer=90 OK (min 80)");
    test.check(house.front().paragraf == dane.PARAGRAFY.h, "paragraf h z danych");

    const auto flats = ocena_normy(dane, "wielorodzinny", {.h = 20, .s = 24, .szer = 100});
    is(flats, "Wys. stopnia h", kBreaks, "h=20 za duzo dla wielorodzinnego (max 17.5)");
    is(flats, "Głębokość s", kBreaks, "s=24 ponizej 25");
    is(flats, "Szer. biegu", kBreaks, "szer=100 ponizej 120");

    const auto garden =
        ocena_normy(dane, "jednorodzinny", {.h = 15, .s = 30, .szer = 90, .n_bieg = 12, .zewnetrzne = true});
    is(garden, "Stopni w biegu (zewn.)", kBreaks, "12 stopni zewn > 10");

    const auto& ramps = dane.POCHYLNIA;
    test.check(pochylnia_max_nach(dane, 10, true) == ramps.prog1_nach, "pochylnia <=15cm -> prog1");
    test.check(pochylnia_max_nach(dane, 40, true) == ramps.prog2_nach_wewn, "pochylnia 40cm wewn");
    test.check(pochylnia_max_nach(dane, 80, false) == ramps.prog3_nach_zewn, "pochylnia >50cm zewn");
    return test;
}

}  // namespace
}  // namespace orve_stairs_core

extern "C" int orve_stairs_core_selftest() { return orve_stairs_core::selftest().printCounts("orve_stairs_core"); }
