#include <gtest/gtest.h>

#include <functional>
#include <map>

#include "area.h"
#include "counting.h"
#include "criteria.h"
#include "host/file.h"
#include "host/test_drawing.h"
#include "orve_cad_core.h"
#include "support/selftest.h"
#include "support/test_display.h"
#include "support/test_python.h"
#include "support/text.h"

extern "C" void orve_count_impl_load();

namespace orve_count_impl {
namespace {

using namespace host;

struct Counting : test::Drawing {
    Counting() { orve_count_impl_load(); }
};

// Another program draws all that it can, and counts it: first a line for each layer, then for each block and each type.
constexpr auto kDrawnByEzdxf = R"(
import sys, ezdxf
from collections import Counter
from ezdxf.math import Vec2
doc = ezdxf.new("R2010", setup=True)
msp = doc.modelspace()
door = doc.blocks.new("DRZWI")
door.add_line((0, 0), (1, 0))
door.add_attdef("NR", (0, 0))
doc.appids.add("AcDbBlockRepBTag")
for name, original in (("OKNO", None), ("*U5", "OKNO"), ("*U6", "OKNO"), ("*U7", None)):
    block = doc.blocks.new(name)
    block.add_circle((0, 0), 1)
    if original:
        handle = doc.blocks.get(original).block_record.dxf.handle
        block.block_record.set_xdata("AcDbBlockRepBTag", [(1070, 1), (1005, handle)])
for i in range(4): msp.add_blockref("DRZWI", (i, 0), {"layer": "A"}).add_auto_attribs({"NR": f"D{i}"})
for name in ("OKNO", "*U5", "*U6", "*U6", "*U7"): msp.add_blockref(name, (0, 3), {"layer": "50%s"})
msp.add_lwpolyline([(0, 0), (5, 0), (5, 3)])
msp.add_polyline2d([(6, 1), (8, 1)])
msp.add_polyline3d([(6, 1, 1), (8, 1, 2)])
msp.add_line((0, 0), (1, 1), {"layer": "łąki"})
msp.add_circle((0, 0), 1)
msp.add_arc((0, 0), 1, 0, 120)
msp.add_ellipse((0, 0), (1.5, 0), .5)
msp.add_spline([(8, 0), (9, 2), (10, 0)])
msp.add_point((1, 1))
msp.add_text("Salon")
msp.add_mtext("Uwaga")
msp.add_hatch().paths.add_polyline_path([(9, 14), (11, 14), (11, 16)], is_closed=True)
msp.add_linear_dim(base=(0, -2), p1=(0, 0), p2=(3, 0)).render()
msp.add_solid([(2, 4), (3, 4), (2, 5)])
msp.add_trace([(4, 4), (5, 4), (4, 5), (5, 5)])
msp.add_3dface([(6, 4), (7, 4), (7, 5)])
msp.add_leader([(8, 4), (9, 5)])
msp.add_mline([(0, 8), (4, 8)])
msp.add_xline((0, 0), (1, 0))
msp.add_ray((0, 1), (1, 0))
msp.add_attdef("OPIS", (5, 8))
msp.add_wipeout([(7, 8), (8, 9)])
msp.add_helix(1, 1, 2)
msp.add_image(doc.add_image_def("plan.png", (100, 50)), (1, 8), (2, 1))
msp.add_underlay(doc.add_underlay_def("a.pdf", "pdf"), (2, 8))
note = msp.add_multileader_mtext("Standard")
note.set_content("M")
note.add_leader_line(ezdxf.render.mleader.ConnectionSide.left, [Vec2(4, 8)])
note.build(insert=Vec2(6, 8))
for add in (msp.add_mesh, msp.add_3dsolid, msp.add_region, msp.add_body, msp.add_surface, msp.add_swept_surface): add()
doc.layout("Layout1").add_line((0, 0), (1, 1))
doc.saveas(sys.argv[1])
msp = ezdxf.readfile(sys.argv[1]).modelspace()  # newer versions leave bodies without a shape out

def show(values): print(";".join(f"{value}={count}" for value, count in sorted(Counter(values).items())))
show(e.dxf.layer for e in msp)
show({"*U5": "OKNO", "*U6": "OKNO"}.get(e.dxf.name, e.dxf.name) for e in msp.query("INSERT"))
show(e.dxftype() for e in msp)
)";

// "A=4;DRZWI=1" as a map, its names as `nameOf` gives them.
std::map<std::string, int> counts(std::string_view line,
                                  const std::function<std::string_view(std::string_view)>& nameOf) {
    std::map<std::string, int> result;
    for (const auto piece : support::split(line, ';')) {
        const auto equals = piece.find('=');
        result[std::string(nameOf(piece.substr(0, equals)))] +=
            std::atoi(std::string(piece.substr(equals + 1)).c_str());
    }
    return result;
}

TEST_F(Counting, AgreesWithAnotherProgram) {
    const auto file = home.path() / "all.dxf";
    const auto printed = support::pythonPrints(kDrawnByEzdxf, file);
    const auto lines = support::lines(printed);
    ASSERT_EQ(lines.size(), TRYBY.size()) << printed;
    openDrawing(file);

    for (std::size_t i = 0; i < TRYBY.size(); ++i) {
        const auto tryb = TRYBY[i].tryb;
        const auto all = zlicz(modelSpaceObjects(), tryb);
        EXPECT_EQ(std::map(all.liczniki.begin(), all.liczniki.end()),
                  counts(lines[i], [&](auto name) { return tryb == "typ" ? typ_pl(name) : name; }));
        EXPECT_EQ(all.uchwyty.size() + all.pominiete, modelSpaceObjects().size());
        EXPECT_EQ(zlicz(stillThere(all.uchwyty), tryb).liczniki, all.liczniki);
    }
    EXPECT_GT(zlicz(modelSpaceObjects(), "typ").liczniki.size(), 24);
}

constexpr std::string_view kTwoLines = "LINE 0,0 100,50\n\nLINE 0,0 9,9\n\n";

// A refusal costs what it concerns, and nothing is promised that will not come.
TEST_F(Counting, SaysWhatTheDrawingRefuses) {
    const struct {
        std::string_view call;
        bool frame, table, hint;
    } cases[] = {{"", true, true, true},
                 {"getGeomExtents", false, true, true},
                 {"setXData", true, true, false},
                 {"getBlockTable", false, false, false}};
    for (const auto& [call, frame, table, hint] : cases)
        for (const bool throws : {false, true}) {
            test::reset();
            test::run(kTwoLines);
            if (!call.empty()) test::fail(call, {.throws = throws});
            const auto printed = test::run("ORVE_ZLICZ typ\nALL\n\n0,0\n2\n");
            const auto says = [&](std::string_view text) { return printed.find(text) != printed.npos; };
            EXPECT_EQ(says("[obszar A]"), frame) << call << printed;
            EXPECT_EQ(says("Tabela wstawiona"), table) << call << printed;
            EXPECT_EQ(says("ORVE_ZLICZ_ODSWIEZ"), hint) << call << printed;
            EXPECT_EQ(says("[BLAD] nie mogę otworzyć ModelSpace") || says("BŁĄD] HostError"), !table)
                << call << printed;
        }
}

TEST_F(Counting, InALayoutLeavesNoFrame) {
    test::run("TILEMODE 0\n");
    test::run(kTwoLines);
    const auto printed = test::run("ORVE_ZLICZ typ\nALL\n\n0,0\n2\n");
    EXPECT_NE(printed.find("Kryterium: Typ obiektu   "), printed.npos) << printed;
}

using CountingWindow = support::WindowTest;

TEST_F(CountingWindow, GivesCriterionAndHeight) {
    test::reset();
    orve_count_impl_load();
    test::run(kTwoLines);
    const auto answer = [](std::function<void(support::Window&)> whenShown) {
        support::Window::whenShown(std::move(whenShown));
        return test::run("ORVE_ZLICZ\n\n0,0\nLIST L\n");
    };
    EXPECT_TRUE(answer([](auto& tk) { tk.cancel(); }).starts_with("\nAnulowano.\n"));
    const struct {
        std::string_view skala, wysokosc, h;
    } cases[] = {
        {"100", "", "2.5"}, {"500", "", "12.5"}, {"50", " 3,5 ", "3.5"}, {"200", "-2", "5"}, {"50", "inf", "1.25"}};
    for (const auto& [skala, wysokosc, h] : cases) {
        const auto printed = answer([&](auto& tk) {
            tk("set", ".kryterium", "Typ obiektu");
            tk("set", ".skala", skala);
            tk("set", ".wysokosc", wysokosc);
            tk.accept();
        });
        EXPECT_NE(printed.find("h=" + std::string(h) + " \"ZESTAWIENIE - wg: Typ obiektu\""), printed.npos) << printed;
    }
}

TEST_F(Counting, GivesAWorkbookWithNumbers) {
    const support::Restored restored(orve_cad_core::EKSPORT_ARKUSZA);
    orve_cad_core::EKSPORT_ARKUSZA = true;
    test::run(kTwoLines);
    saveDrawing(home.path() / "plan.dxf");
    test::run("ORVE_ZLICZ typ\nALL\n\n0,0\n2\n\n");
    EXPECT_EQ(support::pythonPrints("import sys, openpyxl\n"
                                    "sheet = openpyxl.load_workbook(sys.argv[1]).active\n"
                                    "print(sheet.title, list(sheet.values))",
                                    home.path() / "plan-zestawienie.xlsx"),
              "Zestawienie [('Typ obiektu [obszar A]', 'Sztuk'), ('Linia', 2), ('SUMA', 2), (None, None), "
              "('źródło: selekcja (2 obiektów)', None)]\n");
}

TEST_F(Counting, FramesTakeTheNextFreeLetter) {
    test::run(kTwoLines);
    const auto all = zlicz(modelSpaceObjects(), "typ").uchwyty;
    for (const std::string_view letter : {"A", "B", "C"}) EXPECT_EQ(rysuj_obwiednie(all, 2.5), letter);
    EXPECT_EQ(test::run("LIST L\n"), "\n#109 TEXT \"Defpoints\" (-8,60.64) h=6.6 \"C\"");
}

}  // namespace
}  // namespace orve_count_impl
