#include "layout.h"

#include <gtest/gtest.h>

#include "reading.h"
#include "support/format.h"
#include "support/number.h"

namespace orve_xyz_impl {
namespace {

// A list as text, and what was made of it: the format, the points, and behind them the rows that were refused.
std::string read(std::string_view text) {
    const auto wiersze = czytaj_tekst(text);
    const auto layout = wykryj_format(wiersze, orve_data::xyz_PL);
    if (!layout.fmt) return "? " + layout.opis;
    const auto [rows, pominiete] = rozbierz(wiersze, *layout.fmt);
    std::string result = layout.fmt->nazwa();
    const auto number = [](double value) { return support::general(value, 12); };
    for (const auto& [label, a, b, z] : rows)
        result += support::fill("\n%s: %s %s %s", label, number(a), number(b), number(z));
    for (const auto& [nr, powod, tresc] : pominiete) result += support::fill("\n%d %s: %s", nr, powod, tresc);
    return result;
}

TEST(Layout, TellsLabelsFromCoordinates) {
    const std::pair<std::string_view, std::string_view> cases[] = {
        {"5800000 6500000", "XY\n1: 5800000 6500000 0"},
        {"101 5800010.15 6500020,25\n99 5800020.15 6500030,25",
         "NrXY\n101: 5800010.15 6500020.25 0\n99: 5800020.15 6500030.25 0"},
        {"5800010.1 6500020.2 101.5", "XYZ\n1: 5800010.1 6500020.2 101.5"},
        {"P1 10 20 1.5 kod", "NrXYZ\nP1: 10 20 1.5"},
        // In a local grid only the shape of the numbers is left.
        {"1 0 0\n2 250 3\n3 10 5", "NrXY\n1: 0 0 0\n2: 250 3 0\n3: 10 5 0"},
        {"1 0 0\n3 250 3\n2 10 5", "? 3 kolumny — nie wiadomo, czy pierwsza to numer punktu"},
        {"1 0 0\n3 250 3", "? 3 kolumny — nie wiadomo, czy pierwsza to numer punktu"},
        {"1 5800010 6500010 BUD", "NrXYZ\n1 nagłówek albo tekst zamiast liczby: 1 5800010 6500010 BUD"},
        {"", "? plik ma mniej niż 2 kolumny"},
        {"1,5972481.37,7500000.12", "? plik ma mniej niż 2 kolumny"},
        {"P1 100\nP2 200", "? żaden wiersz nie wygląda na dane liczbowe"},
    };
    for (const auto& [text, expected] : cases) EXPECT_EQ(read(text), expected) << text;
}

TEST(Layout, CountsNoColumnsOfAnEmptyFrame) {
    const Row blank = {"", "", "", ""};
    EXPECT_EQ(liczba_kolumn({{"Nr", "X", "Y", "H"}, {"1", "2", "3", ""}, {"2", "3", "4", ""}, blank, blank, blank}), 3);
    EXPECT_EQ(liczba_kolumn({{"1", "2", "3", "4"}, {"2", "", "", ""}, {"3", "", "", ""}}), 4);  // numbered in advance
    EXPECT_EQ(liczba_kolumn({{"1", "2", "3", "4"}, {"2", "3", "4", ""}, {"3", "4", "5", ""}}), 4);     // few heights
    EXPECT_EQ(liczba_kolumn({{"1", "2", "3", "słup"}, {"2", "3", "4", ""}, {"3", "4", "5", ""}}), 3);  // a remark
    EXPECT_EQ(liczba_kolumn({{"1"}, {"2"}, {"3", "4"}}), 1);
}

TEST(Layout, RefusesBadRowsAndMovesNoField) {
    const std::pair<std::string_view, std::string_view> cases[] = {
        {"# pomiar\n\nX;Y\n10;20\nabc;def\n30;40",
         "XY\n1: 10 20 0\n2: 30 40 0\n"
         "1 nagłówek albo tekst zamiast liczby: X Y\n3 nagłówek albo tekst zamiast liczby: abc def"},
        {"Nr;X;Y;H;Kod\nP 1;5 800 010,5;6\u00A0500\u00A0010,5;102,5;7\nP 2;5800020;;102.5;7\nP 3;5800030;6500030",
         "NrXYZ\nP 1: 5800010.5 6500010.5 102.5\n1 nagłówek albo tekst zamiast liczby: Nr X Y H Kod\n"
         "3 nagłówek albo tekst zamiast liczby: P 2 5800020  102.5 7\n4 za mało kolumn (3, potrzeba 4): P 3 5800030 "
         "6500030"},
        {"1;5800010;6500010;nan\n2;inf;6500020;102\n3;5800030;6500030;103",
         "NrXYZ\n3: 5800030 6500030 103\n1 nagłówek albo tekst zamiast liczby: 1 5800010 6500010 nan\n"
         "2 nagłówek albo tekst zamiast liczby: 2 inf 6500020 102"},
        {"Pomiar z maja\nOsnowa;;;\n;Nr;X;Y\n;1;5800010;6500010;;\n;2;5800020;6500020;;",
         "NrXY\n1: 5800010 6500010 0\n2: 5800020 6500020 0\n"
         "1 nagłówek albo tekst zamiast liczby: Pomiar z maja\n2 za mało kolumn (1, potrzeba 3): Osnowa\n"
         "3 nagłówek albo tekst zamiast liczby: Nr X Y"},
        {"1\t\t5800010\t6500010\n101\t5800020\t6500020", "NrXY\n1: 5800010 6500010 0\n101: 5800020 6500020 0"},
        {"1\t5800010\t6500010\t102\tsłup; stary", "NrXYZ\n1: 5800010 6500010 102"},
        {"1;5800010\t6500010;102", "NrXYZ\n1: 5800010 6500010 102"},
        // A mistyped coordinate makes no labels of the others.
        {"65OO020.1 5800020.2 102.5\n6500030.1 5800030.2 102.6",
         "XYZ\n1: 6500030.1 5800030.2 102.6\n1 nagłówek albo tekst zamiast liczby: 65OO020.1 5800020.2 102.5"},
    };
    for (const auto& [text, expected] : cases) EXPECT_EQ(read(text), expected) << text;
}

}  // namespace
}  // namespace orve_xyz_impl
