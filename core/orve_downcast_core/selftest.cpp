#include "support/selftest.h"

#include <optional>
#include <type_traits>

#include "curves.h"
#include "gate.h"
#include "host/table.h"
#include "host/testing.h"
#include "orve_downcast_core.h"
#include "support/format.h"

namespace orve_downcast_core {
namespace {

using host::GcDbEntity;
using host::GcDbText;
using support::fill;
using support::SelfTest;

support::Value shown(std::optional<int> build) { return build ? support::Value(*build) : support::Value(); }

void checkVersionTexts(SelfTest& test) {
    const std::pair<std::string_view, std::optional<int>> versions[] = {
        {"R27.1 (BUILD 260729 - 64Bit)", 260729},
        {"R27.1 (BUILD 260827 - 64Bit)", 260827},
        {"R28.0 (BUILD 1234567 - 64Bit)", 1234567},
        {"build 260827", 260827},
        {"BUILD    260827", 260827},
        {"R27.1 (BUILD 260827 - 64Bit) (BUILD 111111)", 260827},
        {"R27.1", {}},
        {"", {}},
        {"BUILD 1234", {}},
        {"BUILD abc", {}},
        {"BUILDER 260827", {}},
        {"PREBUILD 260827", 260827},
    };
    for (const auto& [version, build] : versions) {
        const auto found = build_z_vernum(version);
        test.check(found == build, fill("build_z_vernum(%r) == %r (jest %r)", version, shown(build), shown(found)));
    }
    static_assert(!std::is_invocable_v<decltype(build_z_vernum), std::nullopt_t>);
    static_assert(!std::is_invocable_v<decltype(build_z_vernum), int>);
    test.settled(2);

    test.check(build_z_vernum("BUILD 260827") == 260827, "numer bez nawiasow");
    static_assert(std::is_same_v<decltype(build_z_vernum("")), std::optional<int>>);
    test.settled(1);
}

void checkGate(SelfTest& test) {
    const auto check = [&](std::initializer_list<int> builds, bool safe, std::string_view what) {
        for (const int build : builds) {
            gate().build = build;
            test.check(cast_safe() == safe, fill(what, build));
        }
    };
    check({260627, 260729, 260813}, false, "ponizej progu NIE rzutujemy (build %s)");
    check({260827, 260829, 270101}, true, "od progu w gore rzutujemy (build %s)");
    check({0, -1}, false, "bezsensowny numer buildu NIE otwiera bramy (%s)");
    if (host::hostPresent()) return;

    gate() = {};
    test.check(!build_num(), "poza CAD build_num -> None");
    gate() = {};
    test.check(!cast_safe(), "nieodczytany build ZAMYKA brame (nie ryzykujemy sesja)");
    powiedz_o_buildzie();
    test.check(gate().told, "komunikat o starym buildzie oznacza sie jako wypowiedziany");
    powiedz_o_buildzie();
    test.check(gate().told, "drugie wywolanie nie zasmieca wiersza polecen");
}

// A class must be named: there is none that is taken by itself.
template <class Entity>
concept TakenWithoutClass = requires(const Entity& entity) {
    as_dokladnie(entity);
};

void checkKinds(SelfTest& test) {
    const auto text = host::test::dummy("GcDbText", false), point = host::test::dummy("GcDbPoint", false),
               definition = host::test::dummy("GcDbAttributeDefinition", false),
               block = host::test::dummy("GcDbBlockReference", false), degraded = host::test::dummy("GcDbEntity", true);
    const auto same = [](const auto& found, const auto& entity) {
        return found && found->opening() == entity->opening();
    };
    gate().build = CAST_SAFE_BUILD;
    test.check(same(as_text(*text), text), "swiezy tekst rozpoznany jako tekst");
    test.check(!as_text(*definition), "definicja atrybutu NIE jest tekstem (dziedziczy, a nie jest)");
    test.check(!as_text(*point), "punkt nie jest tekstem");
    test.check(!as_text(*block), "wstawienie bloku nie jest tekstem");
    test.check(same(as_punkt(*point), point), "punkt rozpoznany jako punkt");
    test.check(!as_punkt(*text), "tekst nie jest punktem");
    test.check(same(as_blok(*block), block), "wstawienie bloku rozpoznane");
    test.check(!as_blok(*point), "punkt nie jest wstawieniem bloku");
    test.check(!as_text({}) && !as_punkt({}) && !as_blok({}), "None nie jest niczym");
    test.check(same(as_dokladnie<GcDbText>(*text), text), "zgodna nazwa klasy Z metoda kontrolna -> przyjete");
    static_assert(std::is_member_function_pointer_v<decltype(&GcDbText::textString)>);  // whatever is a text has it
    static_assert(!TakenWithoutClass<GcDbEntity> && !TakenWithoutClass<GcDbText>);
    test.settled(3);
    test.check(!as_text(*degraded), "bez pygcad cast zdegradowanej -> None (bez wyjatku)");

    gate().build = 260627;
    test.check(!as_text(*degraded), "stary build: zdegradowana encja -> None (brak pygcad)");
    test.check(same(as_text(*text), text), "stary build NIE zmienia zachowania dla encji otypowanej");
    test.check(same(as_punkt(*point), point), "stary build NIE zmienia zachowania dla punktu");
}

void checkWithoutHost(SelfTest& test) {
    test.check(!as_curve({}), "poza CAD as_curve -> None");
    test.check(!as_typed({}), "poza CAD as_typed -> None");
    test.check(!as_klasa<host::GcDbTable>({}), "poza CAD as_klasa -> None");
    test.check(!geom({}), "poza CAD geom -> None");
    test.check(!obrys({}), "poza CAD obrys -> (None, None)");
    test.check(!powierzchnia({}), "poza CAD powierzchnia -> None");
    test.check(!curve_len({}), "poza CAD curve_len -> None");
    test.check(!curve_area({}), "poza CAD curve_area -> None");
    test.check(!curve_closed({}), "poza CAD curve_closed -> False");
    const auto [point, kat] = curve_mid({});
    test.check(!point && kat == 0, "poza CAD curve_mid -> (None, 0.0)");
    test.check(curve_points({}).empty(), "poza CAD curve_points -> []");
    test.check(curve_verts({}).empty(), "poza CAD curve_verts -> []");
}

SelfTest selftest() {
    SelfTest test;
    checkVersionTexts(test);
    const auto known = gate().build;
    {
        const support::Restored restored(gate().build);
        checkGate(test);
        checkKinds(test);
    }
    test.check(gate().build == known, "samotest przywrocil cache buildu");
    if (!host::hostPresent()) checkWithoutHost(test);
    return test;
}

}  // namespace
}  // namespace orve_downcast_core

extern "C" int orve_downcast_core_selftest() {
    return orve_downcast_core::selftest().printSummary("orve_downcast_core");
}
