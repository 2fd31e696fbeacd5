#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <numbers>

#include "drawing.h"
#include "host/commands.h"
#include "host/database.h"
#include "host/dictionary.h"
#include "host/entdata.h"
#include "host/testing.h"
#include "orve_cad_core.h"
#include "support/format.h"
#include "support/test_display.h"

extern "C" void orve_slope_impl_load();

namespace orve_slope_impl {
namespace {

using enum Unit;
using host::test::run;

constexpr host::GcGePoint3d kSite{7500000, 5800000};  // where doubles lie a billionth apart

host::GcGePoint3d at(double length, double angle, double z = 0) {
    return {kSite.x + length * std::cos(angle), kSite.y + length * std::sin(angle), z};
}

TEST(Slopes, areReadAsPeopleWriteThem) {
    for (const auto& [typed, ratio] : {std::pair("2,5%", 0.025),
                                       {" 5 ‰ ", 0.005},
                                       {"5 PROMIL", 0.005},
                                       {"45 stopnie", 1.0},
                                       {"45 stopni", 1.0},
                                       {"45 deg", 1.0},
                                       {"1 : 2,5", 0.4},
                                       {"-2%", -0.02}})
        EXPECT_NEAR(parse_ratio(typed, kRatio).value_or(-9), ratio, 1e-12) << typed;
    for (const auto* typed : {"   ", "0", "1:0", "1:40%", "1:inf", "5%‰", "inf", "nan", "1e400", "1e-400", "1e400st"})
        EXPECT_FALSE(parse_ratio(typed, kRatio)) << typed;
}

TEST(Slopes, areWrittenWithADecimalOnlyWhereItTells) {
    EXPECT_EQ(fmt(0.02049, kPercent), "2%");
    EXPECT_EQ(fmt(0.0205, kPercent), "2.1%");
    EXPECT_EQ(fmt(-0.0004, kPercent), "0%");
    EXPECT_EQ(fmt(0.3, kRatio), "1:3.3");
    EXPECT_EQ(fmt(0, kRatio), "0");
    EXPECT_EQ(fmt(0.5, kDegrees), "26.6°");
    EXPECT_EQ(fmt_wszystkie(0.02), "2.00%  /  20.0‰  /  1.15°  /  1:50");
}

TEST(Slopes, ofUprightLinesAreNoneAtNationalCoordinatesToo) {
    for (double angle = 0; angle < 7; angle += 0.01) {
        const Ends bazowa{kSite, at(5, angle)};
        EXPECT_FALSE(spadek_wzgl_bazowej(
            bazowa, {at(3, angle + 2),
                     {at(3, angle + 2).x - 100 * std::sin(angle), at(3, angle + 2).y + 100 * std::cos(angle)}}))
            << angle;
        const auto steep = spadek_wzgl_bazowej(bazowa, {kSite, at(100, angle + std::atan(500))});
        EXPECT_NEAR(steep ? steep->ratio : 0, 500, 0.01) << angle;
    }
    EXPECT_FALSE(spadek_z_koncow({kSite, {kSite.x + 2e-9, kSite.y + 50}}));
    EXPECT_FALSE(spadek_z_koncow({kSite, {kSite.x + 2e-9, kSite.y, 50}}));
}

struct NewDrawing {
    NewDrawing() {
        host::test::reset();
        orve_slope_impl_load();
    }
    ~NewDrawing() { EXPECT_EQ(host::test::openObjects(), 0); }
};
struct SlopeDrawing : testing::Test {
    NewDrawing drawing;
};
struct SlopeWindow : support::WindowTest {
    NewDrawing drawing;
};

double rotationOfLast() {
    const auto groups = host::gcdbEntGet((*host::gcedSSGet("_X")).back());
    return std::ranges::find(*groups, 50, &host::resbuf::restype)->rreal();
}

// Lines that run up or down the sheet are seldom exactly upright.
TEST_F(SlopeDrawing, labelsAreNeverUpsideDownAndReadFromBelowWhenUpright) {
    auto space = orve_cad_core::otworz_model_space();
    const host::GcGePoint2d gora{kSite.x, kSite.y};
    for (int step = 0; step < 24; ++step) {
        const auto dol = at(10, step * std::numbers::pi / 12);
        for (const double off : {-2e-9, 0.0, 2e-9}) {
            ASSERT_TRUE(rysuj(*space, {0.02, gora, {dol.x + off, dol.y}}, 0.5, "2%"));
            const double rotation = rotationOfLast();
            EXPECT_TRUE(rotation > -89 && rotation < 90.001) << step * 15 << " degrees: " << rotation;
        }
    }
}

TEST_F(SlopeDrawing, countsOnlyWhatWasDrawn) {
    host::test::fail("appendGcDbEntity");
    const auto printed = run("ORVE_SPADEK Procent Reczny\n\n0,0\n10,0\n2\n\n");
    EXPECT_TRUE(printed.ends_with("strzałek: 0.")) << printed;
}

TEST_F(SlopeDrawing, measuresSectionsInGroupsOfTheUser) {
    run("LINE 0,1 10,0\n\n");  // drawn in a section
    const auto line = (*host::gcedSSGet("_X")).back();
    {
        auto groups = host::gcdbWorkingDatabase()->getGroupDictionary(host::GcDb::kForWrite);
        auto gutters = host::GcDbGroup::make("", true);
        ASSERT_TRUE(groups->setAt("Gutters", *gutters));
        gutters->append(std::vector{*host::gcdbGetObjectId(line)});
    }
    EXPECT_TRUE(konce(line, true));
}

TEST_F(SlopeDrawing, goesOnWithoutThePreview) {
    host::test::fail("drag", {.throws = true});
    const auto printed = run("ORVE_SPADEK Procent Reczny\n\n0,0\n10,0\n2\n\n");
    EXPECT_NE(printed.find("podgląd-jig niedostępny (HostError) -> gumka."), printed.npos) << printed;
    EXPECT_TRUE(printed.ends_with("strzałek: 1.")) << printed;
}

TEST_F(SlopeDrawing, previewPointsAtThePointer) {
    static std::string shown;
    struct Seen : ArrowPreview {
        using ArrowPreview::ArrowPreview;
        host::GcDbEntity* entity() override {
            auto& arrow = static_cast<host::GcDbPolyline&>(*ArrowPreview::entity());
            for (int i = 0; i < arrow.numVerts(); ++i) {
                const auto [x, y, z] = arrow.getPointAt(i).value;
                shown += support::fill("%.1f,%.1f ", x, y);
            }
            return &arrow;
        }
    };
    host::command({"PODGLAD", "PREVIEW", "TEST", [] { Seen({10, 10}, 2).drag(); }});
    run("PODGLAD\n10,30\n");
    EXPECT_EQ(shown, "10.0,10.0 10.0,30.0 8.2,26.0 10.0,30.0 11.8,26.0 ");
}

TEST_F(SlopeWindow, asksTheSameAsTheCommandLine) {
    support::Window::whenShown([](auto& tk) { tk(".ok", "invoke"); });
    EXPECT_TRUE(run("ORVE_SPADEK\n\n").ends_with("strzałek z linii: 0."));

    support::Window::whenShown([](auto& tk) {
        tk(".jed", "current", 3);
        tk(".tryb", "current", 1);
        tk("set", ".h", "0,8");
        tk("set", ".mpu", "-1");
        tk(".ok", "invoke");
    });
    const auto printed = run("ORVE_SPADEK\n0,0\n10,0\n0,1\n\nLIST L\n");
    EXPECT_NE(printed.find("10.000 m"), printed.npos) << printed;
    EXPECT_TRUE(printed.ends_with("h=0.8 \"1:100\"")) << printed;

    support::Window::whenShown([](auto& tk) { tk.cancel(); });
    EXPECT_EQ(run("ORVE_SPADEK\n"), "\nAnulowano.");
}

}  // namespace
}  // namespace orve_slope_impl
