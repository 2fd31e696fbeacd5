#include "orve_downcast_core.h"

#include <gtest/gtest.h>

#include "host/commands.h"
#include "host/database.h"
#include "host/dictionary.h"
#include "host/file.h"
#include "host/test_drawing.h"
#include "orve_boot.h"
#include "support/file.h"
#include "support/format.h"
#include "support/text.h"

extern "C" int orve_downcast_core_selftest();

namespace orve_downcast_core {
namespace {

using namespace host;

struct Downcast : test::Drawing {
    std::filesystem::path file = home.path() / "drawing.dxf";

    static std::string selftest() {
        testing::internal::CaptureStdout();
        EXPECT_EQ(orve_downcast_core_selftest(), 0);
        return testing::internal::GetCapturedStdout();
    }
    std::string log() const {
        return exists(orve_boot::bledy_path()) ? support::readFile(orve_boot::bledy_path()) : "";
    }
};

TEST_F(Downcast, SelfTest) {
    EXPECT_EQ(selftest(), "orve_downcast_core selftest: 42 OK / 0 FAIL\n");
    test::setHostPresent(false);
    EXPECT_EQ(selftest(), "orve_downcast_core selftest: 58 OK / 0 FAIL\n");
    test::setHostPresent(true);
}

Open<GcDbEntity> polyline(std::initializer_list<GcGePoint2d> vertices, bool closed) {
    auto made = GcDbPolyline::make();
    for (const auto& vertex : vertices) made->addVertexAt(made->numVerts(), vertex);
    made->setClosed(closed);
    return made;
}

// What the module tells of every entity of the drawing.
std::vector<std::string> measures() {
    std::vector<std::string> all;
    for (const auto& entity : gcdbWorkingDatabase()->getCurrentSpace(GcDb::kForRead)->entities()) {
        std::string line;
        const auto add = [&](const std::vector<GcGePoint2d>& points) {
            for (const auto& [x, y] : points) line += support::fill(" %g,%g", x, y);
        };
        if (const auto curve = geom(*entity)) {
            line = support::fill("%s %.3f mid %g,%g %.3f", curve->typ, curve->len, curve->mid->x, curve->mid->y,
                                 curve->kat);
            add(curve->verts);
            EXPECT_EQ(curve->area, curve->closed ? powierzchnia(*entity) : std::nullopt);
        }
        if (const auto area = powierzchnia(*entity)) line += support::fill(" area %.3f", *area);
        if (const auto outline = obrys(*entity)) {
            line += support::fill(" %s of %d", outline->closed ? "closed" : "open", outline->points.size());
            add({outline->points.front(), outline->points.back()});
        }
        if (const auto typed = as_typed(*entity); typed && line.empty()) line = typed->className();
        all.push_back(line);
    }
    return all;
}

void measureTwice() {
    measures();
    measures();
}

TEST_F(Downcast, CurvesMeasureTheSameWhenTheyComeFromAFile) {
    draw(GcDbLine::make({0, 0, 0}, {3, 4, 12}));
    draw(GcDbCircle::make({10, 10, 0}, {0, 0, 1}, 5));
    draw(polyline({{0, 0}, {10, 0}, {10, 10}}, false));
    draw(polyline({{0, 0}, {10, 0}, {10, 10}}, true));
    draw(GcDbLine::make({1, 1, 0}, {1, 1, 0}));
    draw(GcDbText::make({0, 0, 0}, "no curve"));
    const std::vector<std::string> expected{
        "GcDbLine 13.000 mid 1.5,2 0.927 open of 2 0,0 3,4",
        "GcDbCircle 31.416 mid 5,10 -1.571 area 78.540 closed of 65 15,10 15,10",
        "GcDbPolyline 20.000 mid 10,0 1.571 0,0 10,0 10,10 open of 3 0,0 10,10",
        "GcDbPolyline 34.142 mid 10,5 1.571 0,0 10,0 10,10 area 50.000 closed of 3 0,0 10,10",
        " open of 2 1,1 1,1",
        "GcDbText"};
    test::setBuild(260813);
    EXPECT_EQ(measures(), expected);
    saveDrawing(file);
    openDrawing(file);
    EXPECT_EQ(measures(), std::vector<std::string>(expected.size()));
    test::setBuild(260827);
    EXPECT_EQ(measures(), expected);
}

TEST_F(Downcast, MeasuresWhatOnlyComesFromFiles) {
    const auto groups = support::words(R"(
        0 SECTION 2 ENTITIES
        0 ELLIPSE 10 10.0 20 10.0 11 4.0 21 0.0 40 0.5 41 0.0 42 6.283185307179586
        0 SPLINE 70 8 71 1 40 0.0 40 0.0 40 1.0 40 2.0 40 2.0 10 0.0 20 0.0 10 4.0 20 0.0 10 4.0 20 3.0
        0 POLYLINE 66 1 70 8 0 VERTEX 70 32 10 0.0 20 0.0 30 0.0 0 VERTEX 70 32 10 3.0 20 4.0 30 0.0
        0 VERTEX 70 32 10 3.0 20 4.0 30 5.0 0 SEQEND
        0 HATCH 10 0.0 20 0.0 30 0.0 2 SOLID 70 1 71 0 91 2
        92 2 72 1 73 1 93 2 10 4.0 20 5.0 42 1.0 10 6.0 20 5.0 42 1.0 97 0
        92 2 72 0 73 1 93 4 10 0.0 20 0.0 10 10.0 20 0.0 10 10.0 20 10.0 10 0.0 20 10.0 97 0 75 0 76 1 98 0
        0 REGION 100 AcDbEntity 100 AcDbModelerGeometry 70 1
        0 SPLINE 70 8 71 3 11 0.0 21 0.0 11 3.0 21 4.0
        0 SPLINE 70 4 71 2 40 0.0 40 0.0 40 0.0 40 1.0 40 1.0 40 1.0 41 1.0 41 0.7071067811865476 41 1.0
        10 4.0 20 0.0 10 4.0 20 4.0 10 0.0 20 4.0
        0 ELLIPSE 10 10.0 20 10.0 11 4.0 21 0.0 40 1.0 41 0.0 42 1.5707963267948966
        0 ENDSEC 0 EOF)");
    support::replaceFile(file, support::join(groups, "\n"));
    openDrawing(file);
    EXPECT_EQ(measures(),
              (std::vector<std::string>{"GcDbEllipse 19.377 mid 6,10 -1.571 area 25.133 closed of 65 14,10 14,10",
                                        "GcDbSpline 7.000 mid 4,0 1.571 open of 65 0,0 4,3",
                                        "GcDb3dPolyline 10.000 mid 3,4 0.000 open of 65 0,0 3,4",
                                        " area 96.858",  // the hatch less its round island
                                        "GcDbRegion", "GcDbSpline 5.000 mid 1.5,2 0.927 open of 65 0,0 3,4",
                                        "GcDbSpline 6.283 mid 2.82843,2.82843 2.363 open of 65 4,0 0,4",  // a quarter
                                        "GcDbEllipse 6.283 mid 12.8284,12.8284 2.356 open of 65 14,10 10,14"}));
}

TEST_F(Downcast, TellsOnceThatTheBuildIsTooOld) {
    draw(GcDbLine::make({0, 0, 0}, {3, 4, 0}));
    command({"MIERZ", "MEASURE", "TEST", &measureTwice});
    EXPECT_EQ(test::run("MEASURE\n"), "");
    test::treatAsOpened(true);
    test::setBuild(260813);
    const auto old = test::run("MEASURE\n");
    EXPECT_NE(old.find("Masz build 260813, potrzebny jest 260827"), old.npos) << old;
    EXPECT_EQ(test::run("MEASURE\n"), "");
    test::setBuild({});
    const auto unknown = test::run("MEASURE\n");
    EXPECT_NE(unknown.find("dopiero od buildu 260827"), unknown.npos) << unknown;
    EXPECT_NE(log().find("nie odczytalem numeru buildu"), std::string::npos);
}

TEST_F(Downcast, GivesBackExactlyTheClassThatIsAskedFor) {
    const auto definition = test::dummy("GcDbAttributeDefinition", true), text = test::dummy("GcDbText", true),
               line = test::dummy("GcDbLine", true), order = test::dummy("GcDbSortentsTable", true);
    EXPECT_TRUE(as_text(*text));
    EXPECT_FALSE(as_text(*definition));
    EXPECT_TRUE(as_klasa<GcDbText>(*definition));
    EXPECT_TRUE(as_klasa<GcDbSortentsTable>(*order));
    EXPECT_TRUE(as_typed<GcDbLine>(*line));
    EXPECT_FALSE(as_typed<GcDbLine>(*text));
    EXPECT_FALSE(as_typed(*test::dummy("GcDbPoint", true)));
}

TEST_F(Downcast, PointsThatCannotBeReadAreLeftOut) {
    const auto circle = GcDbCircle::make({0, 0, 0}, {0, 0, 1}, 5);
    test::fail("getPointAtDist", {.nth = 2});
    EXPECT_EQ(obrys(*circle)->points.size(), 64);
    EXPECT_EQ(log(), "");
    test::fail("getPointAtDist", {.nth = 2, .throws = true});
    EXPECT_EQ(obrys(*circle)->points.size(), 64);
    EXPECT_NE(log().find("ksztalt obiektu odczytany niedokladnie: pominieto 1 z 65 probek"), std::string::npos);
    test::fail("getDistAtParam", {.throws = true});
    EXPECT_FALSE(geom(*circle));
    EXPECT_NE(log().find("nie udalo sie zmierzyc dlugosci obiektu: HostError"), std::string::npos);
}

}  // namespace
}  // namespace orve_downcast_core
