#include "orve_table_core.h"

#include <gtest/gtest.h>

#include <cmath>

#include "host/file.h"
#include "host/table.h"
#include "host/test_drawing.h"
#include "layout.h"
#include "orve_boot.h"
#include "orve_downcast_core.h"
#include "orve_reactive_core.h"
#include "support/file.h"
#include "support/test_python.h"

extern "C" int orve_table_core_selftest();

namespace orve_table_core {
namespace {

using namespace host;

std::vector<GcDbObjectId> all(std::string_view className) {
    std::vector<GcDbObjectId> ids;
    for (const auto& entity : gcdbWorkingDatabase()->getCurrentSpace(GcDb::kForRead)->entities())
        if (entity->isA() == className) ids.push_back(entity->objectId());
    return ids;
}

std::string contentOf(GcDbObjectId id) {
    const auto opened = gcdbOpenGcDbEntity(id, GcDb::kForRead);
    const auto table = orve_downcast_core::as_klasa<GcDbTable>(*opened.value).value();
    std::string text;
    for (int row = 0; row < table.numRows(); ++row)
        text += table.textString(row, 0) + "=" + table.textString(row, 1) + " ";
    return text;
}

struct Tables : test::Drawing {
    const std::filesystem::path file = home.path() / "drawing.dxf";

