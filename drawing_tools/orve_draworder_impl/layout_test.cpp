#include "layout.h"

#include <gtest/gtest.h>

#include "support/error.h"
#include "support/file.h"

namespace orve_draworder_impl {
namespace {

TEST(Layouts, AreSortedWhateverTheLetterCase) {
    Layers kolej{"b", "A", "a", "C", "Ściany", "łazienka", "Zieleń"};
    sortuj(kolej);
    EXPECT_EQ(kolej, (Layers{"A", "a", "b", "C", "Zieleń", "łazienka", "Ściany"}));
}

TEST(Layouts, AreRestoredForTheLayersOfTheDrawing) {
    const Layers drawing{"A", "B", "C"};
    for (const auto& [saved, kolej, pominiete] :
         std::vector<std::tuple<Layers, Layers, std::size_t>>{{{"C", "X", "A"}, {"C", "A", "B"}, 1},
                                                              {{"B", "C", "A"}, {"B", "C", "A"}, 0},
                                                              {{}, {"A", "B", "C"}, 0},
                                                              {{"a", ""}, {"A", "B", "C"}, 2}}) {
        const auto restored = odtworz(drawing, saved);
        EXPECT_EQ(restored.kolej, kolej);
        EXPECT_EQ(restored.pominiete, pominiete);
    }
}

TEST(Layouts, AreKeptInFilesThatOtherProgramsCanRead) {
    const support::TemporaryFolder folder;
    const auto file = folder.path() / "układ.json";
    writeLayout(file, {"Ściany", "A \"1\""});
    EXPECT_EQ(support::readFile(file), "{\n  \"orve_draworder\": [\n    \"Ściany\",\n    \"A \\\"1\\\"\"\n  ]\n}");
    EXPECT_EQ(readLayout(file), (Layers{"Ściany", "A \"1\""}));

    support::replaceFile(file, R"({"orve_draworder": ["A", 7, null], "autor": "JK"})");
    EXPECT_EQ(readLayout(file), (Layers{"A", "", ""}));
    support::replaceFile(file, "{}");
    EXPECT_EQ(readLayout(file), Layers());
    for (const auto* broken : {"[]", "{\"orve_draworder\": null}", "{\"orve_draworder\": \"A\"}", "A\nB\n", ""}) {
        support::replaceFile(file, broken);
        EXPECT_THROW(readLayout(file), support::ValueError) << broken;
    }
    EXPECT_THROW(readLayout(folder.path() / "none"), support::OSError);
    EXPECT_THROW(writeLayout(folder.path() / "none" / "a.json", {}), support::OSError);
}

}  // namespace
}  // namespace orve_draworder_impl
