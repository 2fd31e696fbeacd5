#include "orve_circuit_core.h"

#include <gtest/gtest.h>

#include "support/error.h"
#include "support/format.h"

extern "C" int orve_circuit_core_selftest();

namespace orve_circuit_core {
namespace {

TEST(Circuits, passTheirSelfTest) {
    testing::internal::CaptureStdout();
    EXPECT_EQ(orve_circuit_core_selftest(), 0);
    EXPECT_EQ(testing::internal::GetCapturedStdout(), "selftest: OK\n");
}

TEST(Circuits, loseVoltageByTheirCable) {
    struct Case {
        Circuit circuit;
        Cable cable;
        std::string_view expected;
    };
    for (const auto& [circuit, cable, expected] : {
             Case{{.Ib = 16, .L = 30}, {.s = 2.5}, "5.55 V = 1.387% of 4.0%, R=0.2143 X=0.0024"},
             Case{{.Ib = 16, .L = 30},
                  {.s = 2.5, .obciazenie = "pojemnościowe"},
                  "5.5 V = 1.375% of 4.0%, R=0.2143 X=0.0024"},
             Case{
                 {.Ib = 16, .L = 30, .network = {.faza = 1}}, {.s = 2.5}, "6.41 V = 2.785% of 4.0%, R=0.2143 X=0.0024"},
             Case{{.Ib = 32, .L = 150, .network = {.material = "Al"}},
                  {.s = 10},
                  "22.34 V = 5.584% > 4.25%, R=0.4286 X=0.012"},
             // The verdict looks at more decimals than the figures show.
             Case{{.Ib = 20, .L = 50, .network = {.cosfi = 0.95}},
                  {.s = 1.8364, .x0 = 0},
                  "16.0 V = 4.0% > 4.0%, R=0.4862 X=0.0"},
             // More capacity than resistance: the voltage rises.
             Case{{.Ib = 20, .L = 50, .network = {.cosfi = 0.2}},
                  {.s = 4, .x0 = 0.01, .obciazenie = "pojemnościowe"},
                  "-15.42 V = -3.856% of 4.0%, R=0.2232 X=0.5"},
         }) {
        const auto drop = spadek_napiecia(circuit, cable);
        EXPECT_EQ(support::fill("%s V = %s%% %s %s%%, R=%s X=%s", drop.dU_V, drop.dU_proc, drop.ok ? "of" : ">",
                                drop.prog_proc, drop.R, drop.X),
                  expected);
    }
}

TEST(Circuits, withoutAnAnswerAreAnError) {
    EXPECT_THROW(spadek_napiecia({.Ib = 0, .L = 0}, {.s = 0}), support::ZeroDivisionError);
    EXPECT_THROW(spadek_napiecia({.Ib = 16, .L = 30, .network = {.U = 0}}, {.s = 4}), support::ZeroDivisionError);
    EXPECT_THROW(min_przekroj({.Ib = 16, .L = 30, .network = {.prog = 0}}), support::ZeroDivisionError);
    EXPECT_THROW(min_przekroj({.Ib = 16, .L = 30, .network = {.material = "cu"}}), support::Error);
}

}  // namespace
}  // namespace orve_circuit_core
