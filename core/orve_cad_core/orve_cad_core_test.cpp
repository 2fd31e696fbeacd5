#include "orve_cad_core.h"

#include <gtest/gtest.h>

#include <cmath>
#include <functional>
#include <limits>
#include <numbers>

#include "host/commandline.h"
#include "host/commands.h"
#include "host/file.h"
#include "host/test_drawing.h"
#include "orve_boot.h"
#include "support/file.h"
#include "support/test_display.h"
#include "support/test_python.h"
#include "support/window.h"

extern "C" int orve_cad_core_selftest();

namespace orve_cad_core {
namespace {

using namespace host;

using test::AnyDrawing;
using test::Drawing;
INSTANTIATE_TEST_SUITE_P(NewAndOpened, AnyDrawing, testing::Bool());

std::vector<gds_name> everything() { return gcedSSGet("_X").value; }

TEST_P(AnyDrawing, LayersAreMadeOnceAndChangedOnRequestOnly) {
    for (auto& [asked, layer] : std::vector<std::pair<Layer, std::string>>{
             {{.kolor_idx = 3, .lw_mm = 0.125}, "color=3"},
             {{.kolor_idx = 5, .lw_mm = 0.35}, "color=3"},
             {{.kolor_idx = 5, .lw_mm = 0.35, .przekoloruj = true}, "color=5 lineweight=0.35"},
             {{.rgb = {{0, 128, 255}}, .lw_mm = 0.1, .przekoloruj = true}, "color=0,128,255 lineweight=0.35"},
             {{.lw_mm = 0, .przekoloruj = true}, "color=7 lineweight=0"}}) {
        EXPECT_TRUE(zapewnij_warstwe("Łąka", asked));
        EXPECT_EQ(test::run("LAYER List\n"), "\n\"0\" color=7 current\n\"Łąka\" " + layer);
    }
}

TEST_F(Drawing, ALayerThatCannotBeMadeIsToldOnce) {
    test::lockDrawing(true);
    for (int n = 0; n < 2; ++n) EXPECT_FALSE(zapewnij_warstwe("50%s"));
    test::lockDrawing(false);
    EXPECT_FALSE(zapewnij_warstwe("A/B"));
    EXPECT_EQ(test::run(""),
              "\n[ORVE] Nie udało się założyć warstwy \"50%s\" — rysunek jest zablokowany do zapisu.\n"
              "       Rysuję na warstwie 0. Po odblokowaniu rysunku można przenieść obiekty na właściwą warstwe."
              "\n[ORVE] Nie udało się założyć warstwy \"A/B\" — rysunek jest zablokowany do zapisu.\n"
              "       Rysuję na warstwie 0. Po odblokowaniu rysunku można przenieść obiekty na właściwą warstwe.");
    EXPECT_NE(support::readFile(orve_boot::bledy_path()).find("(status eDrawingLocked) — warstwa '50%s' NIE powstala"),
              std::string::npos);
}

constexpr auto kWhatEzdxfSees = R"(
import sys, ezdxf
drawing = ezdxf.readfile(sys.argv[1])
audit = drawing.audit()
print(audit.errors, audit.fixes, drawing.styles.get("ORVE_PL").dxf.font)
for text in drawing.modelspace().query("TEXT"): print(text.dxf.text, text.dxf.style)
for use in drawing.modelspace().query("INSERT"):
    print(use.dxf.layer, use.dxf.insert, round(use.dxf.rotation, 6), use.dxf.xscale, use.dxf.yscale, use.dxf.zscale)
block = drawing.blocks.get("ZNAK")
print(block.block.dxf.base_point)
line, square, arc, circle = block
print(line.dxf.layer, line.dxf.start, line.dxf.end, line.dxf.ltscale)
print(square.dxf.layer, [tuple(map(float, point)) for point in square], square.closed)
print(arc.dxf.layer, arc.dxf.center, arc.dxf.radius, arc.dxf.start_angle, arc.dxf.end_angle)
print(circle.dxf.layer, circle.dxf.center, circle.dxf.radius)
)";

TEST_F(Drawing, TextsAndBlocksAreSeenByAnotherProgram) {
    const std::vector<Op> geometry{Line{{5, 5}, {15, 5}, 0.4}, Poly{{{-2.5, 0}, {2.5, 0}}, 5},
                                   Arc{{0, 0}, 1, 0, std::numbers::pi}, Circle{{3, 1}, 2}};
    zapewnij_warstwe("A");
    auto block = zapewnij_blok("ZNAK", geometry, {.baza = {5, 5}, .warstwa_geom = "A"});
    ASSERT_TRUE(block);
    EXPECT_EQ(zapewnij_blok("znak", {}), block);
    {
        auto space = otworz_model_space();
        auto text = GcDbText::make({}, "Ż");
        nadaj_styl_pl(*text);
        EXPECT_TRUE(space->appendGcDbEntity(*text));
        EXPECT_TRUE(wstaw_ref(*space, *block, {.pos = {100, 100}, .skala = 1 + 5e-10}));
        EXPECT_TRUE(wstaw_ref(*space, *block, {.rot = std::numbers::pi / 2, .warstwa = "A", .skala = 25.4}));
        EXPECT_FALSE(wstaw_ref(*space, {}, {}));
    }
    EXPECT_EQ(styl_pl(), styl_pl());
    saveDrawing(home.path() / "a.dxf");
    EXPECT_EQ(support::pythonPrints(kWhatEzdxfSees, home.path() / "a.dxf"), R"([] [] Arial.ttf
Ż ORVE_PL
0 (100.0, 100.0, 0.0) 0.0 1 1 1
A (0.0, 0.0, 0.0) 90.0 25.4 25.4 25.4
(5.0, 5.0, 0.0)
A (5.0, 5.0, 0.0) (15.0, 5.0, 0.0) 0.4
A [(-2.5, 0.0, 5.0, 5.0, 0.0), (2.5, 0.0, 5.0, 5.0, 0.0)] False
A (0.0, 0.0, 0.0) 1.0 0.0 180.0
A (3.0, 1.0, 0.0) 2.0
)");
}

// Each helper gives up when one call is refused, passes on what is thrown, and succeeds afterwards.
TEST_P(AnyDrawing, NothingStaysBehindWhenTheDrawingRefuses) {
    auto space = [] { return bool(otworz_model_space()); };
    auto layer = [] { return zapewnij_warstwe("A"); };
    auto style = [] { return bool(styl_pl()); };
    auto block = [] { return bool(zapewnij_blok("ZNAK", {Line{{0, 0}, {1, 0}}, Line{{0, 0}, {0, 1}}})); };
    auto reference = [] { return wstaw_ref(*otworz_model_space(), *zapewnij_blok("PUSTY", {}), {}); };
    auto handle = [] { return bool(handle_z_en(everything().front())); };
    auto locked = [] { return !warstwy_zablokowane(everything()).empty(); };
    auto frame = [] { return bool(ramka_obiektow(everything())); };
    auto uses = [] { return !wstawienia_blokow().empty(); };
    auto zoom = [] { return pokaz_obszar({0, 0, 1, 1}); };
    struct Case {
        std::string_view call;
        std::function<bool()> helper;
    };
    for (auto& [call, helper] : std::vector<Case>{{"getBlockTable", space},
                                                  {"getAt", space},
                                                  {"getLayerTable", layer},
                                                  {"add", layer},
                                                  {"getTextStyleTable", style},
                                                  {"add", style},
                                                  {"getBlockTable", block},
                                                  {"add", block},
                                                  {"appendGcDbEntity", block},
                                                  {"appendGcDbEntity", reference},
                                                  {"gcdbEntGet", handle},
                                                  {"gcdbEntGet", locked},
                                                  {"getLayerTable", locked},
                                                  {"getAt", locked},
                                                  {"gcdbOpenGcDbEntity", frame},
                                                  {"getGeomExtents", frame},
                                                  {"gcdbEntGet", uses},
                                                  {"sendStringToExecute", zoom}}) {
        test::reset();
        test::treatAsOpened(GetParam());
        wstaw_ref(*otworz_model_space(), *zapewnij_blok("KRESKA", {Line{{0, 0}, {1, 0}}}), {});
        test::run("LAYER LOck 0\n");
        test::fail(call);
        EXPECT_FALSE(helper()) << call;
        test::fail(call, {.throws = true});
        EXPECT_THROW(helper(), HostError) << call;
        EXPECT_EQ(test::openObjects(), 0) << call;
        test::fail(call, {.nth = std::numeric_limits<int>::max()});
        EXPECT_TRUE(helper()) << call;
    }
}

TEST_F(Drawing, HalfABlockDoesNotStay) {
    const std::vector<Op> geometry{Line{{0, 0}, {1, 0}}, Line{{0, 0}, {0, 1}}};
    for (bool throws : {false, true}) {
        test::fail("appendGcDbEntity", {.nth = 2, .throws = throws});
        if (throws)
            EXPECT_THROW(zapewnij_blok("ZNAK", geometry), HostError);
        else
            EXPECT_FALSE(zapewnij_blok("ZNAK", geometry));
        EXPECT_FALSE(gcdbWorkingDatabase()->getBlockTable(GcDb::kForRead)->has("ZNAK"));
    }
    EXPECT_FALSE(zapewnij_blok("ZNAK", {Line{{0, 0}, {std::nan(""), 0}}}));
    EXPECT_TRUE(zapewnij_blok("ZNAK", geometry));
}

TEST_P(AnyDrawing, ObjectsAreFoundMeasuredAndShown) {
    EXPECT_TRUE(wstawienia_blokow().empty());
    EXPECT_EQ(ramka_obiektow({}), std::nullopt);
    EXPECT_EQ(zasieg_rysunku(), (Area{1e20, 1e20, -1e20, -1e20}));

    const std::vector<Op> geometry{Line{{0, 0}, {4, 2}}};
    for (auto* layer : {"c", "B", "a"}) zapewnij_warstwe(layer);
    auto put = [&](std::string_view block, GcGePoint2d pos, std::string_view layer, std::string_view where) {
        auto id = *zapewnij_blok(block, geometry);
        auto space = gcdbWorkingDatabase()->getBlockTable(GcDb::kForRead)->getAt(where, GcDb::kForWrite);
        wstaw_ref(**space, id, {.pos = pos, .warstwa = layer});
    };
    put("Ż", {1, 1}, "c", GCDB_MODEL_SPACE);
    put("*U12", {0, 0}, "a", GCDB_MODEL_SPACE);
    put("A", {7, 4}, "B", GCDB_MODEL_SPACE);
    put("Ż", {-900, 0}, "0", GCDB_PAPER_SPACE);
    test::run("LAYER LOck c\nLAYER LOck B\n");

    auto uses = wstawienia_blokow();
    ASSERT_EQ(uses.size(), 2);
    EXPECT_EQ(uses[0].name, "Ż");
    EXPECT_EQ(uses[0].references.size(), 2);
    EXPECT_EQ(uses[1].name, "A");
    EXPECT_EQ(wstawienia_blokow(false).size(), 3);

    auto& shown = uses[0].references;
    EXPECT_EQ(handle_z_en(shown[0]), "107");
    EXPECT_EQ(warstwy_zablokowane(everything()), (std::vector<std::string>{"B", "c"}));
    EXPECT_EQ(ramka_obiektow(everything()), (Area{0, 0, 11, 6}));
    EXPECT_EQ(ramka_obiektow(shown), (Area{1, 1, 5, 3}));
    EXPECT_EQ(zasieg_rysunku(), (Area{0, 0, 11, 6}));

    EXPECT_EQ(podswietl_wprost(shown), 2);
    EXPECT_EQ(test::highlighted(), shown);
    EXPECT_EQ(podswietl_wprost(shown, false), 2);
    EXPECT_TRUE(test::highlighted().empty());

    EXPECT_EQ(pokaz_obiekty(shown), 2);
    EXPECT_EQ(pokaz_obiekty({}), 0);
    EXPECT_EQ(test::pickFirst(), shown);
    EXPECT_EQ(test::run(""), "\nView from (-1,-1) to (7,5).");
    EXPECT_FALSE(pokaz_obszar({0, 0, 1, std::nan("")}));
    EXPECT_FALSE(pokaz_obszar({-1e308, 0, 1e308, 0}));
    EXPECT_EQ(test::run(""), "");
}

TEST(Numbers, StandInTheDrawingAsTheMarketWritesThem) {
    using orve_market::Market;
    EXPECT_EQ(fmt_liczba(3.14159, 2, Market::DE), "3,14");
    EXPECT_EQ(fmt_liczba(-0.004, 2, Market::PL), "-0.00");
    EXPECT_EQ(fmt_liczba(1, -1), "-");
}

TEST_F(Drawing, TablesBecomeWorkbooksBesideTheDrawing) {
    static std::optional<std::filesystem::path> written;
    command({"ARKUSZ", "SHEET", "TEST", [] {
                 written = zaproponuj_arkusz({{"Rury", "Ż", 2}, {"m"}}, {"zest", "Tytuł", "Źródło"});
             }});
    EXPECT_EQ(test::run("ARKUSZ\n"), "");  // not asked as delivered

    EKSPORT_ARKUSZA = true;
    auto folder = home.path() / "rysunki", documents = home.path() / "Documents";
    create_directory(folder);
    auto answered = [&](const std::string& typed) {
        test::run("ARKUSZ\n" + typed + "\n");
        return written.value_or("");
    };
    EXPECT_EQ(answered(""), home.path() / "rysunek-zest.xlsx");
    create_directory(documents);
    EXPECT_EQ(answered("t"), documents / "rysunek-zest.xlsx");
    saveDrawing(folder / "Dom.v2.dxf");
    for (auto* no : {"n", "Nie", "0"}) EXPECT_EQ(answered(no), "");
    EXPECT_EQ(answered("^C"), folder / "Dom.v2-zest.xlsx");
    EXPECT_EQ(answered("d"), folder / "Dom.v2-zest-1.xlsx");
    EXPECT_EQ(answered("j"), folder / "Dom.v2-zest-2.xlsx");
    auto* script =
        "import sys, openpyxl; sheet = openpyxl.load_workbook(sys.argv[1]).active; print(sheet.title, *sheet.values)";
    EXPECT_EQ(support::pythonPrints(script, *written),
              "Tytuł ('Rury', 'm') ('Ż', '') (2, '') (None, None) ('Źródło', None)\n");

    EXPECT_FALSE(zapisz_zestawienie({{}, {}}, {"zest"}));
    EXPECT_FALSE(zapisz_zestawienie({{"a"}}, {"bez/folderu"}));
    EXPECT_NE(support::readFile(orve_boot::bledy_path()).find("nie zapisalem arkusza"), std::string::npos);
    EKSPORT_ARKUSZA = false;
}

using Windows = support::WindowTest;
TEST_F(Windows, OpenInTheMiddleOfTheScreen) {
    auto window = support::Window::open("Okno");
    auto& tk = *window;
    auto left = (std::stoi(tk("winfo", "screenwidth", ".")) - 400) / 2;
    auto top = (std::stoi(tk("winfo", "screenheight", ".")) - 300) / 2;
    auto geometry = "400x300+" + std::to_string(left) + "+" + std::to_string(top);
    EXPECT_EQ(centruj_okno(tk, {.w = 99999, .h = 300}),
              tk("winfo", "screenwidth", ".") + "x300+0+" + std::to_string(top));
    EXPECT_EQ(centruj_okno(tk, {.w = 400, .h = 300}), geometry);
    support::Window::whenShown([&](auto& shown) {
        EXPECT_EQ(shown("wm", "geometry", "."), geometry);
        shown.accept();
    });
    EXPECT_TRUE(tk.run());
}

TEST_F(Drawing, ContextIsRecordedOnce) {
    zapisz_kontekst_cad();
    EXPECT_EQ(orve_boot::kontekst_cad(), "Orve 25.0s R27.1 (BUILD 260827 - 64Bit) loc=PLK");
    EXPECT_EQ(sysvar("TEXTSIZE"), std::nullopt);
    EXPECT_EQ(sysvar("PKSER"), std::nullopt);
    EXPECT_EQ(sysvar("nic"), std::nullopt);
}

TEST_F(Drawing, SelfTestPassesWithAndWithoutHost) {
    for (auto [present, expected] : {std::pair(true, "orve_cad_core selftest: 18 OK / 0 FAIL\n"),
                                     {false, "orve_cad_core selftest: 25 OK / 0 FAIL\n"}}) {
        test::setHostPresent(present);
        testing::internal::CaptureStdout();
        orve_cad_core_selftest();
        EXPECT_EQ(testing::internal::GetCapturedStdout(), expected);
    }
    test::setHostPresent(true);
}

}  // namespace
}  // namespace orve_cad_core
