#include "support/selftest.h"

#include "layers.h"
#include "orve_cad_core.h"

namespace orve_cad_core {
namespace {

support::SelfTest selftest() {
    using orve_market::Market;
    support::SelfTest test;
    test.settled(10);  // eight functions are there; geometry and markets of an unknown kind cannot be written
    if (!host::hostPresent()) {
        host::GcDbBlockTableRecord nowhere;
        test.check(!sysvar("PRODUCT"), "poza CAD sysvar zwraca None");
        test.check(!otworz_model_space(), "poza CAD otworz_model_space zwraca None");
        test.check(!otworz_model_space_tryb(host::GcDb::kForRead),
                   "poza CAD otworz_model_space_tryb zwraca pare (None, None)");
        test.check(!zapewnij_warstwe("X"), "poza CAD zapewnij_warstwe zwraca False");
        test.check(!zapewnij_blok("X", {}), "poza CAD zapewnij_blok zwraca None");
        test.check(!wstaw_ref(nowhere, {}, {.warstwa = "X"}), "poza CAD wstaw_ref zwraca False");
        zapisz_kontekst_cad();
        test.check(true, "zapisz_kontekst_cad poza CAD nie wywala sie");
    }
    test.check(fmt_liczba(12.345, 3, Market::PL) == "12.345", "PL pisze kropke");
    test.check(fmt_liczba(12.345, 3, Market::DE) == "12,345", "DE pisze przecinek");
    test.check(fmt_liczba(12.345, 3, Market::RO) == "12,345", "RO pisze przecinek");
    test.check(fmt_liczba(2.5, 2, Market::PL) == "2.50", "zaokraglenie do podanych miejsc");
    test.check(fmt_liczba({}, 2, Market::PL) == "-", "nie-liczba daje kreske zamiast wyjatku");
    test.check(fmt_liczba(7, 0, Market::DE) == "7", "zero miejsc nie zostawia wiszacego separatora");

    const std::string warstwa = "ORVE_SAMOTEST";
    reportedLayers().erase(warstwa);
    test.check(powiedz_o_warstwie(warstwa), "pierwsze wolanie odnotowuje warstwe");
    test.check(!powiedz_o_warstwie(warstwa), "drugie wolanie nie powtarza komunikatu");
    reportedLayers().erase(warstwa);

    return test;
}

}  // namespace
}  // namespace orve_cad_core

extern "C" int orve_cad_core_selftest() { return orve_cad_core::selftest().printSummary("orve_cad_core"); }
