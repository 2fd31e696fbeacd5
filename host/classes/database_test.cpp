#include "host/database.h"

#include "host/classes/opening.h"
#include "host/dictionary.h"
#include "host/test_drawing.h"

namespace host {
namespace {

struct Definitions : test::Drawing {
    int made = 0;

    GcDbObjectId define(std::vector<Object> entities, GcGePoint3d origin = {}) {
        auto block = GcDbBlockTableRecord::make();
        block->setName("*U" + std::to_string(++made));
        block->setOrigin(origin);
        EXPECT_EQ(gcdbWorkingDatabase()->getBlockTable(GcDb::kForWrite)->add(*block), Gcad::eOk);
        for (auto& entity : entities) EXPECT_TRUE(block->appendGcDbEntity(*makeNew<GcDbEntity>(std::move(entity))));
        return block->objectId();
    }
    static bool same(GcDbObjectId a, GcDbObjectId b) {
        const auto one = openAs<GcDbBlockTableRecord>(a, GcDb::kForRead, Asked::kByName),
                   other = openAs<GcDbBlockTableRecord>(b, GcDb::kForRead, Asked::kByName);
        return sameContent(*one.value, *other.value, 0.005);
    }
};

Object line(GcGePoint3d from, GcGePoint3d to) { return newEntity("LINE", {{100, "AcDbLine"}, {10, from}, {11, to}}); }
Object circle(double radius, double normal = 1) {
    return newEntity("CIRCLE",
                     {{100, "AcDbCircle"}, {10, GcGePoint3d{}}, {40, radius}, {210, GcGePoint3d{0, 0, normal}}});
}
Object bow(double bulge) {
    return newEntity("LWPOLYLINE", {{90, 2}, {10, GcGePoint2d{}}, {42, bulge}, {10, GcGePoint2d{1000, 0}}});
}
Object leader(double arrow, const char* text = "2A") {
    auto leader = newEntity("LEADER", {{10, GcGePoint3d{}}, {10, GcGePoint3d{5, 5, 0}}, {340, text}});
    leader.xdata = {{"ACAD", {{1000, "DSTYLE"}, {1070, 41}, {1040, arrow}}}};
    return leader;
}
Object picture(double pixel) {
    return newEntity("IMAGE", {{10, GcGePoint3d{}}, {11, GcGePoint3d{pixel, 0, 0}}, {12, GcGePoint3d{0, pixel, 0}}});
}
Object text(const char* shown, double widthFactor = 1) {
    return newEntity("TEXT", {{10, GcGePoint3d{}}, {40, 2.5}, {1, shown}, {41, widthFactor}});
}
Object hatch(GcGePoint2d corner, const char* source) {
    return newEntity("HATCH", {{10, GcGePoint3d{}}, {10, corner}, {10, GcGePoint2d{5, 0}}, {330, source}});
}
Object tiles(double left, double start) {
    const std::vector<resbuf> edge{{72, 3}, {10, GcGePoint2d{left, 0}}, {11, GcGePoint2d{2, 1}}};  // an ellipse
    return newEntity("HATCH", {{10, GcGePoint3d{}}, edge[0], edge[1], edge[2], {43, start}, {44, 0.0}});
}
Object path(double left) {
    auto path = newEntity("POLYLINE", {{10, GcGePoint3d{}}, {70, 8}});
    path.parts = {newEntity("VERTEX", {{10, GcGePoint3d{left, 0, 0}}}), newEntity("SEQEND", {})};
    return path;
}

TEST_F(Definitions, AreTheSameWhenNobodySeesADifference) {
    struct Pair {
        const char* what;
        Object one, other;
        bool same;
    };
    for (auto& [what, one, other, expected] : {
             Pair{"noise", line({}, {59.5, 0, 0}), line({}, {59.504, 0, 0}), true},
             {"another length", line({}, {59.5, 0, 0}), line({}, {59.51, 0, 0}), false},
             {"mirrored", line({}, {3, 4, 0}), line({0, 4, 0}, {3, 0, 0}), false},
             {"noise of a radius", circle(20), circle(20.004), true},
             {"seen from below", circle(20), circle(20, -1), false},
             {"another bow, by 2 units", bow(0.1), bow(0.104), false},
             {"a larger picture", picture(0.01), picture(0.012), false},
             {"each in its own outline", hatch({1, 2}, "2A"), hatch({1, 2.004}, "2B"), true},
             {"another corner", hatch({1, 2}, "2A"), hatch({1, 2.1}, "2A"), false},
             {"another text", text("12"), text("21"), false},
             {"a narrower text", text("12"), text("12", 0.996), false},
             {"a larger arrow", leader(2.5), leader(3.5), false},
             {"each with its own text", leader(2.5, "2A"), leader(2.5, "2B"), true},
         }) {
        EXPECT_EQ(same(define({one}), define({other})), expected) << what;
        EXPECT_EQ(same(define({other}), define({one})), expected) << what;
    }
    const std::vector shape{line({}, {3, 4, 0}), circle(2)};
    const std::vector moved{line({100, 0, 0}, {103, 4, 0})};
    EXPECT_TRUE(same(define({shape[0]}), define(moved, {100, 0, 0})));
    EXPECT_FALSE(same(define({shape[0]}), define(moved)));
    EXPECT_FALSE(same(define(shape), define({shape[0]})));
    EXPECT_TRUE(same(define({tiles(0, 0)}), define({tiles(100, 100)}, {100, 0, 0})));
    EXPECT_FALSE(same(define({tiles(0, 0)}), define({tiles(100, 0)}, {100, 0, 0})));
    EXPECT_TRUE(same(define({path(0)}), define({path(100)}, {100, 0, 0})));
    EXPECT_FALSE(same(define({path(0)}), define({path(0)}, {100, 0, 0})));
}

TEST_F(Definitions, DifferWhenOneHidesWhatTheOtherShows) {
    const auto a = define({text("under"), text("over")}), b = define({text("under"), text("over")});
    ASSERT_TRUE(same(a, b));
    {
        auto block = openAs<GcDbBlockTableRecord>(b, GcDb::kForWrite, Asked::kByName);
        block->createExtensionDictionary();
        auto dictionary = gcdbOpenObject(block->extensionDictionary(), GcDb::kForWrite);
        auto order = GcDbSortentsTable::make();
        order->setBlockId(b);
        ASSERT_TRUE(dictionary->cast<GcDbDictionary>()->setAt("ACAD_SORTENTS", *order));
        order->moveToTop(std::vector{(*block->entities().begin())->objectId()});
    }
    EXPECT_FALSE(same(a, b));

    const auto reference = [] {
        return newEntity("INSERT", {{100, "AcDbBlockReference"}, {2, "*U1"}, {10, GcGePoint3d{}}});
    };
    const auto whole = define({reference()}), clipped = define({reference()});
    ASSERT_TRUE(same(whole, clipped));
    auto block = openAs<GcDbBlockTableRecord>(clipped, GcDb::kForRead, Asked::kByName);
    for (auto& entity : block->entities(GcDb::kForWrite)) entity->createExtensionDictionary();
    EXPECT_FALSE(same(whole, clipped));
}

}  // namespace
}  // namespace host
