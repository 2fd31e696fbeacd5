#include <gtest/gtest.h>

#include <algorithm>

#include "host/file.h"
#include "host/test_drawing.h"
#include "legend.h"
#include "support/file.h"
#include "support/test_python.h"
#include "support/text.h"

extern "C" void orve_legend_impl_load();

namespace orve_legend_impl {
namespace {

using namespace host;

struct Legends : test::Drawing {
    const std::filesystem::path file = home.path() / "plan.dxf";

    Legends() { [[maybe_unused]] static const bool loaded = (orve_legend_impl_load(), true); }
};

// All that is in the drawing, without handles and records.
std::string drawn() {
    std::string text;
    const auto listing = test::run("LIST ALL\n");
    for (const auto line : support::lines(listing))
        if (!line.starts_with("  ORVEREAKT")) text.append(line.substr(std::min(line.find(' '), line.size()))) += '\n';
    return text;
}

// The plan changes after the legend was drawn: layers are renamed, locked, new and no longer used.
TEST_F(Legends, RefreshedOnesAreLikeNewOnes) {
    const auto before = "LAYER Make A\nLINE 0,0 9,9\n\nLAYER Make Old\nLINE 0,5 9,5\n\nLAYER Make 0\n";
    const auto change = "LAYER Rename A\nB\nLAYER Make A\nLINE 0,9 9,9\n\nLAYER LOck A\nLAYER LOck B\nERASE 0,5\n\n";
    for (const std::string insert :
         {"ORVE_LEGW 100,50\n1\n\nk\n", "ORVE_LEGW 100,50\n1\nt\n\n", "ORVE_LEGW_TABELA 100,50\n1\n\ns\n"}) {
        test::reset();
        test::run(before);
        test::run(change);
        test::run(insert);
        const auto expected = drawn();
        EXPECT_NE(expected.find("LEGENDA WARSTW"), expected.npos);
        for (const bool opened : {false, true}) {
            test::reset();
            test::run(before + insert);
            if (opened) {
                saveDrawing(file);
                openDrawing(file);
            }
            test::run(change);
            for (int i = 0; i < 2; ++i) {
                test::run("ORVE_LEGW_ODSWIEZ\n");
                EXPECT_EQ(drawn(), expected) << opened;
            }
        }
    }
}

TEST_F(Legends, NothingIsLostWhenNoLayerIsUsedAnyMore) {
    test::run("LAYER Make A\nLINE 0,0 9,9\n\nORVE_LEGW 100,50\n1\nt\n\nERASE 0,0\n\nORVE_LEGW_ODSWIEZ\n");
    EXPECT_NE(drawn().find("\"LEGENDA WARSTW"), std::string::npos);
}

constexpr auto kMoveAndCopy = R"(
import sys, ezdxf
drawing = ezdxf.readfile(sys.argv[1])
for piece in list(drawing.modelspace()):
    drawing.modelspace().add_entity(piece.copy().translate(0, -200, 0))
    piece.translate(7, 0, 0)
drawing.save()
)";

TEST_F(Legends, ReturnToTheirPlaceFromMovesAndCopies) {
    test::run("LAYER Make Defpoints\nORVE_LEGW 100,50\n1\n\n\n");  // ezdxf would add this layer
    const auto inserted = drawn();
    saveDrawing(file);
    EXPECT_EQ(support::pythonPrints(kMoveAndCopy, file), "");
    openDrawing(file);
    test::run("ORVE_LEGW_ODSWIEZ\n");
    EXPECT_EQ(drawn(), inserted);
}

TEST_F(Legends, TablesKeepNoLayerInUse) {
    test::run("LAYER Make Empty\nLAYER Make A\nLINE 0,0 9,9\n\nORVE_LEGW_TABELA 0,100\n\n\n\n");
    const auto told = test::run("ORVE_LEGW 0,200\n\nt\n\n");
    EXPECT_NE(told.find("wstawiono legendę: 1 warstw"), told.npos) << told;
}

constexpr auto kSamplesOfTheTable = R"(
import sys, ezdxf
from ezdxf.protocols import virtual_entities
drawing = ezdxf.readfile(sys.argv[1])
for part in virtual_entities(drawing.modelspace().query("ACAD_TABLE").first):
    if part.dxftype() == "INSERT":
        for shape in part.block():
            print(part.dxf.name, round(part.dxf.xscale, 3), shape.dxftype(), shape.dxf.layer, round(shape.dxf.ltscale, 3))
print(drawing.audit().errors)
)";

