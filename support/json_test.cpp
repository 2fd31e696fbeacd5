#include "support/json.h"

#include <gtest/gtest.h>

#include <cmath>

#include "support/error.h"

namespace {

using support::Json;
using support::readJson;
using support::writeJson;

TEST(Json, IsWrittenInEveryForm) {
    const Json value = Json::Object{{"ż", 1.0},
                                    {"warstwa_Z", Json::Array{true, {}, 1e16, 18446744073709551615u}},
                                    {"warstwa__", Json::Object()},
                                    {"a", Json::Array()},
                                    {"\"\\/\x7f\x1f\r\n", "Ł😀"}};
    EXPECT_EQ(
        writeJson(value, {.ascii = true}),
        R"({"\"\\/\u007f\u001f\r\n":"\u0141\ud83d\ude00","a":[],"warstwa_Z":[true,null,1e+16,18446744073709551615],)"
        R"("warstwa__":{},"\u017c":1.0})");
    EXPECT_EQ(writeJson(value, {.comma = ", ", .colon = ": "}),
              "{\"\\\"\\\\/\x7f\\u001f\\r\\n\": \"Ł😀\", \"a\": [], "
              "\"warstwa_Z\": [true, null, 1e+16, 18446744073709551615], \"warstwa__\": {}, \"ż\": 1.0}");
    EXPECT_EQ(writeJson(Json::Object{{"rynek", "DE"}, {"narzedzia", Json::Array{1, Json::Object()}}},
                        {.indent = 2, .lineEnd = "\r\n"}),
              "{\r\n  \"narzedzia\": [\r\n    1,\r\n    {}\r\n  ],\r\n  \"rynek\": \"DE\"\r\n}");
    EXPECT_EQ(writeJson(Json::Object{{"b", "x"}, {"a", "y"}}, {.indent = 0}), "{\n\"a\": \"y\",\n\"b\": \"x\"\n}");
}

TEST(Json, KeepsWhatItRead) {
    const std::string_view same[] = {R"({"a":12345678901234567890123,"b":[1,1.0,-0,1E5,0.10],"c":"Ł\u0000"})",
                                     "[NaN,Infinity,-Infinity]", "null", R"("\"\\/")"};
    for (const auto text : same) EXPECT_EQ(writeJson(readJson(text)), text);
    EXPECT_EQ(writeJson(readJson("\uFEFF\t{\"k\" : {\"x\":1}, \"a\":0, \"k\":{\"y\":\"\\ud83d\\ude00\"}}\r\n")),
              R"({"a":0,"k":{"y":"😀"}})");
}

TEST(Json, RefusesWhatIsNone) {
    const std::string_view broken[] = {
        "",           " ",       "{ to nie json", "[1,]",   "{\"a\":1,}",  "{a:1}",    "'a'",
        "[1",         "[1 2]",   "1 2",           "[01]",   "[1.]",        "[+1]",     "[Inf]",
        "[-NaN]",     "[NaN.5]", "//\n1",         "\"\t\"", "\"\\ud83d\"", "\"\xff\"", "\"\xed\xa0\x80\"",
        {"1\0002", 3}};
    for (const auto text : broken) EXPECT_THROW(readJson(text), support::ValueError) << text;
    EXPECT_THROW(readJson("\uFEFF{}", {.skipMark = false}), support::ValueError);
}

TEST(Json, LimitsNesting) {
    const auto nested = [](std::size_t depth) { return std::string(depth, '[') + std::string(depth, ']'); };
    const Json deep = readJson(nested(200));
    EXPECT_EQ(writeJson(Json::Array{deep}), nested(201));
    for (const auto depth : {201, 200'000}) EXPECT_THROW(readJson(nested(depth)), support::ValueError);
}

TEST(Json, GivesItsValues) {
    Json settings = readJson(R"({"schema": 3, "size": 1e2, "rynek": "DE"})");
    EXPECT_EQ(settings.find("size")->number(), 100);
    EXPECT_EQ(settings.find("rynek")->number(), std::nullopt);
    EXPECT_EQ(settings.find("release"), nullptr);
    EXPECT_EQ(Json(1).find("release"), nullptr);
    settings.set("rynek", "RO");
    EXPECT_EQ(*settings.find("rynek")->as<std::string>(), "RO");
    EXPECT_THROW(Json(std::nan("")), support::ValueError);
}

TEST(Json, IsShownInMessages) {
    const std::pair<std::string_view, std::string_view> cases[] = {
        {R"("it's")", "it's"},
        {"true", "True"},
        {"null", "None"},
        {"1e5", "100000.0"},
        {"1e16", "1e+16"},
        {"[NaN, -Infinity]", "[nan, -inf]"},
        {"123456789012345678901", "123456789012345678901"},
        {R"({"b": {}, "a": [1, 2.50, true, null, "it's"]})", R"({'a': [1, 2.5, True, None, "it's"], 'b': {}})"}};
    for (const auto& [text, shown] : cases) EXPECT_EQ(support::fill("%s", readJson(text).value()), shown);
}

}  // namespace