    static bool logged(std::string_view text) {
        return support::readFile(orve_boot::bledy_path()).find(text) != text.npos;
    }
};

TEST_F(Tables, SelfTest) {
    testing::internal::CaptureStdout();
    EXPECT_EQ(orve_table_core_selftest(), 0);
    test::setHostPresent(false);
    EXPECT_EQ(orve_table_core_selftest(), 0);
    test::setHostPresent(true);
    EXPECT_EQ(testing::internal::GetCapturedStdout(),
              "orve_table_core self-test: 120 OK\norve_table_core self-test: 128 OK\n");
}

TEST_F(Tables, UnitsAreRaisedAndNamesKeepTheirDigits) {
    for (const auto* name : {"UTM32N", "Sruba M24", "DOM2", "ŻM2", "M2A", "m20", "2", "PL-2000"})
        EXPECT_EQ(norm_jedn(name), name);
    EXPECT_EQ(norm_jedn("[mm2] kWh/m2 12m2 m2K/W cm3 M3"), "[mm²] kWh/m² 12m² m²K/W cm³ M³");
}

// Checked against the regular expression ^\s*-?[\d ]+([.,]\d+)?\s*$ of Python.
TEST_F(Tables, NumbersAreThoseThatPeopleWrite) {
    for (const auto* number : {"  ", "-  ", " .5", "\t- 12 345,50\u00a0", "٣,٤"})
        EXPECT_TRUE(liczbowe(number)) << number;
    for (const auto* text : {"\t", "1\u00a0234", "+5", "1e5", "5,", ".5", "1.2.3", "1,5 0", "--1"})
        EXPECT_FALSE(liczbowe(text)) << text;
}

constexpr auto kWhatEzdxfSees = R"(
import sys, ezdxf
from ezdxf.protocols import virtual_entities
drawing = ezdxf.readfile(sys.argv[1])
audit = drawing.audit()
looks = set()
for entity in drawing.modelspace():
    for part in virtual_entities(entity) if entity.dxftype() == "ACAD_TABLE" else [entity]:
        if part.dxftype() == "INSERT":
            print(part.dxf.name, round(part.dxf.xscale, 4))
        if part.dxftype() == "TEXT":
            print(part.dxf.text, part.rgb and tuple(part.rgb), part.get_align_enum().name)
            looks.add((part.dxf.style, part.dxf.height))
print(sorted(looks), audit.errors, audit.fixes)
)";

TEST_F(Tables, NativeTableIsSeenByAnotherProgram) {
    using orve_cad_core::Line;
    orve_cad_core::zapewnij_blok("Krzeslo", {Line{{-5, 0}, {5, 20}}});
    orve_cad_core::zapewnij_blok("*U12", {Line{{0, 0}, {5, 20}}});
    GcCmColor red;
    red.setRGB(200, 30, 30);
    const auto drawn = rysuj_tabele(
        {100, 50}, {.tytul = "UTM32N [m2]",
                    .kolumny = {{"Pole [m2]", "M24", {}, "a"}, {"Sztuk", 5, 12, 17}, {"Cena", "5", "1 234,50", 0.5}},
                    .h = 2,
                    .szer_kol = {1, 1, 1},
                    .bloki = {"Krzeslo", "*U12", "brak"},
                    .kolory = {{}, red}});
    saveDrawing(file);
    EXPECT_EQ(support::pythonPrints(kWhatEzdxfSees, file), R"(Pole [m²] (20, 40, 90) MIDDLE_CENTER
Sztuk (20, 40, 90) MIDDLE_CENTER
Cena (20, 40, 90) MIDDLE_CENTER
Krzeslo 0.4
M24 None MIDDLE_CENTER
5 None MIDDLE_CENTER
5 None MIDDLE_RIGHT
12 (200, 30, 30) MIDDLE_CENTER
1 234,50 (200, 30, 30) MIDDLE_RIGHT
a None MIDDLE_CENTER
17 None MIDDLE_CENTER
0.5 None MIDDLE_RIGHT
UTM32N [m²] None LEFT
[('ORVE_PL', 2.0)] [] []
)");

    const Columns others{{"Nazwa", "b", "c"}, {"Sztuk", 5, 12}, {"Cena", 1, "-"}};
    EXPECT_TRUE(aktualizuj_tabele(drawn.table.value(),
                                  {.kolumny = others, .h = 4, .bloki = {"", "Krzeslo"}, .kolory = {red, {}}}));
    saveDrawing(file);
    EXPECT_EQ(support::pythonPrints(kWhatEzdxfSees, file), R"(Nazwa (20, 40, 90) MIDDLE_CENTER
Sztuk (20, 40, 90) MIDDLE_CENTER
Cena (20, 40, 90) MIDDLE_CENTER
b (200, 30, 30) MIDDLE_CENTER
5 (200, 30, 30) MIDDLE_RIGHT
1 (200, 30, 30) MIDDLE_CENTER
Krzeslo 0.8
c None MIDDLE_CENTER
12 None MIDDLE_RIGHT
- None MIDDLE_CENTER
UTM32N [m²] None LEFT
[('ORVE_PL', 2.0), ('ORVE_PL', 4.0)] [] []
)");
}

TEST_F(Tables, TitleCanBeTheFirstRow) {
    ASSERT_TRUE(rysuj_tabele_obiekt({}, {.tytul = "Pole [m2]", .kolumny = {{"Nr", 1, 2}, {"Warstwa", "A"}}, .h = 2}));
    EXPECT_EQ(contentOf(all("GcDbTable").at(0)), "Pole [m²]= Nr=Warstwa 1=A 2= ");
}

TEST_F(Tables, GridShortensWhatDoesNotFit) {
    test::fail("GcDbTable::make");
    const auto drawn = rysuj_tabele(
        {10, 20}, {.tytul = "V [m3]", .kolumny = {{"Nr", 1}, {"Pole [m2]", "Ścianka"}}, .h = 2, .max_znaki = {0, 5}});
    EXPECT_TRUE(drawn && !drawn.table && !drawn.title);
    EXPECT_EQ(test::run("LIST ALL\n"), R"(
#101 TEXT "0" (10,22.16) h=2 "V [m³]"
#102 LINE "0" (10,20) (28.1,20)
#103 LINE "0" (10,16.4) (28.1,16.4)
#104 LINE "0" (10,12.8) (28.1,12.8)
#105 LINE "0" (10,20) (10,12.8)
#106 LINE "0" (16.2,20) (16.2,12.8)
#107 LINE "0" (28.1,20) (28.1,12.8)
#108 TEXT "0" (11.2,17.2) h=2 "Nr"
#109 TEXT "0" (17.4,17.2) h=2 "Pole…"
#10A TEXT "0" (11.2,13.6) h=2 "1"
#10B TEXT "0" (17.4,13.6) h=2 "Ścia…")");
}

TEST_F(Tables, OneCallDrawsOneTableOrNone) {
    enum Form { kNative, kGrid, kNothing };
    const struct {
        std::string_view call;
        int nth;
        Form form, nativeOnly;
        std::string_view log = "";
    } cases[] = {{"GcDbTable::make", 0, kGrid, kNothing},
                 {"setSize", 0, kGrid, kNothing},
                 {"getBlockTable", 0, kNothing, kNothing},
                 {"setBlockTableRecordId", 0, kNative, kNative, "komorka bez podgladu bloku"},
                 {"appendGcDbEntity", 1, kGrid, kNothing},
                 {"appendGcDbEntity", 2, kNative, kNative, "tabela zostala bez tytulu"},
                 {"appendGcDbEntity", 0, kNothing, kNothing}};
    for (const auto& [call, nth, form, nativeOnly, log] : cases)
        for (const bool only : {false, true})
            for (const bool throws : {false, true}) {
                test::reset();
                orve_cad_core::zapewnij_blok("Krzeslo", {orve_cad_core::Line{{0, 0}, {5, 20}}});
                test::fail(call, {.nth = nth, .throws = throws});
                Drawn drawn;
                try {
                    drawn = rysuj_tabele(
                        {},
                        {.tytul = "T", .kolumny = {{"a", "b"}}, .h = 2, .bloki = {"Krzeslo"}, .tylko_natywna = only});
                } catch (const HostError&) {
                    EXPECT_TRUE(throws && form == kNothing) << call;
                }
                test::fail(call, {.nth = 1000});
                const auto expected = only ? nativeOnly : form;
                EXPECT_EQ(drawn.ok, expected != kNothing) << call;
                EXPECT_EQ(drawn.table.has_value(), expected == kNative) << call;
                EXPECT_EQ(all("GcDbTable").size(), expected == kNative) << call;
                EXPECT_EQ(all("GcDbLine").size(), expected == kGrid ? 5 : 0) << call;
                EXPECT_TRUE(log.empty() || logged(log)) << call;
            }

    test::reset();
    test::fail("GcDbTable::make");
    test::fail("appendGcDbEntity", {.nth = 3});
    EXPECT_TRUE(rysuj_tabele({}, {.kolumny = {{"a", "b"}}, .h = 2}));
    EXPECT_TRUE(logged("tabela jest niepelna"));

    test::reset();
    for (const double h : {0.0, -1.0, 1e308, std::nan("")})
        for (const bool only : {false, true})
            EXPECT_FALSE(rysuj_tabele({}, {.kolumny = {{"a", "b"}}, .h = h, .tylko_natywna = only})) << h;
    EXPECT_FALSE(rysuj_tabele({}, {.kolumny = {{"a", "b"}}, .h = 2, .szer_kol = {0}}));
    EXPECT_TRUE(all("GcDbTable").empty() && all("GcDbLine").empty());
}

TEST_F(Tables, NativeTableIsRefreshedWhereItStands) {
    const auto content = [](GcDbObjectId id) {
        const auto box = (*gcdbOpenGcDbEntity(id, GcDb::kForRead))->getGeomExtents().value;
        EXPECT_NEAR(box.minPoint().x, 7, 1e-9);
        EXPECT_NEAR(box.maxPoint().y, 5, 1e-9);
        return contentOf(id);
    };
    const Table first{.tytul = "Warstwy", .kolumny = {{"Warstwa", "A", "B"}, {"Liczba", 1, 2}}, .h = 2};
    const Table longer{.kolumny = {{"W", "B", "C", "D", "E"}, {"L", 3, 4, 5, 6}}, .h = 2, .min_znaki = {0, 6}};
    const Table shorter{.kolumny = {{"W", "Z"}, {"L", 0}}, .h = 2};
    const auto drawn = rysuj_tabele({7, 5}, first);
    EXPECT_EQ(orve_reactive_core::czytaj_sygnature(drawn.title.value())->typ, "TABTITLE");

    for (auto id = drawn.table.value(); const bool opened : {false, true}) {
        if (opened) {
            saveDrawing(file);
            openDrawing(file);
            id = all("GcDbTable").at(0);
        }
        EXPECT_TRUE(aktualizuj_tabele(id, longer));
        EXPECT_EQ(content(id), "W=L B=3 C=4 D=5 E=6 ");
        EXPECT_TRUE(aktualizuj_tabele(id, shorter));
        EXPECT_EQ(content(id), "W=L Z=0 ");

        EXPECT_FALSE(aktualizuj_tabele(id, {.kolumny = {{"a", "1"}}, .h = 2}));
        EXPECT_FALSE(aktualizuj_tabele(id, {.kolumny = {{"a", "1", "2"}, {"b", "1"}}, .h = 2}));
        EXPECT_FALSE(aktualizuj_tabele(all("GcDbText").at(0), first));
        test::fail("setSize", {.nth = 1});
        EXPECT_FALSE(aktualizuj_tabele(id, first));
        test::fail("gcdbOpenGcDbEntity", {.nth = 1, .throws = true});
        EXPECT_FALSE(aktualizuj_tabele(id, first));
        EXPECT_TRUE(logged("zestawienie zostalo stare"));
        EXPECT_EQ(content(id), "W=L Z=0 ");
        test::fail("unmergeCells", {.nth = 1, .throws = true});
        EXPECT_TRUE(aktualizuj_tabele(id, first));
        EXPECT_TRUE(logged("nie rozdzielilem naglowka"));
        EXPECT_EQ(content(id), "Warstwa=Liczba A=1 B=2 ");
        EXPECT_EQ(all("GcDbTable").size() + all("GcDbText").size(), 2);
    }
}

}  // namespace
}  // namespace orve_table_core
