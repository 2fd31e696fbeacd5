#include "support/selftest.h"

#include <algorithm>

#include "cells.h"
#include "support/format.h"

namespace orve_layerfile_core {
namespace {

support::SelfTest selftest() {
    support::SelfTest test{.mark = "  - "};
    const Columns four = {{Field::kName, 0}, {Field::kColour, 1}, {Field::kLinetype, 2}, {Field::kLineweight, 3}};
    test.check(uprosc("Grubość linii [mm]") == "grubosclinii", "uproszczenie naglowka z ogonkami");
    test.check(naglowek({"Nazwa", "Kolor", "Typ linii", "Grubość"}) == four, "naglowek polski");
    test.check(naglowek({"Layer", "Color", "Lineweight"}) ==
                   Columns{{Field::kName, 0}, {Field::kColour, 1}, {Field::kLineweight, 2}},
               "naglowek angielski, bez typu linii");
    test.check(!naglowek({"A-SCIANY", "3", "", "0,35"}), "wiersz z danymi to NIE naglowek");
    test.check(naglowek({"Nazwa warstwy", "Kolor", "Typ linii", "Grubość [mm]"}) == four,
               "naglowek z opisowa nazwa 'Nazwa warstwy'");
    test.check(naglowek({"Layer name"}) == Columns{{Field::kName, 0}}, "sam 'Layer name' to naglowek");
    test.check(!naglowek({"WARSTWA-1", "3", "ciagla", "0,35"}),
               "warstwa nazwana 'WARSTWA-1' NIE moze zostac wzieta za naglowek");
    test.check(kolor_z_tekstu("3") == 3, "kolor liczba");
    test.check(kolor_z_tekstu("zielony") == 3, "kolor slowem po polsku");
    test.check(kolor_z_tekstu("Rot") == 1, "kolor slowem po niemiecku");
    test.check(!kolor_z_tekstu("300"), "kolor spoza zakresu odrzucony");
    test.check(!kolor_z_tekstu("kanarkowy"), "nieznany kolor odrzucony");
    test.check(typ_z_tekstu("kreskowa") == "HIDDEN", "typ linii po polsku");
    test.check(!typ_z_tekstu(""), "brak typu to None");
    test.check(grubosc_z_tekstu("0,35") == 0.35, "grubosc z przecinkiem");
    test.check(grubosc_z_tekstu("0.5") == 0.5, "grubosc z kropka");
    test.check(grubosc_z_tekstu("35") == 0.35, "grubosc w setnych mm");
    test.check(!grubosc_z_tekstu("bzdura"), "grubosc nieczytelna to None");
    test.check(oczysc_nazwe(" A-SCIANY ") == "A-SCIANY", "nazwa przycieta");
    test.check(oczysc_nazwe("A/B*C") == "A_B_C", "znaki zakazane zamienione");
    test.check(!oczysc_nazwe("   "), "sama spacja to brak nazwy");

    const auto standard = zinterpretuj({{"Nazwa", "Kolor", "Typ linii", "Grubość"},
                                        {"A-SCIANY", "czerwony", "ciagla", "0,35"},
                                        {"A-OPIS", "7", "", ""},
                                        {"", "3", "", ""},
                                        {"A-SCIANY", "1", "", ""}});
    const auto noted = [&](std::string_view what) {
        return std::ranges::any_of(standard.notes, [&](const auto& note) { return note.find(what) != note.npos; });
    };
    test.check(standard.warstwy.size() == 2,
               support::fill("dwie warstwy z arkusza, wyszlo %d", standard.warstwy.size()));
    const auto& first = standard.warstwy.at(0);
    test.check(
        first == Layer{"A-SCIANY", 1, "Continuous", 0.35},
        "pierwsza warstwa w calosci: " +
            quoted(support::Value::Tuple{{first.name, first.colour, first.linetype,
                                          first.lineweight ? support::Value(*first.lineweight) : support::Value()}}));
    test.check(noted("pusta nazwa"), "pusty wiersz zglaszany, nie przemilczany");
    test.check(noted("juz byla"), "powtorzona nazwa zglaszana");

    const auto plain = zinterpretuj({{"A-1", "3", "kreskowa", "0,18"}, {"A-2", "5", "", ""}}).warstwy;
    test.check(plain.size() == 2 && plain[0].linetype == "HIDDEN", "plik BEZ naglowka czytany po kolejnosci");
    const auto none = zinterpretuj({});
    test.check(none.warstwy.empty() && !none.notes.empty(), "pusty plik zglasza problem zamiast udawac sukces");
    return test;
}

}  // namespace
}  // namespace orve_layerfile_core

extern "C" int orve_layerfile_core_selftest() {
    return orve_layerfile_core::selftest().printVerdict("orve_layerfile_core");
}
