#include <gtest/gtest.h>

#include "drawing.h"
#include "host/database.h"
#include "host/file.h"
#include "host/testing.h"
#include "support/error.h"
#include "support/file.h"
#include "support/test_display.h"
#include "support/test_python.h"

extern "C" void orve_draworder_impl_load();

namespace orve_draworder_impl {
namespace {

using namespace host;

// Two lines on each of the layers C, A and B, in turns.
void drawLayers() {
    for (const char* layer : {"C", "A", "B", "C", "A", "B"})
        test::run("LAYER Make " + std::string(layer) + "\nLINE 0,0 1,1\n\n");
}

// The layers of the objects as they are drawn, the lowest first.
std::string fromBelow() {
    std::string layers;
    for (const auto id : test::drawOrder(gcdbWorkingDatabase()->currentSpaceId()))
        layers += gcdbOpenGcDbEntity(id, GcDb::kForRead)->layer();
    return layers;
}

TEST(DrawOrder, IsThatOfTheLayersInTheCurrentSpace) {
    for (const bool opened : {false, true}) {
        test::reset();
        test::treatAsOpened(opened);
        drawLayers();
        EXPECT_EQ(fromBelow(), "CABCAB");
        EXPECT_EQ(apply_full_order({"0", "A", "B", "C"}).n, 3U);
        EXPECT_EQ(fromBelow(), "CCBBAA");
        EXPECT_EQ(reorder_native("C", Move::kToFront).n, 2U);
        EXPECT_EQ(fromBelow(), "BBAACC");
        EXPECT_TRUE(reorder_native("A", Move::kToBack).ok);
        EXPECT_EQ(fromBelow(), "AABBCC");

        test::run("TILEMODE 0\n");  // a layout
        EXPECT_EQ(reorder_native("A", Move::kToFront).reason, "brak");
        test::run("LAYER Make C\nLINE 0,0 1,1\n\nLAYER Make A\nLINE 0,0 1,1\n\n");
        EXPECT_TRUE(reorder_native("C", Move::kToFront).ok);
        EXPECT_EQ(fromBelow(), "AC");
        test::run("TILEMODE 1\n");
        EXPECT_EQ(fromBelow(), "AABBCC");
        EXPECT_EQ(test::openObjects(), 0);
    }
}

TEST(DrawOrder, StaysAsItWasWhenTheDrawingRefuses) {
    test::reset();
    drawLayers();
    test::fail("createExtensionDictionary", {.nth = 1, .throws = true});
    EXPECT_EQ(apply_full_order({"A", "B"}).reason, "sortents");
    test::setBuild(260800);  // objects from files keep their base class
    test::treatAsOpened(true);
    EXPECT_EQ(apply_full_order({"A", "B"}).reason, "sortents");
    test::treatAsOpened(false);
    EXPECT_FALSE(apply_full_order({"0"}).ok);
    test::fail("moveToTop", {.nth = 1});
    EXPECT_EQ(reorder_native("A", Move::kToFront).reason, "status");
    test::lockDrawing(true);
    EXPECT_EQ(apply_full_order({"A", "B"}).reason, "przestrzen");
    EXPECT_EQ(fromBelow(), "CABCAB");
    EXPECT_EQ(test::openObjects(), 0);
}

struct DrawOrderWindow : support::WindowTest {
    static void SetUpTestSuite() { orve_draworder_impl_load(); }
    void SetUp() override {
        WindowTest::SetUp();
        test::reset();
        drawLayers();
    }
    static std::string answer(std::function<void(support::Window&)> whenShown) {
        support::Window::whenShown(std::move(whenShown));
        return test::run("ORVE_KOL\n");
    }
};

TEST_F(DrawOrderWindow, ArrangesSavesAndRestoresTheLayers) {
    const support::TemporaryFolder folder;
    const auto layout = folder.path() / "układ [1].json", drawing = folder.path() / "a.dxf";
    EXPECT_EQ(answer([](auto& tk) { tk(".przyciski_listy.dol", "invoke"), tk.cancel(); }), "\nAnulowano.");

    EXPECT_NE(answer([&](auto& tk) {
                  const auto press = [&](const char* name) { tk(".przyciski_listy." + std::string(name), "invoke"); };
                  const auto top = [&] { return tk(".lista.rows", "get", 0) + tk(".podglad", "cget", "-text"); };
                  tk("proc", "tk_getSaveFile", "args", "return " + tk.list({layout.string()}));
                  tk("proc", "tk_getOpenFile", "args", "return " + tk.list({layout.string()}));
                  tk("proc", "tk_messageBox", "args", "append ::told [dict get $args -message]");
                  EXPECT_LT(std::stoi(tk("font", "measure", "TkDefaultFont", tk(".ok", "cget", "-text"))),
                            std::stoi(tk("winfo", "width", ".ok")));
                  press("gora");  // the first one stays
                  EXPECT_EQ(top(), " 1. 0Na wierzchu będzie: 0");
                  for (int i = 0; i < 3; ++i) tk("event", "generate", ".lista.rows", "<Down>");
                  for (int i = 0; i < 3; ++i) press("gora");
                  EXPECT_EQ(top(), " 1. CNa wierzchu będzie: C");
                  press("zapisz");
                  press("sortuj");
                  press("gora"), press("dol");
                  EXPECT_EQ(tk(".lista.rows", "curselection"), "3");  // still C
                  press("odtworz");
                  EXPECT_EQ(tk("set", "told"), "Zapisano układ (4 warstw).");
                  tk(".ok", "invoke");
              }).find("Ustawiono kolejność 4 warstw (na wierzchu: C)."),
              std::string::npos);
    EXPECT_EQ(fromBelow(), "BBAACC");

    saveDrawing(drawing);
    EXPECT_EQ(support::pythonPrints("import sys, ezdxf\n"
                                    "drawing = ezdxf.readfile(sys.argv[1])\n"
                                    "print(len(drawing.audit().errors),\n"
                                    "      *(e.dxf.layer for e in drawing.modelspace().entities_in_redraw_order()))",
                                    drawing),
              "0 B B A A C C\n");
}

TEST_F(DrawOrderWindow, AsksForOneLayerWhenTheManagerFails) {
    const auto said = answer([](auto&) {
        support::Window::whenShown([](auto& tk) {
            tk("event", "generate", ".lista.rows", "<Down>");
            tk(".akcja.spod", "invoke");
            tk(".ok", "invoke");
        });
        throw support::RuntimeError("a font is missing");
    });
    EXPECT_NE(said.find("Warstwa: A   Akcja: na SPOD   Obiektów przeniesionych: 2"), std::string::npos) << said;
    EXPECT_EQ(fromBelow(), "AACBCB");
}

}  // namespace
}  // namespace orve_draworder_impl
