#include <gtest/gtest.h>

#include "orve_geoportal_core.h"
#include "support/error.h"
#include "support/format.h"

namespace orve_geoportal_core {
namespace {

Ring box(double x0, double y0, double x1, double y1) { return {{x0, y0}, {x1, y0}, {x1, y1}, {x0, y1}}; }

std::string shown(const std::vector<Length>& lengths) {
    std::string text;
    for (const auto& [parcel, length] : lengths) text += support::fill("%s:%.3f ", parcel, length);
    return text;
}

TEST(Routes, LieInEachParcelWithTheirExactLength) {
    const std::vector<RegisterParcel> row{
        {"2", box(10, 0, 20, 10)}, {"1", box(0, 0, 10, 10)}, {"3", box(20, 0, 30, 10)}};
    const std::vector<RegisterParcel> above{{"A", box(0, 0, 10, 10)}, {"C", box(0, 10, 10, 20)}};
    // The first segment cuts less than a micrometre off the corner of P, and then crosses Q.
    const std::vector<RegisterParcel> grazed{{"Q", box(0.5, -1.5, 1.5, -0.4)}, {"P", box(0, 0, 10, 10)}};
    const struct {
        Polyline route;
        std::span<const RegisterParcel> parcels;
        std::string lengths, order;
    } rows[] = {
        {{{-5, 5}, {25, 5}}, row, "2:10.000 1:10.000 3:5.000 ", "1:10.000 2:10.000 3:5.000 "},
        {{{25, 5}, {-5, 5}}, row, "2:10.000 1:10.000 3:5.000 ", "3:5.000 2:10.000 1:10.000 "},
        {{{5, 5}, {25, 5}, {25, 8}, {5, 8}}, row, "2:20.000 1:10.000 3:13.000 ", "1:10.000 2:20.000 3:13.000 "},
        {{{-5, -5}, {15, 15}}, std::span(row).subspan(1, 1), "1:14.142 ", "1:14.142 "},  // through two corners
        {{{10, -5}, {10, 15}}, row, "2:10.000 ", "2:10.000 "},                           // along a shared border
        {{{-5, 10}, {15, 10}}, above, "C:10.000 ", "C:10.000 "},
        {{{-1, 1.0000001}, {1.0000001, -1}, {5, 5}}, grazed, "Q:1.428 P:6.009 ", "P:6.009 Q:1.428 "},
        {{{5, 5}, {5, 5}}, row, "", ""},
        {{{5, 5}}, row, "", ""},
    };
    for (const auto& [route, parcels, lengths, order] : rows) {
        EXPECT_EQ(shown(dlugosc_w_dzialkach_klip(route, parcels)), lengths);
        EXPECT_EQ(shown(kolejnosc_na_trasie(route, parcels)), order);
    }
}

TEST(Routes, AddUpInOneRowForEachParcelAndGroup) {
    const std::vector<RegisterParcel> parcels{{"9", box(10, 0, 20, 10)}, {"10", box(0, 0, 10, 10)}};
    const std::vector<Element> lines{
        {"G1", {{-5, 5}, {25, 5}}}, {"G2", {{-5, 2}, {15, 2}}}, {"G1", {{2, 1}, {2, 9.125}}}};
    std::string text;
    for (const auto& [parcel, group, length] : tabela_zajetosci_klip(lines, parcels))
        text += support::fill("%s %s %s\n", parcel, group, length);
    EXPECT_EQ(text, "10 G1 18.12\n10 G2 10.0\n9 G1 10.0\n9 G2 5.0\n");
}

TEST(Routes, AreCutIntoPiecesThatMeet) {
    const auto pieces = kawalki_trasy(Polyline{{0, 0}, {301, 0}, {301, 150}, {301, 150}});
    ASSERT_EQ(pieces.size(), 5U);
    EXPECT_EQ(pieces[0], (Polyline{{0, 0}, {301. / 3, 0}}));
    EXPECT_EQ(pieces[1][0], pieces[0][1]);
    EXPECT_EQ(pieces[3], (Polyline{{301, 0}, {301, 150}}));
    EXPECT_EQ(pieces[4], (Polyline{{301, 150}, {301, 150}}));
    EXPECT_TRUE(kawalki_trasy(Polyline{{0, 0}}, 0).empty());
    EXPECT_THROW(kawalki_trasy(Polyline{{0, 0}, {1, 0}}, 0), support::ZeroDivisionError);
}

}  // namespace
}  // namespace orve_geoportal_core
