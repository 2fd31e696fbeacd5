#include "orve_acoustics_core.h"

#include <gtest/gtest.h>

extern "C" int orve_acoustics_core_selftest();

namespace orve_acoustics_core {
namespace {

constexpr Bands everywhere(double value) { return {value, value, value, value, value, value}; }

TEST(Acoustics, SelfTestPasses) {
    testing::internal::CaptureStdout();
    EXPECT_EQ(orve_acoustics_core_selftest(), 0);
    const std::string printed = testing::internal::GetCapturedStdout();
    EXPECT_EQ(std::ranges::count(printed, '\n'), 8) << printed;
}

// 100 m³; the times at 125 and 4000 Hz follow from the closed formulas 0.161 V / (A + 4mV) and
// 0.161 V / (-S ln(1 - mean) + 4mV).
TEST(Acoustics, ReverberationFollowsTheRoom) {
    using enum Method;
    struct Room {
        std::string_view what;
        std::vector<Surface> surfaces;
        Options options;
        Method used;
        std::optional<double> low, high;
    };
    for (const auto& [what, surfaces, options, used, low, high] : {
             Room{"bare", {{100, everywhere(0.1)}}, {}, sabine, 1.603586, 1.212349},
             {"without air", {{100, everywhere(0.1)}}, {.uwzglednij_powietrze = false}, sabine, 1.61, 1.61},
             {"furnished",
              {{100, everywhere(0.1)}},
              {.chlonnosc_dodatkowa = everywhere(10)},
              sabine,
              0.803393,
              0.691581},
             {"a fifth absorbed", {{100, everywhere(0.2)}}, {}, sabine, 0.803393, 0.691581},
             {"damped", {{100, everywhere(0.5)}}, {}, eyring, 0.232140, 0.221779},
             {"one damped band", {{100, {0.1, 0.1, 0.1, 0.1, 0.1, 0.3}}}, {}, eyring, 1.522307, 0.413377},
             {"furniture is left out",
              {{100, everywhere(0.1)}},
              {.metoda = eyring, .chlonnosc_dodatkowa = everywhere(10)},
              eyring,
              1.522307,
              1.165311},
             {"all windows open", {{100, {0.5, 0.5, 0.5, 0.5, 0.5, 1}}}, {}, eyring, 0.232140, {}},
             {"no surfaces", {}, {}, sabine, 402.5, 4.908537},
             {"nothing absorbs", {}, {.uwzglednij_powietrze = false}, sabine, {}, {}},
         }) {
        const auto [rt, metoda, V, S_total, A, mean, powietrze] = rt60(100, surfaces, options);
        EXPECT_EQ(metoda, used) << what;
        EXPECT_EQ(powietrze.has_value(), options.uwzglednij_powietrze) << what;
        for (const auto& [found, expected] : {std::pair{rt.front(), low}, {rt.back(), high}}) {
            EXPECT_EQ(found.has_value(), expected.has_value()) << what;
            EXPECT_NEAR(found.value_or(0), expected.value_or(0), 1e-6) << what;
        }
    }
}

}  // namespace
}  // namespace orve_acoustics_core
