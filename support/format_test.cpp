#include "support/format.h"

#include <gtest/gtest.h>

#include <cmath>

#include "support/error.h"

using namespace support;

TEST(Format, ShowsValues) {
    const Value nested = Value::Map{{{"a", Value::List{{1, 2.5, true, {}}}}}};
    for (const auto& [value, plain, inQuotes] : {
             std::tuple<Value, std::string_view, std::string_view>{"it's", "it's", R"("it's")"},
             {"A - opisy", "A - opisy", "'A - opisy'"},
             {R"(a'b"\)", R"(a'b"\)", R"('a\'b"\\')"},
             {"Ł\n\u00a0\u200b", "Ł\n\u00a0\u200b", R"('Ł\n\xa0\u200b')"},
             {2.0, "2.0", "2.0"},
             {{}, "None", "None"},
             {Value::Tuple{{255, 0, "x"}}, "(255, 0, 'x')", "(255, 0, 'x')"},
             {Value::Tuple{{1}}, "(1,)", "(1,)"},
             {Value::Tuple{}, "()", "()"},
             {Value::Map{}, "{}", "{}"},
             {nested, "{'a': [1, 2.5, True, None]}", "{'a': [1, 2.5, True, None]}"},
         }) {
        EXPECT_EQ(shown(value), plain);
        EXPECT_EQ(quoted(value), inQuotes);
    }
}

TEST(Format, FillsPlaceholders) {
    struct Case {
        std::string_view form;
        Value value;
        std::string_view text;
    };
    for (const auto& [form, value, text] : {
             Case{"%-24s|", "Łuk", "Łuk                     |"},
             {"%6.2s|", "Łączka", "    Łą|"},
             {"%r", "a'b", "\"a'b\""},
             {"100%% %d", 3.9, "100% 3"},
             {"%d", -0.5, "0"},
             {"%d", 1e20, "100000000000000000000"},
             {"%d", Value::Whole{"12345678901234567890123"}, "12345678901234567890123"},
             {"%02d", true, "01"},
             {"%+05d", 7, "+0007"},
             {"%-05d|", -7, "-7   |"},
             {"%.3d", -7, "-007"},
             {"5 % der", 3, "5  3er"},  // a blank is a flag
             {"%.2f", 2.675, "2.67"},
             {"%08.2f", -2.5, "-0002.50"},
             {"%.1f", 10, "10.0"},
             {"%g", 1000000, "1e+06"},
             {"%.4g", 12345.6, "1.235e+04"},
             {"%e", 2.5, "2.500000e+00"},
             {"%X", 0xBEEF, "BEEF"},
             {"%c", 0x141, "Ł"},
         })
        EXPECT_EQ(fill(form, value), text) << form;
    EXPECT_EQ(fill("%s: %s", "50%n", "%s"), "50%n: %s");
    EXPECT_EQ(fill("%(b)s%% %(a).1f %(b)s", {{"a", 1}, {"b", "ł"}}), "ł% 1.0 ł");
}

TEST(Format, RefusesWhatDoesNotFit) {
    const auto refusal = [](std::string_view form, std::vector<Value> values) {
        try {
            return "no refusal: " + fill(form, values);
        } catch (const Error& error) {
            return error.kind() + ": " + error.what();
        }
    };
    EXPECT_EQ(refusal("%s %s", {1}), "TypeError: not enough arguments for format string");
    EXPECT_EQ(refusal("%s", {1, 2}), "TypeError: not all arguments converted during string formatting");
    EXPECT_EQ(refusal("%d", {"a"}), "TypeError: %d format: a real number is required, not str");
    EXPECT_EQ(refusal("%.2f", {{}}), "TypeError: must be real number, not NoneType");
    EXPECT_EQ(refusal("%x", {1.5}), "TypeError: %x format: an integer is required, not float");
    EXPECT_EQ(refusal("%d", {std::nan("")}), "ValueError: cannot convert float NaN to integer");
    EXPECT_EQ(refusal("%(a)s", {1}), "TypeError: format requires a mapping");
    EXPECT_EQ(refusal("Ł 5 %, ", {1}), "ValueError: unsupported format character ',' (0x2c) at index 5");
    EXPECT_EQ(refusal("50 %", {1}), "ValueError: incomplete format");
    EXPECT_EQ(refusal("%99999999999d", {1}), "ValueError: width too big");
    EXPECT_THROW(fill("%(b)s", {{"a", 1}}), Error);
    EXPECT_THROW(fill("%s", {{"a", 1}}), TypeError);
}
