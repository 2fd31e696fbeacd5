#include "orve_dxf_core.h"

#include <gtest/gtest.h>

#include <numbers>

#include "host/database.h"
#include "host/testing.h"

extern "C" int orve_dxf_core_selftest();

namespace orve_dxf_core {
namespace {

TEST(GroupLists, SelfTest) {
    testing::internal::CaptureStdout();
    EXPECT_EQ(orve_dxf_core_selftest(), 0);
    EXPECT_EQ(testing::internal::GetCapturedStdout(), "orve_dxf_core selftest: 13 OK / 0 FAIL\n");
}

TEST(GroupLists, AreaIsRightInTheNationalGrid) {
    const GcGePoint2d at = {7450123.45, 5640123.45};
    const std::array<GcGePoint2d, 4> square = {{at, {at.x + 0.5, at.y}, {at.x + 0.5, at.y + 0.5}, {at.x, at.y + 0.5}}};
    EXPECT_NEAR(pole(square), 0.25, 1e-6);
}

TEST(GroupLists, SayWhatAnEntityIs) {
    host::test::reset();
    const auto drawn = [](auto entity) {
        EXPECT_TRUE(host::gcdbWorkingDatabase()->getCurrentSpace(host::GcDb::kForWrite)->appendGcDbEntity(*entity));
        return ename_z_encji(*entity);
    };
    const auto circle = drawn(host::GcDbCircle::make({1, 2, 0}, {0, 0, 1}, 5));
    const auto arc = drawn(host::GcDbArc::make({1, 2, 0}, 5, 0, std::numbers::pi / 2));
    auto outline = host::GcDbPolyline::make();
    for (int i = 0; i < 3; ++i) outline->addVertexAt(i, {i * 1.0, i * i * 1.0});
    outline->setClosed(true);
    const auto polyline = drawn(std::move(outline));

    EXPECT_EQ(czytaj(circle).typ, "CIRCLE");
    EXPECT_EQ(czytaj(arc).dane, (std::map<int, double>{{G_40, 5}, {G_KAT1, 0}, {G_KAT2, 90}}));
    EXPECT_EQ(czytaj(polyline).dane, (std::map<int, double>{{G_FLAGI, 1}, {G_NWIERZ, 3}}));
    EXPECT_EQ(zamknieta(circle), true);
    EXPECT_EQ(zamknieta(arc), std::nullopt);
    EXPECT_EQ(zamknieta(polyline), true);

    EXPECT_EQ(ename_z_uchwytu("no handle"), std::nullopt);
    host::test::fail("gcdbEntGet", {.throws = true});
    EXPECT_EQ(czytaj(circle).typ, "");
    host::test::setHostPresent(false);
    EXPECT_EQ(zamknieta(circle), std::nullopt);
    host::test::reset();
}

}  // namespace
}  // namespace orve_dxf_core
