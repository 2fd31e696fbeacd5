#include "support/selftest.h"

#include <algorithm>

#include "copies.h"
#include "orve_uilayout_core.h"
#include "support/format.h"
#include "test_package.h"

namespace orve_uilayout_core {
namespace {

support::SelfTest selftest() {
    support::SelfTest test;
    const support::TemporaryFolder folder("orve-cui-");
    const auto active = folder.path() / "gcad.cuix", bad = folder.path() / "bad.cuix";
    const auto copies = [&] { return copiesIn(katalog_backup(active), "snap-", ".cuix").size(); };

    makePackage(active, 0);
    test.check(zdrowy(active), "dobry cuix jest zdrowy");
    support::replaceFile(bad, "NOTZIP");
    test.check(!zdrowy(bad), "zly cuix nie jest zdrowy");
    test.check(zapewnij_baseline(active), "baseline powstaje raz");
    test.check(!zapewnij_baseline(active), "baseline nie powstaje ponownie");
    test.check(is_regular_file(sciezka_baseline(active)), "baseline jest plikiem");
    test.check(!odswiez(active, "20260822-000000"), "bez zmian wobec baseline nie ma kopii");

    makePackage(active, 1);
    test.check(odswiez(active, "20260822-000001").has_value(), "zmiana daje kopie");
    test.check(copies() == 1, "jedna kopia w pierscieniu");
    test.check(!odswiez(active, "20260822-000002"), "bez zmian wobec kopii nie ma nastepnej");
    for (unsigned i = 0; i < RING_MAX + 3; ++i) {
        makePackage(active, 2 + i);
        odswiez(active, support::fill("20260822-0100%02d", i));
    }
    test.check(copies() == RING_MAX, support::fill("pierscien ma %d kopii (jest %d)", RING_MAX, copies()));

    const auto versions = wersje(active);
    test.check(!versions.empty() && versions.front().typ.starts_with("baseline"), "pierwsza wersja to baseline");
    test.check(std::ranges::count(versions, "auto", &Version::typ) == RING_MAX, "pozostale wersje to kopie");
    const auto newest = najnowszy_zdrowy(active);
    test.check(newest && zdrowy(*newest), "najnowsza zdrowa wersja");
    test.check(przywroc(active, newest.value_or("")).ok, "przywrocenie");
    test.check(is_regular_file(folder.path() / "gcad.cuix.orve-broken"), "zastapiony plik zostaje obok");
    test.check(!przywroc(active, bad).ok, "zlej wersji nie da sie przywrocic");
    return test;
}

}  // namespace
}  // namespace orve_uilayout_core

extern "C" int orve_uilayout_core_selftest() {
    return orve_uilayout_core::selftest().printCounts("orve_uilayout_core");
}
