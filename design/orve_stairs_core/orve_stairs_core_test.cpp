#include "orve_stairs_core.h"

#include <gtest/gtest.h>

#include "support/error.h"
#include "support/number.h"

extern "C" int orve_stairs_core_selftest();

namespace orve_stairs_core {
namespace {

using orve_data::stairs_DE;
using orve_data::stairs_PL;
using orve_data::stairs_RO;

TEST(Stairs, SelfTestPasses) {
    testing::internal::CaptureStdout();
    EXPECT_EQ(orve_stairs_core_selftest(), 0);
    EXPECT_EQ(testing::internal::GetCapturedStdout(), "orve_stairs_core self-test: 19/19 OK\n");
}

TEST(Stairs, NumbersHaveNoNeedlessZeros) {
    for (const auto& [x, text] : {std::pair{18.75, "18.75"},
                                  {16.6666, "16.67"},
                                  {24.9999996, "25"},
                                  {100.001, "100"},
                                  {-1e-9, "0"},
                                  {1200.5, "1200.5"}})
        EXPECT_EQ(fmt(x), text);
}

TEST(Stairs, StepsFitTheStorey) {
    for (const auto& [wys, h_max, s_pref, n, s] : {
             std::tuple{300.0, 19.0, std::optional<double>(), 16, 25.0},
             {300.0, 19.0, 28.0, 17, 27.205882},     // the going that comes nearest
             {280.0, 17.5, std::nullopt, 16, 27.5},  // a riser of just the highest
             {38.0, 19.0, std::nullopt, 2, 24.5},
             {20.0, 19.0, std::nullopt, 2, 42.5},  // two are too low, one is too high
             {0.0, 19.0, std::nullopt, 1, 62.5},
         }) {
        const auto found = auto_stopnie(wys, h_max, stairs_PL.BLONDEL, stairs_PL.PROGI, s_pref);
        EXPECT_EQ(found.n, n) << wys;
        EXPECT_DOUBLE_EQ(found.h, wys / n) << wys;
        EXPECT_NEAR(found.s, s, 1e-6) << wys;
    }
    EXPECT_THROW(auto_stopnie(300, 0, stairs_PL.BLONDEL, stairs_PL.PROGI), support::ValueError);
}

// One line for each check: what it says, and whether that is good.
std::string told(const std::vector<Check>& checks) {
    std::string lines;
    for (const auto& check : checks) {
        lines += "+-i!"[static_cast<int>(check.ok)];
        lines += " " + std::string(check.nazwa) + ": " + check.komunikat + " [" + std::string(check.paragraf) + "]";
        if (check.sugestia_naprawy && check.ok == Verdict::kBreaks) lines += " -> " + *check.sugestia_naprawy;
        lines += '\n';
    }
    return lines;
}

TEST(Stairs, FlightsAreJudgedByTheRulesOfTheirBuilding) {
    EXPECT_EQ(told(ocena_normy(stairs_PL, "wielorodzinny",
                               {.h = 20, .s = 24, .szer = 100, .n_bieg = 12, .zewnetrzne = true})),
              R"(- Wys. stopnia h: h=20 cm (max 17.5) [§68] -> zmniejsz h do <=17.5 cm (dodaj stopnie)
- Głębokość s: s=24 cm (praktyczne min ~25) [praktyka] -> zwiększ głębokość s do >=25 cm
- Głębokość s (zewn.): s=24 cm (zewn. przy wejściu min 35) [§69.5] -> zewnętrzne przy głównym wejściu: s >= 35 cm
+ Blondel 2h+s: 2h+s=64 cm (norma 60..65) [§69.4]
- Szer. biegu: szer=100 cm (min 120) [§68] -> poszerz bieg do >=120 cm
- Stopni w biegu (zewn.): 12 stopni (zewnętrzne: max 10) [§69] -> podziel bieg spocznikiem (zewnętrzne: max 10 stopni)
i Balustrada: wys. 110 cm; prześwit max 12 cm [§298]
)");

    struct Case {
        const StairsData& dane;
        std::string_view kat_key;
        Flight flight;
        std::string_view line;  // one of those that come
    };
    for (const auto& [dane, kat_key, flight, line] : {
             Case{stairs_PL, "jednorodzinny", {.h = 19.0000005}, "+ Wys. stopnia h: h=19 cm (max 19) [§68]\n"},
             {stairs_PL, "jednorodzinny", {.h = 19.00001}, "- Wys. stopnia h: h=19 cm (max 19) [§68]"},
             {stairs_PL, "jednorodzinny", {.h = 17.5, .s = 30.5}, "+ Blondel 2h+s: 2h+s=65.5 cm (norma 60..65)"},
             {stairs_PL, "jednorodzinny", {.h = 17.5, .s = 30.6}, "- Blondel 2h+s: 2h+s=65.6 cm (norma 60..65)"},
             {stairs_PL, "jednorodzinny", {.spocznik = 79}, "- Spocznik: sp=79 cm (min 80) [§68]"},
             {stairs_PL, "jednorodzinny", {.n_bieg = 17}, "i Stopni w biegu: 17 stopni (bez limitu"},
             {stairs_PL, "jednorodzinny", {.n_bieg = 18}, "! Stopni w biegu: 18 stopni — §69 nie limituje"},
             {stairs_PL, "zdrowie", {.n_bieg = 15}, "- Stopni w biegu: 15 stopni (max 14) [§69] -> podziel bieg"},
             {stairs_PL, "zdrowie", {.balust_akt = 105}, "- Balustrada: wys. 105 cm (min 110); prześwit max 12 cm"},
             {stairs_PL, "nieznany", {}, "i Balustrada: wys. 90 cm; prześwit nie regulowany [§298]\n"},
         })
        EXPECT_TRUE(told(ocena_normy(dane, kat_key, flight)).find(line) != std::string::npos) << line;
}

TEST(Stairs, RampsAreJudgedByTheirRise) {
    EXPECT_EQ(told(ocena_pochylni(stairs_PL, {.wys = 50.5, .dlugosc = 900.5, .szer = 120, .wewn = true})),
              R"(+ Nachylenie: 5.6% (max 8% wewn) [§70]
+ Szer. plaszcz.: 120 cm (min 120) [§71.1]
i Poziome konce: min 1,5 m na poczatku i koncu [§71.2]
i Spocznik: min 1,5 x 1,5 m [§71.3]
i Podzial >9 m: dl. 900.5 cm > 9 m -> spoczniki (min 1,4 m) [§70*]
i Porecze: obustronne 0,75 i 0,9 m; odstep 1,0-1,1 m; krawężniki >=0,07 m [§71.1/§298.4]
)");
    EXPECT_EQ(told(ocena_pochylni(stairs_DE, {.wys = 30, .dlugosc = 0, .szer = 110, .wewn = false})),
              R"(- Neigung: 999.0% (max 6% außen) [DIN 18040-1 §4.3.7] -> Rampe verlängern: L >= 500 cm (und <= 6%)
- Br. Fläche: 110 cm (min 120) [DIN 18040-1 §4.3.7] -> Fläche verbreitern auf >=120 cm
i Waagerechte Enden: min 1,5 m am Anfang und Ende [DIN 18040-1 §4.3.7]
i Podest: min 1,5 x 1,5 m [DIN 18040-1 §4.3.7]
i Handläufe: beidseitig 0,75 und 0,9 m; Abstand 1,0-1,1 m; Radabweiser >=0,07 m [DIN 18040-1 §4.3.7 (85-90 cm, obustronne)]
)");
}

TEST(Stairs, ARampOfTheSuggestedLengthPasses) {
    for (const auto* dane : {&stairs_PL, &stairs_DE, &stairs_RO})
        for (const bool wewn : {true, false})
            for (double wys = 1; wys <= 200; ++wys) {
                const auto fix = *ocena_pochylni(*dane, {wys, 1, 120, wewn}).front().sugestia_naprawy;
                const auto from = fix.find(">= ") + 3;
                const auto length = support::readReal(fix.substr(from, fix.find(" cm") - from));
                EXPECT_EQ(ocena_pochylni(*dane, {wys, *length, 120, wewn}).front().ok, Verdict::kMeets) << fix;
            }
}

}  // namespace
}  // namespace orve_stairs_core
