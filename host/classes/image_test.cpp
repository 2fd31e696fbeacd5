#include "host/image.h"

#include <gtest/gtest.h>

#include <fstream>

#include "host/database.h"
#include "host/dictionary.h"
#include "host/file.h"
#include "host/test_drawing.h"
#include "support/test_python.h"

namespace host {
namespace {

using namespace std::string_literals;

// The beginnings of pictures of 640 by 480 pixels.
const auto kPng = "\x89PNG\r\n\x1a\n\0\0\0\x0dIHDR\0\0\x02\x80\0\0\x01\xe0"s;

struct Images : test::Drawing {
    std::string picture(std::string_view bytes) const {
        const auto path = home.path() / "mapa.png";
        std::ofstream(path, std::ios::binary) << bytes;
        return path;
    }
};

TEST_F(Images, takeTheirSizeFromTheContentOfTheFile) {
    struct Case {
        std::string_view what;
        std::string bytes;
        Gcad::ErrorStatus status = Gcad::eOk;
    };
    for (auto& [what, bytes, status] : {
             Case{"PNG", kPng},
             Case{"JPEG, the size behind another segment",
                  "\xff\xd8\xff\xe0\0\x04\1\2\xff\xc2\0\x11\x08\x01\xe0\x02\x80\x03"s},
             Case{"TIFF, low bytes first", "II*\0\x08\0\0\0\2\0\0\1\3\0\1\0\0\0\x80\2\0\0\1\1\4\0\1\0\0\0\xe0\1\0\0"s},
             Case{"TIFF, high bytes first",
                  "MM\0*\0\0\0\x08\0\2\1\0\0\3\0\0\0\1\x02\x80\0\0\1\1\0\4\0\0\0\1\0\0\1\xe0"s},
             Case{"a page that says sorry", "<html>404</html>", Gcad::eBadValue},
             Case{"nothing", "", Gcad::eBadValue},
             Case{"cut short", kPng.substr(0, 18), Gcad::eBadValue},
         }) {
        auto definition = GcDbRasterImageDef::make();
        definition->setSourceFileName(picture(bytes));
        EXPECT_EQ(definition->load(), status) << what;
        EXPECT_EQ(definition->isLoaded(), status == Gcad::eOk) << what;
    }
    auto missing = GcDbRasterImageDef::make();
    missing->setSourceFileName("/nowhere.png");
    EXPECT_EQ(missing->load(), Gcad::eNotFound);
}

TEST_F(Images, lieWhereOtherProgramsSeeThem) {
    {
        auto definition = GcDbRasterImageDef::make();
        definition->setSourceFileName(picture(kPng));
        ASSERT_EQ(definition->load(), Gcad::eOk);
        auto images = gcdbOpenObject(GcDbRasterImageDef::imageDictionary(gcdbWorkingDatabase()), GcDb::kForWrite);
        ASSERT_TRUE(images->cast<GcDbDictionary>()->setAt("Mapa", *definition));

        auto image = GcDbRasterImage::make();
        ASSERT_TRUE(gcdbWorkingDatabase()->getCurrentSpace(GcDb::kForWrite)->appendGcDbEntity(*image));
        EXPECT_EQ(image->setImageDefId(image->objectId()), Gcad::eNotFound);
        EXPECT_EQ(image->setImageDefId(definition->objectId()), Gcad::eOk);
        // A quarter turn: the bottom edge runs north, the left one west.
        EXPECT_EQ(image->setOrientation({7500000, 5800000, 0}, {0, 640, 0}, {-480, 0, 0}), Gcad::eOk);
        EXPECT_EQ(image->setDisplayOpt(GcDbRasterImage::kShow, true), Gcad::eOk);
        EXPECT_EQ(image->setImageTransparency(true), Gcad::eOk);
        EXPECT_EQ(image->getGeomExtents()->minPoint(), (GcGePoint3d{7499520, 5800000, 0}));
    }
    const auto file = home.path() / "a.dxf";
    saveDrawing(file);
    EXPECT_EQ(support::pythonPrints(R"(
import sys, ezdxf
drawing = ezdxf.readfile(sys.argv[1])
audit = drawing.audit()
image = drawing.modelspace()[0]
print(audit.errors, audit.fixes, image.dxf.flags, image.image_def.dxf.filename.split("/")[-1])
print([(int(corner.x), int(corner.y)) for corner in image.boundary_path_wcs()][:4])
)",
                                    file),
              "[] [] 11 mapa.png\n"
              "[(7499520, 5800000), (7499520, 5800640), (7500000, 5800640), (7500000, 5800000)]\n");
}

}  // namespace
}  // namespace host
