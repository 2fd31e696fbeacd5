#include <gtest/gtest.h>

#include "host/database.h"
#include "host/testing.h"
#include "support/test_display.h"

extern "C" void orve_blocks_impl_load();

namespace {

using namespace host;
using support::Window;

constexpr const char* kList = ".f.srodek.lista";

// References to a block, ten units apart.
void insert(std::string_view name, int count, double y) {
    auto block = GcDbBlockTableRecord::make();
    block->setName(name);
    EXPECT_EQ(gcdbWorkingDatabase()->getBlockTable(GcDb::kForWrite)->add(*block), Gcad::eOk);
    EXPECT_TRUE(block->appendGcDbEntity(*GcDbLine::make({0, 0, 0}, {4, 1, 0})));
    auto space = gcdbWorkingDatabase()->getCurrentSpace(GcDb::kForWrite);
    for (int i = 0; i < count; ++i)
        EXPECT_TRUE(space->appendGcDbEntity(*GcDbBlockReference::make({i * 10.0, y, 0}, block->objectId())));
}

struct BlockBrowser : support::WindowTest {
    static void SetUpTestSuite() { orve_blocks_impl_load(); }
    void SetUp() override {
        WindowTest::SetUp();
        test::reset();
        insert("okno", 2, 0);
        insert("Drzwi [90]", 4, 7'000'000);
        insert("DRZEWO", 4, 50);
    }

    // Each window in turn is used by the next of these; the last one closes it.
    static std::string use(const std::vector<std::function<void(Window&)>>& steps) {
        std::size_t next = 0;
        Window::whenShown([&](Window& tk) {
            if (next < steps.size()) return steps[next++](tk);
            ADD_FAILURE() << "one window too many";
            tk.cancel();
        });
        return test::run("ORVE_BLOKI\n");
    }
    static std::string rows(Window& tk) {
        std::string names;
        for (const auto& row : tk.items(tk(kList, "children", ""))) names += tk(kList, "set", row, "n") + ";";
        return names;
    }
    static void choose(Window& tk, std::string_view name) {
        for (const auto& row : tk.items(tk(kList, "children", "")))
            if (tk(kList, "set", row, "n") == name) tk(kList, "selection", "set", row);
        tk("update");
    }
    static std::string status(Window& tk) {
        tk("update");
        return tk(".f.stan", "cget", "-text");
    }
};

TEST_F(BlockBrowser, ListsFiltersAndLeavesTheShownOnesSelected) {
    const auto said = use({[](auto& tk) {
        EXPECT_EQ(rows(tk), "DRZEWO;Drzwi [90];okno;");
        tk("event", "generate", ".", "<Right>");  // nothing is chosen yet
        tk("focus", "-force", ".f.gora.szukaj");
        for (const char* key : {"space", "D", "r", "z", "w"})
            tk("event", "generate", ".f.gora.szukaj", "<Key>", "-keysym", key);
        EXPECT_EQ(rows(tk), "Drzwi [90];");
        EXPECT_EQ(tk(".f.gora.podsumowanie", "cget", "-text"), "typów: 1  ·  sztuk: 4");
        choose(tk, "Drzwi [90]");
        EXPECT_EQ(test::highlighted().size(), 4U);
        tk("focus", ".f.gora.szukaj");
        tk("event", "generate", ".f.gora.szukaj", "<Left>");  // moves in the text
        EXPECT_EQ(status(tk), "Drzwi [90] — pokazuję wszystkie sztuki (4)");
        tk("after", 500);  // from when on Escape is meant for the window
        tk("update");
        tk("event", "generate", ".", "<Escape>");
    }});
    EXPECT_EQ(said, "\n[ORVE_BLOKI] Typów bloków: 3, wstawień: 10.");
    EXPECT_EQ(test::highlighted().size(), 0U);
    EXPECT_EQ(test::pickFirst().size(), 4U);
}

TEST_F(BlockBrowser, GoesFromOneReferenceToTheNextAndComesBack) {
    const auto shows = [](auto& tk, std::string_view text, double x) {
        EXPECT_EQ(status(tk), text);
        EXPECT_EQ(test::view().minPoint(), (GcGePoint3d{x - 2, 7'000'000 - 2, 0}));
        EXPECT_EQ(test::highlighted().size(), 1U);
    };
    use({[](auto& tk) {
             choose(tk, "Drzwi [90]");
             tk(".f.dol.wstecz", "invoke");
         },
         [&](auto& tk) {
             shows(tk, "Drzwi [90] — sztuka 4 z 4", 30);
             tk("event", "generate", ".", "<Right>");
         },
         [&](auto& tk) {
             shows(tk, "Drzwi [90] — sztuka 1 z 4", 0);
             tk("set", "szukaj", "drzw");
             choose(tk, "Drzwi [90]");
             EXPECT_EQ(status(tk), "Drzwi [90] — pokazuję wszystkie sztuki (4)");
             tk(".f.dol.dalej", "invoke");
         },
         [&](auto& tk) {
             shows(tk, "Drzwi [90] — sztuka 1 z 4", 0);
             EXPECT_EQ(rows(tk), "Drzwi [90];");
             tk(".f.dol.wszystkie", "invoke");
         },
         [](auto& tk) {
             EXPECT_EQ(status(tk), "Drzwi [90] — pokazuję wszystkie sztuki (4)");
             EXPECT_EQ(test::view().maxPoint(), (GcGePoint3d{34 + 9.5, 7'000'001 + 9.5, 0}));
             tk("set", "szukaj", "okno");  // hides the chosen block
             tk(".f.dol.dalej", "invoke");
         },
         [](auto& tk) {
             EXPECT_EQ(status(tk), "Kliknij nazwę, żeby zobaczyć te bloki w rysunku.");
             tk.cancel();
         }});
    EXPECT_EQ(test::pickFirst().size(), 0U);
}

TEST_F(BlockBrowser, TellsOfLockedLayersAndWhatItCouldNotPassOn) {
    test::run("LAYER LOck 0\n");
    test::fail("sendStringToExecute");
    EXPECT_NE(use({[](auto& tk) {
                  choose(tk, "okno");
                  EXPECT_TRUE(status(tk).ends_with(")   ⚠ warstwa zablokowana (0) — zaznaczysz, ale nie przesuniesz"));
                  tk(".f.dol.dalej", "invoke");
              }}).find("sendStringToExecute: kolejka"),
              std::string::npos);
    EXPECT_NE(use({[](auto& tk) { tk(".f.dol.zestawienie", "invoke"); }}).find("poleceniem ORVE_ZLICZ"),
              std::string::npos);
}

}  // namespace
