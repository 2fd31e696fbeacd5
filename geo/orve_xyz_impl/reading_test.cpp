#include "reading.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include <array>

#include "support/file.h"
#include "support/text.h"
#include "support/zip.h"

namespace orve_xyz_impl {
namespace {

TEST(Reading, WorkbookKeepsColumnsButTheMargin) {
    const support::TemporaryFolder folder;
    const auto file = folder.path() / "list.csv";  // the content counts
    support::replaceFile(file, support::ZipWriter()
                                   .add("xl/worksheets/sheet1.xml",
                                        R"(<worksheet xmlns="http://schemas.openxmlformats.org/spreadsheetml/2006/main">
        <sheetData><row><c r="A1"><v>5</v></c></row><row><c r="B2"><v>101</v></c><c r="D2"><v>5789456.1969999997</v></c></row>
        <row/><row><c r="D4"><v>2</v></c><c r="E4"/></row></sheetData></worksheet>)")
                                   .finish());
    const auto list = wczytaj(file);
    ASSERT_TRUE(list && list->typ == Kind::kWorkbook);
    std::string rows;
    for (const auto& row : list->wiersze) rows += support::join(row, "|") + "\n";
    EXPECT_EQ(rows, "5\n101||5789456.1969999997\n||2|\n");
}

TEST(Reading, TakesAllThatComesFromAPipe) {
    std::array<int, 2> pipe = {};
    ASSERT_EQ(::pipe(pipe.data()), 0);
    ASSERT_EQ(::write(pipe[1], "1;2\n3;4\n", 8), 8);
    ::close(pipe[1]);
    const auto list = wczytaj("/dev/fd/" + std::to_string(pipe[0]));
    ::close(pipe[0]);
    ASSERT_TRUE(list);
    EXPECT_EQ(list->wiersze, (std::vector<Row>{{"1", "2"}, {"3", "4"}}));
}

}  // namespace
}  // namespace orve_xyz_impl
