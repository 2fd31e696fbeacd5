#include <gtest/gtest.h>

#include "host/database.h"
#include "host/testing.h"
#include "support/file.h"
#include "support/zip.h"

extern "C" void orve_xyz_impl_load();

namespace orve_xyz_impl {
namespace {

// The drawing refuses something, or breaks down: what is in it stays, and the user is told.
TEST(Import, TellsWhatTheDrawingDidNotTake) {
    const support::TemporaryFolder folder;
    const auto file = folder.path() / "a.txt";
    support::replaceFile(file, "A 1 2 3\nB 4 5 6\nC 7 8 9\n");
    struct Case {
        std::string_view call;
        host::test::Fault fault;
        std::string said;
        int entities;
    };
    const Case cases[] = {
        {"appendGcDbEntity", {.nth = 3}, "Wstawiono 2 punktów", 5},
        {"appendGcDbEntity", {}, "nie udało się zgrupować punktów (brak encji)", 0},
        {"appendGcDbEntity", {.nth = 4, .throws = true}, "\n[IMPORTXYZ BŁĄD] HostError: ", 3},
        {"gcedSetVar", {.throws = true}, "Punkty i opisy w grupie", 6},
        {"setXData", {.throws = true}, "Punkty i opisy w grupie", 6},
        {"getGroupDictionary", {}, "(nie mogę otworzyć słownika grup)", 6},
        {"setAt", {}, "(setAt: eFailed)", 6},
        {"append", {}, "(eFailed)", 6},
        {"append", {.throws = true}, "grupowanie pominięte (HostError: ", 6},
    };
    for (const auto& [call, fault, said, entities] : cases) {
        host::test::reset();
        orve_xyz_impl_load();
        host::test::fail(call, fault);
        const auto printed = host::test::run("ORVE_XYZ " + file.string());
        EXPECT_NE(printed.find(said), printed.npos) << call << printed;
        EXPECT_EQ(host::test::openObjects(), 0) << call;
        EXPECT_EQ(host::test::drawOrder(host::gcdbWorkingDatabase()->currentSpaceId()).size(), entities) << call;
    }
}

TEST(Import, LabelsAreThoseThatTheWorkbookShows) {
    const support::TemporaryFolder folder;
    const auto file = folder.path() / "a.xlsx";
    support::replaceFile(file, support::ZipWriter()
                                   .add("xl/worksheets/sheet1.xml",
                                        R"(<worksheet xmlns="http://schemas.openxmlformats.org/spreadsheetml/2006/main">
        <sheetData><row><c r="A1"><v>1.1000000000000001</v></c><c r="B1"><v>5800010</v></c><c r="C1"><v>6500010</v></c>
        </row></sheetData></worksheet>)")
                                   .finish());
    host::test::reset();
    orve_xyz_impl_load();
    const auto printed = host::test::run("ORVE_XYZ " + file.string() + "\nLIST ALL\n\n");
    EXPECT_NE(printed.find("\"1.1\""), printed.npos) << printed;
}

}  // namespace
}  // namespace orve_xyz_impl
