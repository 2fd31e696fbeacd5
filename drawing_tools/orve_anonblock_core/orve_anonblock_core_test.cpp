/*
 * Tests the rounding, grouping and naming of anonymous blocks with small definitions made on the
 * spot, and runs the module's own self-test as one more case. Rounding is seen through the
 * fingerprint's sum of diagonals, because the function that does it is local to its source file.
 */
#include "orve_anonblock_core.h"

#include <gtest/gtest.h>

#include <limits>

// The header does not declare this function, so the signature here must be kept equal to its
// definition by hand.
extern "C" int orve_anonblock_core_selftest();

namespace orve_anonblock_core {
namespace {

TEST(AnonymousBlocks, SelfTest) { EXPECT_EQ(orve_anonblock_core_selftest(), 0); }

TEST(AnonymousBlocks, FingerprintsKeepFourDigits) {
    constexpr double kNone = std::numeric_limits<double>::quiet_NaN();
    for (const auto& [size, kept] : {std::pair(59.504, 59.5),
                                     {1234.5, 1234},  // a half goes to the even neighbour
                                     {1235.5, 1236},
                                     {10.205, 10.2},
                                     {0.0123456, 0.01235},
                                     {9.9996, 10},
                                     {-59.504, -59.5},
                                     {0, 0},
                                     {kNone, 0}})
        EXPECT_DOUBLE_EQ(odcisk({.encje = {size}}).diagonals, kept) << size;
    // The entity without a diagonal counts in `ile` but not in the sum, and the missing frame
    // sizes stay empty instead of becoming 0.
    EXPECT_EQ(odcisk({.encje = {1, std::nullopt}}), (Fingerprint{.ile = 2, .diagonals = 1}));
}

TEST(AnonymousBlocks, LargeGroupsComeFirstThenThoseOfTheSmallestName) {
    const auto sized = [](double size) { return Definition{.encje = {size}, .bbox = {size, size}}; };
    std::string order;
    for (const auto& group :
         pogrupuj({{"*U3", sized(1)}, {"*U253", sized(2)}, {"*u1", sized(3)}, {"*U7", sized(3)}, {"*X1", sized(3)}})) {
        for (const auto& nazwa : group.nazwy) order += nazwa + " ";
        order += "| ";
    }
    // *X1 has the size of the first group but is not anonymous. Names compare as text, so *U253
    // comes before *U3, and a capital U before a small one.
    EXPECT_EQ(order, "*U7 *u1 | *U253 | *U3 | ");
}

TEST(AnonymousBlocks, TypedNamesBecomeNamesOfBlocks) {
    // A non-breaking space separates words too. When nothing is left, the default comes back as it
    // is, without capitals or underscores.
    for (const auto& [typed, stem] : {std::pair("  oprawa  awaryjna ", "OPRAWA_AWARYJNA"),
                                      {"ścienna\u00A0straße", "ŚCIENNA_STRASSE"},
                                      {"__a__b,c`d__", "A_B_C_D"},
                                      {"typ-1.2 (nowy)", "TYP-1.2_(NOWY)"},
                                      {" _*_ ", "mój domyślny"}})
        EXPECT_EQ(oczysc_rdzen(typed, "mój domyślny"), stem);
    EXPECT_EQ(nazwa_dla_grupy(9, {"A_09", "A_10"}, "A"), "A_11");
    EXPECT_EQ(nazwa_dla_grupy(99, {"A_99"}, "A"), "A_100");
}

}  // namespace
}  // namespace orve_anonblock_core
