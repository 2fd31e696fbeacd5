#include "support/selftest.h"

#include "orve_raster_core.h"

namespace orve_raster_core {
namespace {

support::SelfTest selftest() {
    support::SelfTest test;
    test.settled(3);  // that the three functions are there
    if (host::hostPresent()) return test;
    const auto [ok, powod] = osadz({.sciezka = "nie-ma.tif", .geo = {{0, 0}, {1, 0}, {0, 1}}, .klucz = "K"});
    test.check(!ok, "poza CAD osadz zwraca False, nie wywala sie");
    test.check(!powod.empty(), "poza CAD osadz podaje powod");
    test.check(!ma_raster(), "poza CAD ma_raster zwraca False");
    test.check(!multi_raster_ok(), "poza CAD brama jest ZAMKNIETA (fail-closed)");
    return test;
}

}  // namespace
}  // namespace orve_raster_core

extern "C" int orve_raster_core_selftest() { return orve_raster_core::selftest().printSummary("orve_raster_core"); }
