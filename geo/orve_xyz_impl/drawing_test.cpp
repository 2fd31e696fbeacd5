#include "drawing.h"

#include <gtest/gtest.h>

#include "host/testing.h"
#include "support/clock.h"

namespace orve_xyz_impl {
namespace {

TEST(Drawing, LabelsHaveHeightsThatPeopleUse) {
    const std::pair<double, double> cases[] = {
        {0, 2.5},   {-3, 2.5},    {0.0001, 0.1}, {1.207, 1.2}, {1.1, 1.2}, {0.15, 0.1}, {1.75, 1.5},  {8.75, 7.5},
        {100, 100}, {100.5, 100}, {105, 100},    {115, 120},   {125, 120}, {135, 140},  {1234, 1230},
    };
    for (const auto& [wanted, even] : cases) EXPECT_EQ(rowna_wysokosc(wanted), even) << wanted;
}

TEST(Drawing, LabelsGrowWithTheExtentOfThePoints) {
    const auto heightOf = [](double width, double height) {
        return labelHeight({{.a = 100}, {.a = 100 + width, .b = height}, {.a = 100}});
    };
    EXPECT_EQ(heightOf(0, 0), 2.5);
    EXPECT_EQ(heightOf(60.35, 20), 1.2);
    EXPECT_EQ(heightOf(-400, 10000), 200);
}

TEST(Drawing, GroupsAreNamedAfterDayAndFile) {
    host::test::reset();
    support::holdClock(std::chrono::sys_days(std::chrono::year(2025) / 3 / 4) + std::chrono::hours(12));
    auto groups = host::gcdbWorkingDatabase()->getGroupDictionary(host::GcDb::kForWrite);
    const auto taken = [&](std::string_view path) {
        auto nazwa = nazwa_grupy(**groups, path);
        auto group = host::GcDbGroup::make("", true);
        EXPECT_TRUE(groups->setAt(nazwa, *group));
        return nazwa;
    };
    const std::string day = "PIKIETY_2025-03-04_";
    const std::pair<std::string_view, std::string_view> cases[] = {
        {R"(C:\Dane\Pomiar działki 12.csv)", "Pomiar_dzia_ki_12"},
        {"/home/jan/Pomiar działki 12.txt", "Pomiar_dzia_ki_12_2"},
        {"Pomiar działki 12.xlsx", "Pomiar_dzia_ki_12_3"},
        {"ąę.txt", "IMPORT"},
        {"__x__.csv", "x"},
        {"b.tar.gz", "b_tar"},
        {".csv", "csv"},
        {"C:y.csv", "y"},
        {"123456789012345678901234567890123456789_abc.txt", "123456789012345678901234567890123456789_"},
    };
    for (const auto& [path, name] : cases) EXPECT_EQ(taken(path), day + std::string(name));
    for (int i = 4; i < 100; ++i) taken("Pomiar działki 12.csv");
    EXPECT_EQ(taken("Pomiar działki 12.csv"), day + "Pomiar_dzia_ki_12_" + support::localTime("%H%M%S"));
    support::holdClock({});
}

}  // namespace
}  // namespace orve_xyz_impl
