/*
 * Looks up values in the small keyed tables of circuit constants and tests those constants. The
 * test compares each number with its expected literal, then checks how the numbers relate, such as
 * the ratio of the two voltages. A deliberate change of a constant therefore has to be made in the
 * test as well.
 */
#include "orve_circuit_data.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "support/format.h"
#include "support/selftest.h"
#include "support/text.h"

namespace orve_circuit_data {

// With a repeated key the first row wins. The value is copied out, so the result does not depend
// on the table's lifetime.
std::optional<double> find(std::span<const Entry> table, std::string_view key) {
    const auto found = std::ranges::find(table, key, &Entry::key);
    return found == table.end() ? std::nullopt : std::optional(found->value);
}

namespace {

// Pins every value and its order of magnitude: a shifted decimal point or two swapped values must not pass.
support::SelfTest selftest() {
    using support::fill;
    support::SelfTest test;

    test.check(WSPOLCZYNNIK_I2 == 1.45, fill("I2 = 1,45*In (jest %r)", WSPOLCZYNNIK_I2));
    test.check(WSPOLCZYNNIK_14_2 == 1.45, fill("warunek 14.2: 1,45*IZ (jest %r)", WSPOLCZYNNIK_14_2));
    // The two factors are separate constants, so this catches an edit that reaches only one of
    // them.
    test.check(WSPOLCZYNNIK_I2 == WSPOLCZYNNIK_14_2,
               "oba wspolczynniki 1,45 — rozjazd znaczylby, ze ktos poprawil tylko jeden");

    // The percent sign is doubled only in texts that pass through fill; the plain ones below write
    // it once.
    test.check(SPADEK_MAX_PROC == 4.0, fill("prog spadku 4%% (jest %r)", SPADEK_MAX_PROC));
    test.check(WLZ_PROG_M == 100.0, "prog WLZ 100 m");
    test.check(WLZ_DODATEK_NA_M == 0.005, "dodatek 0,005%/m");
    test.check(WLZ_DODATEK_MAX == 0.5, "dodatek maksymalnie 0,5%");
    // 0.5 / 0.005 = 100 m beyond the threshold of 100 m, so the allowance stops growing at a line
    // length of 200 m. The tolerance is there because 0.005 has no exact binary form.
    const double length = WLZ_DODATEK_MAX / WLZ_DODATEK_NA_M;
    test.check(std::abs(length - 100.0) < 1e-9, fill("sufit dodatku osiagany po 100 m ponad progiem (%.3f m)", length));
    test.check(0.0 < WLZ_DODATEK_MAX && WLZ_DODATEK_MAX < SPADEK_MAX_PROC, "dodatek mniejszy niz sam prog bazowy");

    std::vector<std::string_view> materials;
    for (const auto& [material, gamma] : GAMMA) materials.push_back(material);
    // Sorted because GAMMA lists the usual material first, not alphabetically. Comparing whole
    // lists also catches an extra or repeated material.
    std::ranges::sort(materials);
    test.check(
        materials == std::vector<std::string_view>{"Al", "Cu"},
        fill("dwa materialy zyl: Cu i Al (jest %r)", support::Value::List{{materials.begin(), materials.end()}}));
    // A missing material becomes 0 and fails the comparisons below instead of throwing.
    const double copper = find(GAMMA, "Cu").value_or(0), aluminium = find(GAMMA, "Al").value_or(0);
    test.check(copper == 56.0, fill("gamma Cu = 56 (jest %r)", copper));
    test.check(aluminium == 35.0, fill("gamma Al = 35 (jest %r)", aluminium));
    test.check(copper > aluminium, "miedz przewodzi lepiej niz aluminium");
    for (const auto& [material, gamma] : GAMMA)
        test.check(10.0 < gamma && gamma < 100.0, fill("gamma %s w rzedzie MS/m (jest %r)", material, gamma));

    test.check(std::abs(X0_DOMYSLNE - 8e-5) < 1e-12, fill("x0 = 0,08 Om/km = 8e-5 Om/m (jest %r)", X0_DOMYSLNE));
    test.check(std::abs(X0_DOMYSLNE * 1000.0 - 0.08) < 1e-9, "x0 przeliczone na kilometr = 0,08 Om/km");
    test.check(7e-5 <= X0_DOMYSLNE && X0_DOMYSLNE <= 9e-5, "x0 w typowym zakresie kabli nn (0,07-0,09 Om/km)");

    test.check(UN_TROJFAZ == 400.0, "napiecie miedzyprzewodowe 400 V");
    test.check(UNF_JEDNOFAZ == 230.0, "napiecie fazowe 230 V");
    // 400 / 230 = 1.7391 against 1.7321: the nominal voltages are rounded, hence the wide
    // tolerance of 0.01.
    const double ratio = UN_TROJFAZ / UNF_JEDNOFAZ;
    test.check(std::abs(ratio - std::numbers::sqrt3) < 0.01, fill("Un/Unf ~ pierwiastek z 3 (jest %.4f)", ratio));
    test.check(0.0 < COSFI_DOMYSLNE && COSFI_DOMYSLNE <= 1.0,
               fill("cos fi w przedziale (0, 1] (jest %r)", COSFI_DOMYSLNE));
    test.check(COSFI_DOMYSLNE == 0.93, "domyslny cos fi = 0,93");

    std::vector<double> signs;
    for (const auto& [load, sign] : ZNAK_X) signs.push_back(sign);
    // Sorting puts -1 first, whatever the order of the rows in ZNAK_X.
    std::ranges::sort(signs);
    test.check(signs.size() == 2, "dwa rodzaje obciazenia");
    test.check(signs == std::vector{-1.0, 1.0},
               fill("znaki to dokladnie +1 i -1 (jest %r)", support::Value::List{{signs.begin(), signs.end()}}));
    // The list of signs alone would not notice them swapped between the loads. An empty optional
    // never equals 1.0, so a missing key fails too.
    test.check(find(ZNAK_X, "indukcyjne") == 1.0, "indukcyjne ma znak dodatni");
    test.check(std::ranges::count_if(signs, [](double sign) { return sign < 0; }) == 1,
               "dokladnie jeden rodzaj ujemny");

    test.check(support::length(ZRODLO) > 40, "opis zrodla niepusty");
    for (std::string_view word : {"PN-HD 60364-4-43", "PN-HD 60364-5-52", "PWN"})
        test.check(ZRODLO.find(word) != ZRODLO.npos, fill("opis zrodla wymienia %r", word));
    return test;
}

}  // namespace
}  // namespace orve_circuit_data

extern "C" int orve_circuit_data_selftest() { return orve_circuit_data::selftest().printSummary("orve_circuit_data"); }
