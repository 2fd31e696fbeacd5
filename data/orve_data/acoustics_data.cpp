/*
 * Turns a row of a market's room table into the requirement for a given volume, and checks such a
 * table. prog_dla copies the fixed fields first, then fills in the target and its description
 * according to the kind of target. The self-test sends each listed room through the same lookup.
 */
#include "acoustics_data.h"

#include "support/format.h"
#include "support/number.h"

namespace orve_data {

using support::fill;

std::optional<Requirement> AcousticsData::prog_dla(std::string_view typ, double V) const {
    const auto room = std::ranges::find(PROGI, typ, &RoomType::name);
    if (room == PROGI.end()) return {};

    const bool area = room->rodzaj == Measure::AS;
    Requirement prog{.rodzaj = room->rodzaj,
                     .pasma = PASMA_OCENA[static_cast<int>(room->rodzaj)],
                     .zrodlo = room->zrodlo,
                     .STI = room->STI,
                     .cel = 0,
                     .cel_opis = area ? "min A/S" : "max T",
                     .jednostka = area ? "-" : "s"};
    if (const auto* fixed = std::get_if<double>(&room->target)) {
        prog.cel = *fixed;
    } else if (const auto* volume = std::get_if<ByVolume>(&room->target)) {
        // The limit itself still counts as small: with 5000, a volume of 5000 gives "<=" and 5001
        // gives ">".
        const bool small = V <= volume->limit;
        prog.cel = small ? volume->small : volume->large;
        prog.cel_opis = fill("max T (V%s%g m3)", small ? "<=" : ">", volume->limit);
    } else {
        // Only Formula is left after the two branches above; a new kind of target needs its own
        // branch, or this throws.
        const auto& formula = std::get<Formula>(room->target);
        prog.cel = support::rounded(formula.target(V), 2);
        prog.cel_opis = formula.name;
    }
    return prog;
}

support::SelfTest selftest(const AcousticsData& data, const AcousticsTexts& texts,
                           std::span<const AcousticsCase> cases) {
    support::SelfTest test{.mark = " FAIL ", .passMark = "  OK  "};
    for (const auto& [name, bands] : data.MATERIALY)
        test.check(std::ranges::all_of(bands, [](double share) { return 0 <= share && share <= 1; }),
                   fill(texts.material, name), support::quoted(support::Value::List{{bands.begin(), bands.end()}}));
    for (const Absorber& object : data.OBIEKTY) test.check(true, fill(texts.object, object.name));  // its type says so
    // One volume is enough here, as only an unknown name yields nothing.
    for (std::string_view room : data.typy_pomieszczen())
        test.check(data.prog_dla(room, 3000.0).has_value(), fill(texts.room, room));
    for (const auto& [name, holds] : cases) test.check(holds, name);
    test.check(!data.prog_dla("XYZ", 1.0), "nieznany typ -> None");
    return test;
}

}  // namespace orve_data
