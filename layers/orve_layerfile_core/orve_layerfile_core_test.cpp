#include "orve_layerfile_core.h"

#include <gtest/gtest.h>

#include "orve_xlsx_core.h"
#include "support/error.h"
#include "support/file.h"
#include "support/zip.h"

extern "C" int orve_layerfile_core_selftest();

namespace orve_layerfile_core {

void PrintTo(const Layer& layer, std::ostream* out) {
    *out << layer.name << '|' << layer.colour << '|' << layer.linetype << '|' << layer.lineweight.value_or(-1);
}

namespace {

TEST(LayerStandard, SelfTest) { EXPECT_EQ(orve_layerfile_core_selftest(), 0); }

TEST(LayerStandard, FileIsReadWhateverItIs) {
    const support::TemporaryFolder folder;
    const auto file = folder.path() / "standard.csv";
    const auto read = [&](std::string_view bytes) {
        support::replaceFile(file, bytes);
        return czytaj_plik(file);
    };
    const std::pair<std::string_view, std::vector<Row>> texts[] = {
        {"\uFEFFNazwa;Kolor\r\n\r\n \"A-ŚCIANY\" ; \"\" \r\n", {{"Nazwa", "Kolor"}, {"A-ŚCIANY", ""}}},
        {"Nazwa;Grubo\x9C\xE6\nA-\x8C"
         "CIANY;0,35",
         {{"Nazwa", "Grubość"}, {"A-ŚCIANY", "0,35"}}},
        {"Layer,Color\n\"A;1\",3", {{"Layer", "Color"}, {"A;1", "3"}}},
        {"Layer\tColor\vA\t3", {{"Layer", "Color"}, {"A", "3"}}},
        {"A-1\rB;2", {{"A-1"}, {"B;2"}}},
        {"PKP-TORY;1", {{"PKP-TORY", "1"}}},
        {" \n\n", {}},
        {"", {}}};
    for (const auto& [bytes, rows] : texts) EXPECT_EQ(read(bytes), rows) << bytes;

    orve_xlsx_core::zapisz(file, {{"Nazwa", "Kolor"}, {"A-ŚCIANY", 3}});
    EXPECT_EQ(czytaj_plik(file), (std::vector<Row>{{"Nazwa", "Kolor"}, {"A-ŚCIANY", "3"}}));

    for (const std::string& bytes :
         {std::string("\xFF\xFEN\0a\0", 6), std::string("\xFE\xFF\1B"), std::string("\xD0\xCF\0", 3),
          std::string("PK\3\4"), support::ZipWriter().add("content.xml", "<office/>").finish()})
        EXPECT_THROW(read(bytes), support::ValueError);
    EXPECT_THROW(czytaj_plik(folder.path() / "none.csv"), support::OSError);
}

TEST(LayerStandard, HeadingsMayStandInAnyOrderAndLanguage) {
    const Layer wall = {"A-1", 1, "HIDDEN", 0.25};
    const std::vector<Row> standards[] = {
        {{}, {"Grubość linii [mm]", "Nazwa warstwy", "Typ", "Kolor ACI"}, {"0,25", "A-1", "Przerywana", "czerwony"}},
        {{"Layer no", "Layer name", "Colour", "Linetype", "Lineweight"}, {"7", "A-1", "Red", "dashed", "25"}},
        {{"Ebene", "Farbe", "Linienstärke (mm)", "Linientyp"}, {"A-1", "rot", "0.25", "gestrichelt"}},
        {{"Nume strat", "Culoare", "Descriere", "Grosime", "Tip de linie"},
         {"A-1", "Roșu", "perete", "0,25", "întreruptă"}}};
    for (const auto& rows : standards) {
        const auto [warstwy, notes] = zinterpretuj(rows);
        EXPECT_EQ(warstwy, std::vector{wall});
        EXPECT_EQ(notes, std::vector<std::string>());
    }
}

TEST(LayerStandard, CellsMeanWhatADesignerMeans) {
    const auto [warstwy, notes] = zinterpretuj({{"A/B\tC\1", "grün (3)", "acad_iso02w100", "12.5"},
                                                {"a;b_c_", "?"},
                                                {"\u00a0"},
                                                {"D", "3,9", "Osiowa 2", "1000"},
                                                {"E", "1e300", "", "nan"},
                                                {"F", "0", "", "-1"},
                                                {"", "1"}});
    EXPECT_EQ(warstwy, (std::vector<Layer>{{"A_B_C_", 3, "ACAD_ISO02W100", 0.12},
                                           {"D", 3, "DASHDOT", 10.0},
                                           {"E", 7, "Continuous", {}},
                                           {"F", 7, "Continuous", {}}}));
    EXPECT_EQ(notes, (std::vector<std::string>{"wiersz 2: warstwa 'a_b_c_' juz byla wyzej — biore pierwsza",
                                               "wiersz 5: nie rozumiem koloru '1e300' — zostawiam domyslny",
                                               "wiersz 5: nie rozumiem grubosci 'nan' — zostawiam domyslna",
                                               "wiersz 6: nie rozumiem koloru '0' — zostawiam domyslny",
                                               "wiersz 6: nie rozumiem grubosci '-1' — zostawiam domyslna",
                                               "wiersz 7: pusta nazwa warstwy — pomijam"}));
    EXPECT_EQ(zinterpretuj({{}, {" "}}).notes,
              std::vector<std::string>{"nie znalazlem ani jednej warstwy do zalozenia"});
}

}  // namespace
}  // namespace orve_layerfile_core
