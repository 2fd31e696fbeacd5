#include <random>

#include "host/file.h"
#include "host/test_drawing.h"
#include "support/test_python.h"

extern "C" void orve_anonblock_impl_load();

namespace {

using namespace host;

struct AnonymousBlocks : test::Drawing {
    int made = 0;

    AnonymousBlocks() {
        [[maybe_unused]] static const bool loaded = (orve_anonblock_impl_load(), true);
        test::reset();
    }

    GcDbObjectId define(const std::vector<GcDbEntity*>& content, GcGePoint3d origin = {}) {
        auto block = GcDbBlockTableRecord::make();
        block->setName("*U" + std::to_string(++made));
        block->setOrigin(origin);
        EXPECT_EQ(gcdbWorkingDatabase()->getBlockTable(GcDb::kForWrite)->add(*block), Gcad::eOk);
        for (auto* entity : content) EXPECT_TRUE(block->appendGcDbEntity(*entity));
        return block->objectId();
    }
    std::string saved(const char* name) {
        const auto file = home.path() / name;
        saveDrawing(file);
        return file;
    }
};

constexpr auto kPicture = R"(
import sys, ezdxf
from ezdxf.disassemble import recursive_decompose
drawing = ezdxf.readfile(sys.argv[1])
for entity in recursive_decompose(drawing.modelspace()):
    dxf = entity.dxf
    ends = (dxf.start, dxf.end) if entity.dxftype() == "LINE" else (dxf.insert, dxf.text, round(dxf.rotation, 6))
    print([end.round(6) if hasattr(end, "round") else end for end in ends])
)";
constexpr auto kNames = R"(
import sys, ezdxf
drawing = ezdxf.readfile(sys.argv[1])
shown = {reference.dxf.name for reference in drawing.modelspace().query("INSERT")}
print(len(shown), [name for name in shown if name[0] == "*" or name not in drawing.blocks], drawing.audit().errors)
)";

// Flags that point four ways, with one of three numbers, at their base point or a centimetre beside it. That point lies
// at the origin or out on the map: 24 pictures. Each of them comes in two kinds: every other flag has a block of its
// own.
TEST_F(AnonymousBlocks, KeepTheirPictureWhateverTheyBecome) {
    std::mt19937 random(1);
    const auto any = [&](int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); };
    for (int i = 0; i < 600; ++i) {
        const GcGePoint3d base = any(2) ? GcGePoint3d{7501200.0 + i, 5789400, 0} : GcGePoint3d{};
        const GcGePoint3d foot{base.x + 0.01 * any(2), base.y, 0};
        const double right = any(2) ? 3 : -3, up = any(2) ? 4 : -4;
        const auto flag = GcDbLine::make(foot, {foot.x + right, foot.y + up, 0});
        const auto number = GcDbText::make(foot, std::array{"12", "21", "11"}.at(static_cast<std::size_t>(any(3))));
        const auto symbol = i % 2 ? define({&*GcDbBlockReference::make(base, define({&*flag}, base)), &*number}, base)
                                  : define({&*flag, &*number}, base);
        auto reference = GcDbBlockReference::make({7501200.0 + i, 5789400.0 + any(100), 0}, symbol);
        reference->setRotation(any(7));
        draw(std::move(reference));
    }
    const auto before = saved("before.dxf");
    const auto told = test::run("ORVE_ANONIM\n\n\n");
    EXPECT_NE(told.find("definicji: 600. Rozpoznanych kształtów: 48."), told.npos) << told;
    const auto after = saved("after.dxf");

    const auto picture = support::pythonPrints(kPicture, before);
    EXPECT_EQ(support::lines(picture).size(), 1200) << picture;
    EXPECT_EQ(support::pythonPrints(kPicture, after), picture);
    EXPECT_EQ(support::pythonPrints(kNames, after), "48 [] []\n");
}

TEST_F(AnonymousBlocks, WhatTheDrawingRefusesStaysAsItWas) {
    for (int i = 0; i < 3; ++i) draw(GcDbBlockReference::make({}, define({&*GcDbLine::make({}, {3, 4, 0})})));
    const auto shown = [] { return test::run("LIST ALL\n"); };
    const auto before = shown();
    EXPECT_NE(test::run("ORVE_ANONIM\n\n" + std::string(300, 'x') + "\n").find("wstawień z nazwą 0"),
              std::string::npos);
    test::lockDrawing(true);
    EXPECT_NE(test::run("ORVE_ANONIM\n\n\n").find("nie udało się nadać nazwy SYMBOL_01"), std::string::npos);
    test::lockDrawing(false);
    EXPECT_EQ(shown(), before);

    test::fail("gcdbEntMod", {.nth = 1, .throws = true});
    EXPECT_NE(test::run("ORVE_ANONIM\n\n\n").find("wstawień z nazwą 2"), std::string::npos);
    test::fail("getBlockTable", {.throws = true});
    EXPECT_NE(test::run("ORVE_ANONIM\n\n\n").find("[ORVE_ANONIM BŁĄD] HostError: "), std::string::npos);
}

}  // namespace
