#include <gtest/gtest.h>

#include <cstdlib>

#include "evaluation.h"
#include "host/testing.h"
#include "orve_cad_core.h"
#include "support/file.h"
#include "support/selftest.h"
#include "support/test_display.h"

extern "C" void orve_circuit_impl_load();

namespace orve_circuit_impl {
namespace {

using host::test::run;

TEST(Verdicts, areNeverGoodWhenTheDropIsNotKnown) {
    for (const auto& [L, s] : {std::pair(0, 1.5), {-500, 1.5}, {30, 0}, {30, -4}, {0, 0}}) {
        const auto w = oblicz_obwod({"", 16, 16, 20, static_cast<double>(L), s}, {});
        EXPECT_FALSE(w.ok() || w.dU_proc) << L << ' ' << s;
        EXPECT_EQ(w.mp.has_value(), L > 0);
    }
}

// A cross-section that the user takes over from the report must not be refused in the next run, nor be thicker than
// need be.
TEST(Verdicts, acceptTheCrossSectionThatTheySuggest) {
    using namespace orve_circuit_core;
    for (const auto* material : {"Cu", "Al"})
        for (const int faza : {1, 3})
            for (double Ib = 6; Ib < 200; Ib *= 1.3)
                for (double L = 5; L < 500; L *= 1.3) {
                    const Network network{.material = material, .faza = faza};
                    const auto asked = oblicz_obwod({"", Ib, Ib, Ib, L, 0}, network);
                    const auto suggested = asked.mp->s_std_mm2;
                    for (const double s : PRZEKROJE_STD)
                        EXPECT_EQ(oblicz_obwod({"", Ib, Ib, Ib, L, s}, network).ok(), suggested && s >= *suggested)
                            << material << faza << ' ' << Ib << "A " << L << "m " << s;
                }
}

struct CircuitWindow : support::WindowTest {
    support::TemporaryFolder home;
    support::Restored<bool> workbooks{orve_cad_core::EKSPORT_ARKUSZA};

    CircuitWindow() {
        setenv("HOME", home.path().c_str(), 1);
        host::test::reset();
        orve_circuit_impl_load();
    }
};

TEST_F(CircuitWindow, TakesWhatWasTypedAndOffersTheTableAsAWorkbook) {
    orve_cad_core::EKSPORT_ARKUSZA = true;
    support::Window::whenShown([](auto& tk) {
        EXPECT_EQ(tk("tk_focusNext", ".obwody.r1c0"), ".obwody.r1c1");  // a circuit is typed field by field
        tk(".siec.material", "current", 1);
        tk(".siec.faza", "current", 1);
        for (const auto& [field, text] : {std::pair(".siec.cosfi", "1,2"),
                                          {".siec.u", "-230"},
                                          {".obwody.r1c0", "no current"},
                                          {".obwody.r3c1", " 10,5 "},
                                          {".obwody.r3c2", "16"},
                                          {".obwody.r3c3", "20"},
                                          {".obwody.r3c4", "1e999"},
                                          {".obwody.r3c5", "2.5"},
                                          {".obwody.r12c0", "last"},
                                          {".obwody.r12c1", "5"}})
            tk("set", field, text);
        tk(".ok", "invoke");
    });
    const auto printed = run("ORVE_OBWOD\n0,0\nT\n");
    for (const auto* line :
         {"[1/3] Policzono 2 obwodow.", "Material Al, 1-faz 230V, cosfi=1.00",
          "Obw3       IB=10.5 In=16.0 IZ=20.0 | 14.1:OK 14.2:OK | dU=-% (prog 4.00%):NIE | -> SPRAWDZ",
          "last       IB=5.0 In=0.0", "[3/3] Tabela wstawiona."})
        EXPECT_NE(printed.find(line), printed.npos) << line << printed;
    EXPECT_TRUE(exists(home.path() / "rysunek-obwody.xlsx"));

    support::Window::whenShown([](auto& tk) { tk.cancel(); });
    EXPECT_EQ(run("ORVE_OBWOD\n"), "\nAnulowano.");
}

}  // namespace
}  // namespace orve_circuit_impl
