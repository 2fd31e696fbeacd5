#include "support/number.h"

#include <gtest/gtest.h>

#include <cmath>
#include <limits>

using namespace support;

constexpr double kInfinite = std::numeric_limits<double>::infinity();

TEST(Number, ReadsWhatPeopleWrite) {
    struct Case {
        std::string_view text;
        std::optional<double> real;
        std::optional<std::int64_t> whole = {};
    };
    for (const auto& [text, real, whole] : {
             Case{"+3", 3, 3},
             {"\u00a0-007\t", -7, -7},
             {"1_000", 1000, 1000},
             {"٣", 3, 3},
             {"9223372036854775808", 9223372036854775808.0},
             {".5", 0.5},
             {"5.", 5},
             {"1e3", 1000},
             {"1e400", kInfinite},
             {"-1e400", -kInfinite},
             {"1e-400", 0},
             {"Infinity", kInfinite},
             {"", {}},
             {"+", {}},
             {"+-3", {}},
             {"0x10", {}},
             {"2,5", {}},
             {"1 000", {}},
             {"1__0", {}},
             {"1_", {}},
             {"1_.5", {}},
             {"12 m", {}},
             {"nan(1)", {}},
         }) {
        EXPECT_EQ(readReal(text), real) << text;
        EXPECT_EQ(readWhole(text), whole) << text;
    }
    EXPECT_TRUE(std::isnan(readReal("nan").value()));
}

TEST(Number, ShortestReadsBackAndShowsThatItIsReal) {
    for (auto [value, text] : {std::pair{24.0, "24.0"},
                               {100000.0, "100000.0"},
                               {9999999999999998.0, "9999999999999998.0"},
                               {1e16, "1e+16"},
                               {0.0001, "0.0001"},
                               {0.00001, "1e-05"},
                               {-0.0, "-0.0"},
                               {100 * 0.0205, "2.0500000000000003"},
                               {-kInfinite, "-inf"},
                               {-std::nan(""), "nan"}})
        EXPECT_EQ(shortest(value), text);
}

TEST(Number, TiesOfTheBinaryValueGoToTheEvenDigit) {
    struct Case {
        double value;
        int decimals;
        std::string_view text;
        double number;
    };
    for (const auto& [value, decimals, text, number] : {
             Case{2.5, 0, "2", 2},
             {0.125, 2, "0.12", 0.12},
             {0.005, 2, "0.01", 0.01},
             {2.675, 2, "2.67", 2.67},
             {12.345, 2, "12.35", 12.35},
             {-0.04, 1, "-0.0", 0},
             {1e22, 1, "10000000000000000000000.0", 1e22},
         }) {
        EXPECT_EQ(fixed(value, decimals), text);
        EXPECT_EQ(rounded(value, decimals), number) << text;
    }
    EXPECT_EQ(fixed(-1.7e308, 500).size(), 811u);
}

TEST(Number, GeneralDropsZerosAndChangesToExponents) {
    EXPECT_EQ(general(5), "5");
    EXPECT_EQ(general(1000000), "1e+06");
    EXPECT_EQ(general(123456.5), "123456");
    EXPECT_EQ(general(12345.6, 4), "1.235e+04");
    EXPECT_EQ(trimmed(1200, 1), "1200");
    EXPECT_EQ(trimmed(1200, 0), "1200");
}
