#include <gtest/gtest.h>

#include <cmath>
#include <numbers>

#include "asking.h"
#include "drawing.h"
#include "host/commandline.h"
#include "host/database.h"
#include "host/entdata.h"
#include "host/geometry.h"
#include "host/testing.h"
#include "support/file.h"
#include "support/test_display.h"

extern "C" void orve_pipe_impl_load();

namespace orve_pipe_impl {
namespace {

using host::test::run;

TEST(PipeFields, keepWhatWasNotTouchedAndTakeOnlyLengths) {
    EXPECT_EQ(fieldText(1.25), "1,25");
    EXPECT_EQ(readLength(fieldText(0.075), 0.075), 0.075);  // a duct of 75 mm shows as 0,07 or 0,08
    EXPECT_EQ(readLength(" 0,8 ", 0.5), 0.8);
    EXPECT_EQ(readLength("0.8", 0.5), 0.8);
    for (const auto* typed : {"", "abc", "0", "-1", "1e999", "inf", "nan", "1,000.5"})
        EXPECT_EQ(readLength(typed, 0.5), 0.5) << typed;
}

TEST(PipeShape, keepsToBendsOfAnyWidth) {
    host::test::reset();
    constexpr double kRadius = 5000;
    auto space = host::gcdbWorkingDatabase()->getCurrentSpace(host::GcDb::kForWrite).value;
    auto route = host::GcDbPolyline::make();
    route->addVertexAt(0, {kRadius, 0}, std::tan(0.12 / 4));
    route->addVertexAt(1, {kRadius * std::cos(0.12), kRadius * std::sin(0.12)});
    const auto added = space->appendGcDbEntity(*route);
    route.close();
    const auto shape = shapeOf(*host::gcdbHandEnt("100"), Ends::kOpen);
    ASSERT_TRUE(added && shape);
    for (std::size_t i = 1; i < shape->size(); ++i) {
        const auto middle = (*shape)[i - 1] + ((*shape)[i] - (*shape)[i - 1]) * 0.5;
        EXPECT_NEAR(host::distance(middle, {}), kRadius, 0.02);
    }
}

TEST(PipeShape, isReadOfArcsBetweenAnyAngles) {
    host::test::reset();
    constexpr double kTenDegrees = std::numbers::pi / 18;
    auto space = host::gcdbWorkingDatabase()->getCurrentSpace(host::GcDb::kForWrite);
    for (int i = 0; i < 36; ++i)
        ASSERT_TRUE(space->appendGcDbEntity(*host::GcDbArc::make({}, 5, i * kTenDegrees, (i + 3) * kTenDegrees)));
    const auto arcs = host::gcedSSGet("_X");
    ASSERT_EQ(arcs.value.size(), 36);
    for (const auto en : arcs.value) EXPECT_TRUE(shapeOf(en, Ends::kOpen));
}

struct PipeWindow : support::WindowTest {
    PipeWindow() {
        host::test::reset();
        orve_pipe_impl_load();
    }
    ~PipeWindow() override { EXPECT_EQ(host::test::openObjects(), 0); }

    static void confirm(std::initializer_list<const char*> buttons = {}) {
        support::Window::whenShown([buttons = std::vector(buttons)](auto& tk) {
            tk("set", ".szer", "0,11");
            for (const auto* button : buttons) tk(button, "invoke");
            tk(".ok", "invoke");
        });
    }
    static void expect(const std::string& printed, std::initializer_list<std::string_view> parts) {
        for (std::size_t from = 0; const auto part : parts) {
            from = printed.find(part, from);
            ASSERT_NE(from, printed.npos) << "no " << part << " where it should be in" << printed;
        }
    }
};

TEST_F(PipeWindow, putsNumberedCasingsOverWhatTheCableCrosses) {
    const support::TemporaryFolder folder;
    const auto file = (folder.path() / "plan.dxf").string();
    run("PLINE 7500000,5600000 7500040,5600000 7500040,5600030\n\n"                  // #100: the cable
        "LINE 7500010,5600010 7500010,5599990\n\n"                                   // #101: water
        "PLINE 7500024,5599990 7500020,5599990 7500020,5600010 7500024,5600010 C\n"  // #102: a road
        "LINE 7500039,5600001 7500041,5599999\n\n");                                 // #103: gas, right at the bend
    confirm({".opisuj"});
    expect(run("ORVE_RURA\n#100\n\n#101\n#102\n#103\n\nLIST ALL\n"),
           {"przecięcia: 4.00 + 2 x 0.50 zapasu = 5.00.", "Wstawionych osłon: 3.",
            "(7500009.5,5600000.055) (7500010.5,5600000.055) (7500010.5,5599999.945) (7500009.5,5599999.945) closed",
            "TEXT \"ORVE_RURA\" (7500010.5,5600000) h=0.15 \"R1\"",
            "(7500019.5,5600000.055) (7500024.5,5600000.055) (7500024.5,5599999.945) (7500019.5,5599999.945) closed",
            "\"R2\"",
            "(7500039.5,5600000.055) (7500039.945,5600000.055) (7500039.945,5600000.5) (7500040.055,5600000.5) "
            "(7500040.055,5599999.945) (7500039.5,5599999.945) closed",
            "\"R3\""});

    run("SAVEAS " + file + "\nOPEN " + file + "\nLINE 7500039,5600020 7500041,5600020\n\n");
    expect(run("ORVE_RURA\n#100\n\nL\n\nLIST L\n"), {"Wstawionych osłon: 1.", "\"R4\""});
}

TEST_F(PipeWindow, asksForEachMarginAndForPointsWhereNothingIsCrossed) {
    run("LINE 0,0 100,0\n\nLINE 50,5 50,-5\n\nLINE 0,9 100,9\n\n");
    confirm({".przeszkoda_pytaj"});
    expect(run("ORVE_RURA\n#100\n\n#101\n0\n 1,5 \n#102\n\n10,1\n30,1\n\n"),
           {"krawędzi <1.00>", "„0\" to nie jest dodatnia liczba", "0.00 + 2 x 1.50 zapasu = 3.00", "krawędzi <1.50>",
            "nie przecina trasy", "Początek rury na trasie:", "długość 20.00", "Wstawionych osłon: 2."});
}

TEST_F(PipeWindow, takesTheBendsOfTheCableForNoCrossing) {
    run("PLINE 0,0 10,0 10,10 20,10\n\n");
    confirm();
    expect(run("ORVE_RURA\n#100\n\n#100\n"), {"nie przecina trasy", "Anulowano."});
}

TEST_F(PipeWindow, leavesNoLabelWithoutItsPipe) {
    run("LINE 0,0 100,0\n\nLINE 50,5 50,-5\n\n");
    confirm({".opisuj"});
    host::test::fail("appendGcDbEntity", {.nth = 1});
    expect(run("ORVE_RURA\n#100\n\n#101\n#101\n\nLIST ALL\n"),
           {"Nie udało się narysować rury", "Rura narysowana", "Wstawionych osłon: 1.", "\"R1\""});
}

TEST_F(PipeWindow, doesNotTakeTheEnterThatStartedIt) {
    run("LINE 0,0 100,0\n\n");
    support::Window::whenShown([](auto& tk) {
        tk("event", "generate", ".", "<Return>");
        tk("event", "generate", ".", "<Escape>");
        tk("set", "tryb", "punkty");
        tk("after", 600, tk.on([&tk] { tk("event", "generate", ".", "<Return>"); }));
    });
    expect(run("ORVE_RURA\n#100\n\n10,0\n20,0\n"), {"długość 10.00"});
}

}  // namespace
}  // namespace orve_pipe_impl
