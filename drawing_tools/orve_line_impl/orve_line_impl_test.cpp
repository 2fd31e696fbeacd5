#include <gtest/gtest.h>

#include "host/file.h"
#include "host/testing.h"
#include "inputs.h"
#include "record.h"
#include "support/file.h"
#include "support/test_display.h"
#include "support/test_python.h"

extern "C" void orve_line_impl_load();

namespace orve_line_impl {
namespace {

TEST(TextLinetype, GapFitsItsText) {
    struct Row {
        const char *txt, *skala, *przerwa;
        double expected;
    };
    for (const auto& [txt, skala, przerwa, expected] : {Row{"GAZ", "2.5", "0", 8.1},
                                                        {" A ", "2,5", "", 4.4},
                                                        {"WODA", "2", "-3", 8},
                                                        {"ŁÓDŹ", "2.5", "abc", 10},
                                                        {"GAZ", "2.5", "9", 9},
                                                        {"GAZ", "0", "1e999", 8.1},
                                                        {"A", "0.025", "0", 0.04375},  // a drawing in metres
                                                        {"GAZ", "0.01", "0", 0.0325}}) {
        const auto par = parsuj({.txt = txt, .przerwa = przerwa, .skala = skala});
        EXPECT_DOUBLE_EQ(par->przerwa, expected) << txt << " " << skala;
    }
    EXPECT_EQ(parsuj({.kreska = "inf"})->kreska, 12);
    EXPECT_EQ(parsuj({.txt = "GAZ\n  0\nEOF\n"})->txt, "GAZ   0 EOF");
    EXPECT_FALSE(parsuj({.txt = " \t "}));
}

TEST(TextLinetype, NameSuitsItsTable) {
    for (const auto& [typed, name] : {std::pair("  gaz ziemny ", "GAZ_ZIEMNY"),
                                      {"rura 1.5/a", "RURA_1_5A"},
                                      {"łącze ½ m²", "ŁĄCZE_½_M²"},
                                      {"Straße\t5", "STRASSE5"},
                                      {"_-a-_", "-A-"},
                                      {"***", "ORVE_LINIA"}})
        EXPECT_EQ(san_nazwa(typed), name);
}

// Such a style multiplies the scale of a text by its own height.
TEST(TextLinetype, TextHasItsHeightInStylesOfAFixedHeight) {
    const support::TemporaryFolder folder;
    const auto file = folder.path() / "a.dxf";
    support::pythonPrints(
        "import sys, ezdxf\n"
        "drawing = ezdxf.new()\n"
        "drawing.styles.get('Standard').dxf.height = 5\n"
        "drawing.saveas(sys.argv[1])",
        file);
    host::openDrawing(file);
    EXPECT_EQ(utworz_rodzaj(*parsuj({.skala = "2.5"})), "GAZ");
    host::saveDrawing(file);
    EXPECT_EQ(support::pythonPrints("import sys, ezdxf\n"
                                    "its = ezdxf.readfile(sys.argv[1]).linetypes.get('GAZ')\n"
                                    "print(*(value for code, value in its.pattern_tags.tags if code == 46))",
                                    file),
              "0.5\n");
}

using LinetypeWindow = support::WindowTest;

TEST_F(LinetypeWindow, MakesWhatOtherProgramsRead) {
    host::test::reset();
    orve_line_impl_load();
    support::Window::whenShown([](auto& tk) {
        EXPECT_EQ(tk("focus"), ".wartosc0");
        tk("event", "generate", ".wartosc0", "<Key>", "-keysym", "b");  // in place of the name that is there
        tk(".wartosc3", "delete", 0, "end");
        tk(".wartosc3", "insert", 0, "9");
        tk(".ok", "invoke");
    });
    const auto said = host::test::run("ORVE_LINIA\n");
    EXPECT_NE(said.find("'B' utworzony (tekst 'GAZ', kreska 12 mm, przerwa 9 mm, napis 2.5 mm)"), said.npos) << said;

    const support::TemporaryFolder folder;
    host::saveDrawing(folder.path() / "a.dxf");
    EXPECT_EQ(
        support::pythonPrints(
            "import sys, ezdxf\n"
            "drawing = ezdxf.readfile(sys.argv[1])\n"
            "its = drawing.linetypes.get('B')\n"
            "style = drawing.styles.get('Standard').dxf.handle\n"
            "print(len(drawing.audit().errors), its.dxf.description)\n"
            "print(*(f'{code}={value}'.replace('=' + style, '=Standard') for code, value in its.pattern_tags.tags))",
            folder.path() / "a.dxf"),
        "0 ----GAZ----GAZ----\n"
        "72=65 73=3 40=21.0 49=12.0 74=0 49=0.0 74=2 75=0 340=Standard 46=2.5 50=0.0 44=1.6875 45=-1.25 9=GAZ "
        "49=-9.0 74=0\n");
}

}  // namespace
}  // namespace orve_line_impl
