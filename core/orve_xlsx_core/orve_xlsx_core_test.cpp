#include "orve_xlsx_core.h"

#include <gtest/gtest.h>

#include <cmath>

#include "support/error.h"
#include "support/file.h"
#include "support/test_python.h"
#include "support/zip.h"

extern "C" int orve_xlsx_core_selftest();

namespace orve_xlsx_core {
namespace {

const std::filesystem::path kFiles = ORVE_TEST_FILES;

// The names of the sheets, and the values of the first with their types, as another program finds them.
std::string foundByOpenpyxl(const std::filesystem::path& workbook) {
    return support::pythonPrints(
        "import sys, openpyxl; book = openpyxl.load_workbook(sys.argv[1]);"
        "print(book.sheetnames, [[cell.value for cell in row] for row in book.active])",
        workbook);
}

// The first sheet of a workbook with these rows in its XML, and with the shared texts "a", "" and "b".
std::vector<Texts> read(std::string_view rows, Place place = Place::kKept,
                        const std::string& space = "http://schemas.openxmlformats.org/spreadsheetml/2006/main") {
    const support::TemporaryFolder folder;
    const auto file = folder.path() / "a.xlsx";
    const auto begin = " xmlns='" + space + "'>";
    support::ZipWriter book;
    book.add("xl/sharedStrings.xml", "<sst" + begin + "<si><t>a</t></si><si/><si><t>b</t></si></sst>")
        .add("xl/worksheets/sheet1.xml", "<worksheet" + begin + std::string(rows) + "</worksheet>");
    support::replaceFile(file, book.finish());
    return czytaj(file, 1, place);
}

TEST(Workbook, SelfTest) { EXPECT_EQ(orve_xlsx_core_selftest(), 0); }

TEST(Workbook, IsReadByAnotherProgram) {
    const support::TemporaryFolder folder;
    const auto file = folder.path() / "a.xlsx";
    zapisz(file, {{"Ścianka & <san.> 90\"", " a\tb\n", "\1'\uFFFE", std::string(1, '\xb3')},
                  {24, -3, 3.75, 24.0, 1e-5, 1e16, std::nan("")},
                  {},
                  {true, false, {}, "", "24"}});
    EXPECT_EQ(foundByOpenpyxl(file),
              "['ORVE'] [['Ścianka & <san.> 90\"', ' a\\tb\\n', \"'\", '\uFFFD', None, None, None], "
              "[24, -3, 3.75, 24.0, 1e-05, 1e+16, 'nan'], [None, None, None, None, None, None, None], "
              "['TAK', 'NIE', None, '', '24', None, None]]\n");

    const std::pair<std::string_view, std::string_view> names[] = {
        {"wg: Warstwa [m/s]?", "wg_ Warstwa _m_s__"},
        {"'O'Brien & <syn>'", "O'Brien & <syn>"},
        {"Zestawienie ścian, okien i drzwi parteru", "Zestawienie ścian, okien i drzw"},
        {"''", "ORVE"}};
    for (const auto& [wanted, given] : names) {
        zapisz(file, {}, wanted);
        EXPECT_EQ(arkusze(file), Texts{std::string(given)});
    }
    EXPECT_EQ(foundByOpenpyxl(file), "['ORVE'] []\n");
    zapisz(file, std::vector<Row>(5000, {"Ściana", 24}));  // goes into the archive in several pieces
    EXPECT_EQ(support::pythonPrints(
                  "import sys, openpyxl; print(openpyxl.load_workbook(sys.argv[1]).active.dimensions)", file),
              "A1:B5000\n");
    EXPECT_THROW(zapisz(folder.path() / "missing" / "a.xlsx", {}), support::OSError);
}

TEST(Workbook, OfAnotherProgramIsRead) {
    EXPECT_EQ(czytaj(kFiles / "openpyxl.xlsx"), (std::vector<Texts>{{"Nazwa", "Kolor", "Grubość"},
                                                                    {"A-ŚCIANY & okna", "1", "0.35", "", ""},
                                                                    {},
                                                                    {"", "", "1"},
                                                                    {"", "46024"}}));
    EXPECT_EQ(arkusze(kFiles / "openpyxl.xlsx"), (Texts{"Warstwy & opisy", "Druga"}));
    EXPECT_EQ(czytaj(kFiles / "openpyxl.xlsx", 2), (std::vector<Texts>{{"", "x"}}));
    EXPECT_EQ(
        czytaj(kFiles / "libreoffice.xlsx"),
        (std::vector<Texts>{{"Nazwa", "Kolor"}, {"A-SCIANY nosne", "", "", "0.5", ""}, {"Nazwa", " odstep ", "ab"}}));
}

TEST(Workbook, CellsGoWhereTheyBelong) {
    struct Case {
        std::string_view xml;
        std::vector<Texts> kept, byAddress;
    };
    const Case cases[] = {
        {"<row><c r='C1'><v>1</v></c><c r='A1'><v>2</v></c></row>", {{"", "", "1", "2"}}, {{"2", "", "1"}}},
        {"<row><c r='A1'><v>1</v></c><c r='A1'><v>2</v></c><c><v>3</v></c></row>", {{"1", "2", "3"}}, {{"2"}}},
        {"<row r='1'/><row r='5'><c><v>1</v></c></row>", {{}, {"1"}}, {}},
        {"<row><c r='A1' t='s'><v> 2 </v></c><c r='B1' t='s'><v>3</v></c><c r='C1' t='s'><v>-1</v></c>"
         "<c r='D1' t='s'><v/></c><c r='E1' t='s'><v>1.0</v></c><c r='F1' t='s'/></row>",
         {{"b", "", "", "", "", ""}},
         {{"b", "", "", "", "", ""}}},
        {"<row><c r='A1' t='inlineStr'><is><r><t>a</t></r><r><t> b</t></r></is></c>"
         "<c r='B1'><f>1</f><v> 1<!-- -->E-3 </v><v>2</v></c><x:c xmlns:x='urn:other' r='C1'><v>3</v></x:c></row>",
         {{"a b", " 1E-3 "}},
         {{"a b", " 1E-3 "}}}};
    for (const auto& [xml, kept, byAddress] : cases) {
        EXPECT_EQ(read(xml), kept) << xml;
        EXPECT_EQ(read(xml, Place::kAddress), byAddress) << xml;
        EXPECT_EQ(read(xml, Place::kAddress, "http://purl.oclc.org/ooxml/spreadsheetml/main"), byAddress) << xml;
    }
}

TEST(Workbook, ThatWouldFillTheMemoryIsRefused) {
    std::string wide;
    for (int i = 0; i < 20'000; ++i) wide += "<row><c r='XFD1'/></row>";
    EXPECT_THROW(read(wide), support::ValueError);
    EXPECT_THROW(read("<row><c r='XFE1'/></row>"), support::ValueError);
    EXPECT_THROW(read("<row><c r='ZZZZZZZZZZZZZZZZZZ1'/></row>"), support::ValueError);
}

}  // namespace
}  // namespace orve_xlsx_core
