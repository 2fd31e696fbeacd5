#include "host/test_drawing.h"
#include "support/test_python.h"

extern "C" void orve_projsymbol_impl_load();

namespace {

using host::test::run;

struct ProjectionSymbol : host::test::AnyDrawing {
    ProjectionSymbol() { orve_projsymbol_impl_load(); }
};
INSTANTIATE_TEST_SUITE_P(NewAndOpened, ProjectionSymbol, testing::Bool());

constexpr std::string_view kShapes = R"(
import sys, ezdxf
drawing = ezdxf.readfile(sys.argv[1])
for use in drawing.modelspace():
    print(use.dxf.insert, use.dxf.rotation, drawing.blocks.get(use.dxf.name).block.dxf.base_point)
    for shape in use.virtual_entities():
        if shape.dxftype() == "CIRCLE": print("circle", shape.dxf.center.round(3), round(shape.dxf.radius, 3))
        else: print("line", shape.dxf.start.round(3), shape.dxf.end.round(3))
)";

// The circles show the cone from its small end. That view lies beyond the cone in first angle: the large end is next to
// it. In third angle it is the small end.
TEST_P(ProjectionSymbol, showsTheMethodThatWasChosen) {
    run("ORVE_RZUT\n\n1\n0,0,5\nORVE_RZUT\n3\n1\n10,0\nSAVEAS " + (home.path() / "a.dxf").string() + "\n");
    EXPECT_EQ(support::pythonPrints(kShapes, home.path() / "a.dxf"), R"((0.0, 0.0, 0.0) 0 (0.0, 0.0, 0.0)
line (0.0, -0.5, 0.0) (0.0, 0.5, 0.0)
line (2.0, -1.0, 0.0) (2.0, 1.0, 0.0)
line (0.0, 0.5, 0.0) (2.0, 1.0, 0.0)
line (0.0, -0.5, 0.0) (2.0, -1.0, 0.0)
circle (3.3, 0.0, 0.0) 1.0
circle (3.3, 0.0, 0.0) 0.5
(10.0, 0.0, 0.0) 0 (0.0, 0.0, 0.0)
circle (11.0, 0.0, 0.0) 1.0
circle (11.0, 0.0, 0.0) 0.5
line (12.3, -0.5, 0.0) (12.3, 0.5, 0.0)
line (14.3, -1.0, 0.0) (14.3, 1.0, 0.0)
line (12.3, 0.5, 0.0) (14.3, 1.0, 0.0)
line (12.3, -0.5, 0.0) (14.3, -1.0, 0.0)
)");
}

TEST_P(ProjectionSymbol, isReportedOnlyWhenItStandsThere) {
    const auto draw = [] { return run("ORVE_RZUT\n\n\n0,0\n"); };
    host::test::fail("appendGcDbEntity", {.nth = 3});
    EXPECT_NE(draw().find("Nie udało się zbudować bloku symbolu."), std::string::npos);
    host::test::fail("appendGcDbEntity", {.nth = 7});
    EXPECT_NE(draw().find("[Rzutowanie BŁĄD] appendGcDbEntity: "), std::string::npos);
    EXPECT_EQ(run("LIST ALL\n").find("INSERT"), std::string::npos);
    EXPECT_NE(draw().find("wstawiono symbol"), std::string::npos);
}

}  // namespace
