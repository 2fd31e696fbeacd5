#include "host/test_drawing.h"

extern "C" void orve_ltscale_impl_load();

namespace {

using namespace host;
using Linetypes = host::test::Drawing;

TEST_F(Linetypes, ALayerThatCannotBeReadIsAskedFor) {
    orve_ltscale_impl_load();
    test::run("LAYER Make Osie\nLINE 0,0 5,0\n\n");
    test::fail("gcdbEntGet", {.throws = true});
    const auto told = test::run("ORVE_SKL 5,0\nOsie\n2\n");
    EXPECT_NE(told.find("Nie udało się odczytać warstwy wskazanego obiektu."), told.npos) << told;
    EXPECT_NE(told.find("skala 2 ustawiona na 1 obiektach (z 1 w modelu)"), told.npos) << told;
}

}  // namespace