// The table itself lies on a locked layer, and a layer has got the name that another one had. The samples were made for
// a smaller legend.
TEST_F(Legends, SamplesInTheTableFitAndLieOnTheirLayers) {
    test::run(
        "LAYER Make A\nLAYER LType DASHED A\nORVE_LEGW_TABELA 0,0\n1\n\n\nERASE ALL\n\nORVE_LEGW_TABELA 0,0\n\n\n\n");
    test::run("LAYER Rename A\nB\nLAYER Make A\nLAYER LOck A\nLAYER LOck B\nORVE_LEGW_ODSWIEZ\n");
    saveDrawing(file);
    EXPECT_EQ(support::pythonPrints(kSamplesOfTheTable, file), R"(ORVE_LEGW_K_0_cfcd20 2.5 LWPOLYLINE 0 1.0
ORVE_LEGW_0_cfcd20 2.5 LINE 0 1.0
ORVE_LEGW_K_A_7fc562 2.5 LWPOLYLINE A 1.0
ORVE_LEGW_A_7fc562 2.5 LINE A 0.081
ORVE_LEGW_K_B_9d5ed6 1.0 LWPOLYLINE B 1.0
ORVE_LEGW_B_9d5ed6 1.0 LINE B 0.204
[]
)");
}

// Capitals are 0.95 text heights wide.
TEST_F(Legends, NamesInCapitalsEndBeforeTheNextColumn) {
    test::run("LAYER Make KANALIZACJA SANITARNA\nORVE_LEGW 0,0\n1\n\n\n");
    const auto listed = test::run("LIST ALL\n");
    EXPECT_NE(listed.find("(23.4,-1.45) h=1 \"Kolor\""), listed.npos) << listed;
}

TEST_F(Legends, RecordsOfOtherVersionsAndOtherHandsAreReadWithCare) {
    const auto read = [](std::string_view text) {
        const auto legend = params_unpack(text);
        return legend ? params_pack(*legend) : "none";
    };
    for (const auto& [text, expected] : {std::pair("FE8BE07B;100.000000;-12.345679;2.500000;1;nazwa;0", "as it is"),
                                         {"ID;1.5;-2;2.5;1;szer", "ID;1.500000;-2.000000;2.500000;1;szer;0"},
                                         {"ID;1;2;2.5;yes;szer;true", "ID;1.000000;2.000000;2.500000;0;szer;0"},
                                         {"ID;1;2;2.5;1;szer;1;", "none"},
                                         {"ID;1;2;2.5;1", "none"},
                                         {"ID;abc;2;2.5;1;szer;1", "none"},
                                         {"ID;1;2;inf;1;szer;1", "none"},
                                         {"ID;nan;2;2.5;1;szer;1", "none"},
                                         {"ID;1;2;0.000000;1;szer;1", "none"},
                                         {"", "none"}})
        EXPECT_EQ(read(text), std::string_view(expected) == "as it is" ? text : expected);
}

TEST_F(Legends, SamplesOfLayersHaveNamesOfTheirOwn) {
    const auto longName = std::string(40, 'x');
    for (const auto& [layer, kind, expected] :
         {std::tuple<std::string, const char*, std::string>{"0", "", "ORVE_LEGW_0_cfcd20"},
          {"0", "K_", "ORVE_LEGW_K_0_cfcd20"},
          {"A|B", "", "ORVE_LEGW_A_B_685d9b"},
          {"A/B", "", "ORVE_LEGW_A_B_e649fc"}})
        EXPECT_EQ(nazwa_blok_probki(layer, kind), expected);
    EXPECT_NE(nazwa_blok_probki(longName + "1", ""), nazwa_blok_probki(longName + "2", ""));
    EXPECT_EQ(support::length(nazwa_blok_probki("Ł\t" + longName, "K_")), 59);
}

TEST_F(Legends, LinesAndTextsTakeThePlaceOfARefusedTable) {
    test::fail("GcDbTable::make", {.nth = 1});
    test::run("ORVE_LEGW_TABELA 0,0\n\n\n\n");
    EXPECT_NE(drawn().find("LWPOLYLINE"), std::string::npos);
    test::run("ORVE_LEGW_ODSWIEZ\n");
    EXPECT_EQ(drawn().find("LWPOLYLINE"), std::string::npos);
    EXPECT_NE(drawn().find("ACAD_TABLE"), std::string::npos);
}

TEST_F(Legends, ALockedDrawingKeepsItsLegend) {
    test::run("ORVE_LEGW 0,0\n\n\n\n");
    const auto before = drawn();
    test::lockDrawing(true);
    for (const auto* typed : {"ORVE_LEGW 0,0\n\n\n\n", "ORVE_LEGW_ODSWIEZ\n"})
        EXPECT_NE(test::run(typed).find("RuntimeError: model space cannot be opened"), std::string::npos);
    EXPECT_EQ(drawn(), before);
}

}  // namespace
}  // namespace orve_legend_impl
