#include "orve_raster_core.h"

#include <fstream>

#include "host/file.h"
#include "host/test_drawing.h"
#include "support/test_python.h"

extern "C" int orve_raster_core_selftest();

namespace orve_raster_core {
namespace {

using namespace std::string_literals;

struct Rasters : host::test::Drawing {
    // The beginning of a picture of 640 by 480 pixels is all that a drawing reads of it.
    Image image(std::string_view klucz) const {
        const auto path = home.path() / "mapa.png";
        std::ofstream(path, std::ios::binary) << "\x89PNG\r\n\x1a\n\0\0\0\x0dIHDR\0\0\x02\x80\0\0\x01\xe0"s;
        return {.sciezka = path, .geo = {{7500000, 5800000}, {400, 3}, {-3, 300}}, .klucz = klucz};
    }
    static std::size_t images() {
        std::size_t count = 0;
        for (const auto& entity : host::gcdbWorkingDatabase()->getCurrentSpace(host::GcDb::kForRead)->entities())
            count += entity->isA() == "GcDbRasterImage";
        return count;
    }
};

TEST_F(Rasters, lieWhereTheirEdgesPutThemAndOneKeyHoldsOne) {
    EXPECT_FALSE(ma_raster());
    for (const auto* klucz : {"A", "B", "B"}) {
        auto wanted = image(klucz);
        wanted.przezroczystosc = true;
        const auto [ok, powod] = osadz(wanted, [](auto warning) { ADD_FAILURE() << warning; });
        EXPECT_TRUE(ok) << powod;
    }
    EXPECT_TRUE(ma_raster());
    host::saveDrawing(home.path() / "a.dxf");
    EXPECT_EQ(support::pythonPrints(R"(
import sys, ezdxf
drawing = ezdxf.readfile(sys.argv[1])
audit = drawing.audit()
print(audit.errors, audit.fixes)
for image in drawing.modelspace():
    at = [(round(corner.x), round(corner.y)) for corner in image.boundary_path_wcs()]
    print(image.dxf.flags, min(at), max(at))
)",
                                    home.path() / "a.dxf"),
              "[] []\n"
              "11 (7499997, 5800300) (7500400, 5800003)\n"
              "11 (7499997, 5800300) (7500400, 5800003)\n");
}

TEST_F(Rasters, areSeenInOpenedDrawingsWhereObjectsGetTheirClassBack) {
    ASSERT_TRUE(osadz(image("A")).ok);
    for (const auto& [build, several] : {std::pair(std::optional(260827), true), {260826, false}, {{}, false}})
        for (const bool opened : {false, true}) {
            host::test::setBuild(build);
            host::test::treatAsOpened(opened);
            EXPECT_EQ(multi_raster_ok(), several);
            EXPECT_EQ(ma_raster(), several || !opened);
        }
}

TEST_F(Rasters, leaveNothingBehindWhenTheyCannotBePlaced) {
    auto missing = image("A");
    missing.sciezka = "/nie-ma.png";
    EXPECT_EQ(osadz(missing).powod, "nie udalo sie wczytac obrazu");
    EXPECT_EQ(images(), 0);

    host::test::fail("setAt", {.nth = 1});
    EXPECT_EQ(osadz(image("A")).powod, "nie udalo sie zarejestrowac obrazu (status=eFailed)");
    EXPECT_EQ(images(), 0);

    host::test::fail("getBlockTable", {.nth = 1});
    EXPECT_THROW(ma_raster(), host::HostError);  // "none" could cost the user the only image
    host::test::fail("getBlockTable", {.nth = 1});
    EXPECT_THROW(osadz(image("A")), host::HostError);
    EXPECT_EQ(images(), 0);

    host::test::setBuild(260826);
    host::test::treatAsOpened(true);
    EXPECT_EQ(osadz(image("A")).powod, "slownik obrazow niedostepny (status=eOk)");
    EXPECT_EQ(images(), 0);
}

TEST_F(Rasters, selfTestPassesWithAndWithoutHost) {
    for (const auto& [present, expected] : {std::pair(true, "orve_raster_core selftest: 3 OK / 0 FAIL\n"),
                                            {false, "orve_raster_core selftest: 7 OK / 0 FAIL\n"}}) {
        host::test::reset();
        host::test::setHostPresent(present);
        testing::internal::CaptureStdout();
        orve_raster_core_selftest();
        EXPECT_EQ(testing::internal::GetCapturedStdout(), expected);
    }
    host::test::setHostPresent(true);
}

}  // namespace
}  // namespace orve_raster_core
