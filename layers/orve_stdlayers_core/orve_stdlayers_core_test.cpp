#include "orve_stdlayers_core.h"

#include <gtest/gtest.h>

#include "host/commands.h"
#include "host/testing.h"
#include "support/test_display.h"

extern "C" int orve_stdlayers_core_selftest();

namespace orve_stdlayers_core {
namespace {

using namespace host;

Open<GcDbLayerTable> layers() { return std::move(*gcdbWorkingDatabase()->getLayerTable(GcDb::kForRead)); }
Open<GcDbLayerTableRecord> layer(std::string_view name) { return std::move(*layers()->getAt(name, GcDb::kForRead)); }

TEST(StandardLayers, passTheirSelfTestWithAndWithoutHost) {
    for (auto [present, last] : {std::pair(true, "orve_stdlayers_core selftest: 1973 OK / 0 FAIL\n"),
                                 {false, "orve_stdlayers_core selftest: 1980 OK / 0 FAIL\n"}}) {
        test::reset();
        test::setHostPresent(present);
        testing::internal::CaptureStdout();
        EXPECT_EQ(orve_stdlayers_core_selftest(), 0);
        EXPECT_EQ(testing::internal::GetCapturedStdout(), last);
    }
    test::reset();
}

TEST(StandardLayers, ofTheShortSetFollowTheirTable) {
    test::reset();
    EXPECT_EQ(utworz_short(), (Counts{.created = 41, .existing = 1}));
    auto demolition = layer("A - demontaze");
    EXPECT_EQ(demolition->color().red(), 255);
    EXPECT_EQ(demolition->lineWeight(), GcDb::kLnWt009);
    EXPECT_EQ(demolition->linetypeObjectId(),
              *gcdbWorkingDatabase()->getLinetypeTable(GcDb::kForRead)->getObjIdAt("HIDDEN"));
    EXPECT_EQ(layer("A - opisy")->lineWeight(), GcDb::kLnWtDefault);
}

TEST(StandardLayers, ofTradesCountTheirColoursOnAndPassOverWhatIsThere) {
    test::reset();
    EXPECT_EQ(utworz_warstwy({"A", "K", "Z", "_"}), (Counts{.created = 113}));
    EXPECT_EQ(layer("A - sciany oddzielenia pozarowego")->color().colorIndex(), 1);  // by its norm
    EXPECT_EQ(layer("A - sciany nosne zewnetrzne")->lineWeight(), GcDb::kLnWt050);
    auto last = layer(layers()->names().back());
    EXPECT_EQ(last->color().colorIndex(), 112);
    EXPECT_FALSE(last->isPlottable());
    EXPECT_EQ(utworz_warstwy({"K", "no such trade"}).created, 0);
    utworz_warstwy({"OCH"});
    EXPECT_EQ(layer("BHP - znaki nakazu")->color().green(), 127);  // the exact one of the sign
    EXPECT_EQ(test::openObjects(), 1);                             // the one that this test holds
}

TEST(StandardLayers, refusedByTheDrawingAreAnError) {
    test::reset();
    test::fail("add", {.nth = 2});
    EXPECT_THROW(utworz_short(), support::RuntimeError);
    EXPECT_EQ(layers()->names().size(), 2);  // what came before the refusal stays
    test::lockDrawing(true);
    EXPECT_THROW(utworz_short(), support::RuntimeError);
    EXPECT_EQ(test::openObjects(), 0);
}

using TradeWindow = support::WindowTest;

TEST_F(TradeWindow, createsTheTickedTrades) {
    test::reset();
    command({"BRANZE", "TRADES", "TEST", &generuj});
    auto answer = [](std::function<void(support::Window&)> whenShown) {
        support::Window::whenShown(std::move(whenShown));
        return test::run("BRANZE\n");
    };
    EXPECT_TRUE(answer([](auto& tk) { tk.cancel(); }).starts_with("\n[ORVE_VEV] Anulowano."));
    EXPECT_TRUE(answer([](auto& tk) {
                    for (auto* ticked : {".box1", ".box2", ".box12", ".box13"}) tk(ticked, "invoke");
                    tk(".ok", "invoke");
                }).starts_with("\n[ORVE_VEV] Nie wybrano żadnej branży."));
    EXPECT_TRUE(answer([](auto& tk) {
                    tk(".ok", "invoke");
                }).starts_with("\n[ORVE_VEV] Utworzono 113 warstw, pominięto 0 istniejących."));
}

}  // namespace
}  // namespace orve_stdlayers_core
