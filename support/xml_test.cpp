#include "support/xml.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "support/error.h"

namespace {

// What the handler was told: <{space}name attribute=value>text</name>
std::string told(std::string_view bytes, std::size_t piece = std::string_view::npos) {
    std::string all;
    support::XmlReader reader({.begin =
                                   [&](auto space, auto name, auto attributes) {
                                       all.append("<{").append(space).append("}").append(name);
                                       for (const auto key : {"b", "r"})
                                           if (const auto value = attributes[key]; !value.empty())
                                               all.append(" ").append(key).append("=").append(value);
                                       all += ">";
                                   },
                               .end = [&](auto, auto name) { all.append("</").append(name).append(">"); },
                               .text = [&](auto characters) { all += characters; }});
    for (; !bytes.empty(); bytes.remove_prefix(std::min(piece, bytes.size()))) reader.feed(bytes.substr(0, piece));
    reader.finish();
    return all;
}

TEST(Xml, IsDeliveredAsWritten) {
    const std::pair<std::string_view, std::string_view> cases[] = {
        {"<t xml:space=\"preserve\"> a<!--c-->b<![CDATA[ <x> ]]>&lt;&#x142;&amp;lt;\r\n\r</t>",
         "<{}t> ab <x> <ł&lt;\n\n</t>"},
        {"<x:c xmlns:x='u:n' x:r='1' r='2' xmlns='d'><v/></x:c>", "<{u:n}c r=2><{d}v></v></c>"},
        {"\uFEFF<?xml version='1.0' encoding='ISO-8859-2'?>\n<a>ł</a>\n", "<{}a>ł</a>"},
        {"<a b='&lt;\r\n\t&#10;&quot;\">'/>", "<{}a b=<  \n\"\">></a>"},
        {"<a xmlns='d'><b xmlns='e'/><c xmlns=''/><d/></a>", "<{d}a><{e}b></b><{}c></c><{d}d></d></a>"},
        {{"\xFF\xFE<\0a\0>\0B\1<\0/\0a\0>\0", 18}, "<{}a>ł</a>"}};
    for (const auto& [bytes, expected] : cases) {
        EXPECT_EQ(told(bytes), expected);
        EXPECT_EQ(told(bytes, 1), expected);
    }
}

TEST(Xml, RefusesWhatIsBrokenOrDangerous) {
    const std::string broken[] = {
        "",          "<a>",          "<a/><b/>",    "<a/>text",
        "<a></b>",   "<a",           "<a x=1/>",    "<a x='1/>",
        "<p:a/>",    "<a><<b/></a>", "<a>&x;</a>",  "<a>&#0;</a>",
        "<a>\1</a>", "<a>\xff</a>",  "<a><!--</a>", "<!DOCTYPE a [<!ENTITY x 'y'>]><a>&x;</a>"};
    for (const auto& bytes : broken) {
        EXPECT_THROW(told(bytes), support::ValueError) << bytes;
        EXPECT_THROW(told(bytes, 1), support::ValueError) << bytes;
    }

    std::string deep;
    for (int i = 0; i < 100'000; ++i) deep += "<a>";
    EXPECT_THROW(told(deep), support::ValueError);
    EXPECT_THROW(told("<a><!--" + std::string(2 << 20, ' '), 65536), support::ValueError);
}

TEST(Xml, LetsAHandlerThrow) {
    const auto refuse = [](auto...) { throw support::OSError("enough"); };
    EXPECT_THROW(support::readXml("<a><b/></a>", {.begin = refuse}), support::OSError);
}

TEST(Xml, EscapesTexts) {
    EXPECT_EQ(support::xmlText("\1Ł'\t<&>\"\r\uFFFF\xff"), "Ł'\t&lt;&amp;&gt;&quot;\r\uFFFD");
    EXPECT_EQ(support::xmlAttribute("a'b"), "a&apos;b");
}

}  // namespace
