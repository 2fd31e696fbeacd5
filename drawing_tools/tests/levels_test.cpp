#include <gtest/gtest.h>

#include "orve_levels_geom_DE.h"
#include "orve_levels_geom_RO.h"
#include "support/format.h"

namespace orve_levels_geom {
namespace {

std::string shown(const auto& points) {
    std::string text;
    for (const auto& [x, y] : points) text += support::fill("%.3f,%.3f ", x, y);
    return text;
}

std::string shown(const Ops& ops) {
    std::string text;
    for (const auto& op : ops) {
        if (const auto* poly = std::get_if<Poly>(&op)) text += "poly " + shown(poly->points);
        if (const auto* solid = std::get_if<Solid>(&op)) text += "solid " + shown(solid->points);
        if (const auto* value = std::get_if<Text>(&op))
            text += support::fill("%s %s%s %.1f", value->anchor == Text::kLeft ? "text" : "textc",
                                  shown(std::array{value->at}), value->text, value->height);
    }
    return text;
}

TEST(LevelMarks, areDrawnToScale) {
    using orve_levels_geom_DE::ops_symbol;
    const std::string line = "poly -1.500,0.000 2.174,0.000 ", value = "text 2.674,0.300 +1,00 2.5",
                      above = "poly 0.000,0.000 -1.299,2.250 1.299,2.250 0.000,0.000 ",
                      below = "poly 0.000,0.000 -1.299,-2.250 1.299,-2.250 0.000,0.000 ";
    EXPECT_EQ(shown(ops_symbol("OKFF", 2.5, "+1,00", false)), line + above + value);
    EXPECT_EQ(shown(ops_symbol("OKRoh", 2.5, "+1,00", false)),
              line + above + "solid 0.000,0.000 -1.299,2.250 1.299,2.250 " + value);
    EXPECT_EQ(shown(ops_symbol("UKRoh", 2.5, "+1,00", false)),
              line + below + "solid 0.000,0.000 -1.299,-2.250 1.299,-2.250 " + value);

    const std::string half = "solid 0.000,0.000 1.299,2.250 0.000,2.250 ";
    EXPECT_EQ(shown(orve_levels_geom_RO::ops_symbol("PrzekrojWewn", 2.5, "+1,00", false)), above + half + line + value);
    EXPECT_EQ(shown(orve_levels_geom_RO::ops_symbol("PrzekrojZewn", 2.5, "+1,00", false)), above + line + value);
    EXPECT_EQ(shown(orve_levels_geom_RO::ops_symbol("RzutWewn", 2.5, "±0,00", true)),  // five characters, six bytes
              above + half +
                  "poly 1.299,2.250 2.674,2.250 "
                  "poly 2.674,0.125 12.174,0.125 12.174,4.375 2.674,4.375 2.674,0.125 textc 7.424,2.250 ±0,00 2.5");
}

TEST(LevelMarks, ofUnknownVariantsAreTheFirstOnes) {
    for (const auto* variant : {"", "ukff", "RzutWewn ", "OKroh"}) {
        EXPECT_EQ(shown(orve_levels_geom_DE::ops_symbol(variant, 1, "0", false)),
                  shown(orve_levels_geom_DE::ops_symbol("OKFF", 1, "0", true)));
        EXPECT_EQ(shown(orve_levels_geom_RO::ops_symbol(variant, 1, "0", false)),
                  shown(orve_levels_geom_RO::ops_symbol("PrzekrojWewn", 1, "0", true)));
    }
}

TEST(LevelMarks, passTheirSelfTests) {
    for (const auto& test : {orve_levels_geom_DE::selftest(), orve_levels_geom_RO::selftest()}) {
        EXPECT_EQ(test.passed, 4);
        EXPECT_EQ(test.failed, 0);
    }
}

}  // namespace
}  // namespace orve_levels_geom
