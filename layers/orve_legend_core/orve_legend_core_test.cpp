#include "orve_legend_core.h"

#include <gtest/gtest.h>

#include "support/text.h"

extern "C" int orve_legend_core_selftest();

namespace orve_legend_core {
namespace {

TEST(LegendOfLayers, SelfTest) {
    testing::internal::CaptureStdout();
    EXPECT_EQ(orve_legend_core_selftest(), 0);
    const auto printed = testing::internal::GetCapturedStdout();
    EXPECT_TRUE(printed.starts_with("  [OK] lw 25 -> 0.25 mm -> 0.25 mm\n")) << printed;
    EXPECT_TRUE(printed.ends_with("\n=== SELF-TEST orve_legend_core: 20/20 ===\n")) << printed;
}

TEST(LegendOfLayers, ColumnsAreAsWideAsTheirLongestText) {
    const std::vector<Layer> layers{{.nazwa = "Łąka-Żółta", .opis = std::string(100, 'x')}, {.nazwa = "0", .lw = 25}};
    const auto heading = [](std::string_view key) { return key == "legenda.hdr_szer" ? "Lăț." : "Nr"; };
    std::vector<double> widths;
    for (const auto& column :
         uklad_kolumn(layers, 1, {.char_w = 1, .pad_th = 0, .gap_th = 0, .tlumacz = heading}).kolumny)
        widths.push_back(column.w);
    EXPECT_EQ(widths, (std::vector<double>{10, 2, 11, 8, 3, 80}));
}

TEST(LegendOfLayers, OrderIsThatOfLettersAndWholeKeys) {
    host::GcCmColor blue, green, unknown;
    blue.setRGB(0, 0, 255);
    green.setRGB(0, 255, 0);
    const std::vector<Layer> layers{{"b", green, -1}, {"Ściany", blue, -3}, {"A", unknown, -2},
                                    {"00", green, 0}, {"0", blue, 13},      {"tynk", blue, 13}};
    for (const auto& [klucz, expected] : {std::pair("nazwa", "0 00 A b tynk Ściany"),
                                          {"szer", "00 0 tynk A b Ściany"},
                                          {"kolor", "A 0 tynk Ściany 00 b"},
                                          {"anything", "0 00 A b tynk Ściany"}}) {
        std::vector<std::string> names;
        for (const auto& w : sortuj_warstwy(layers, klucz)) names.push_back(w.nazwa);
        EXPECT_EQ(support::join(names, " "), expected) << klucz;
    }
}

}  // namespace
}  // namespace orve_legend_core
