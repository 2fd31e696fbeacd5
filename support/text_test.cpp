#include "support/text.h"

#include <gtest/gtest.h>

#include "support/error.h"

using namespace support;
using Texts = std::vector<std::string_view>;

TEST(Text, KnowsCharactersOfAllAlphabets) {
    int spaces = 0;
    for (char32_t character = 0; character < 0x110000; ++character) spaces += isSpace(character);
    EXPECT_EQ(spaces, 29);
    for (char32_t space : {0x1C, 0x85, 0xA0, 0x202F, 0x3000}) EXPECT_TRUE(isSpace(space));
    EXPECT_FALSE(isSpace(0x200B) || isSpace(0xFEFF));

    EXPECT_TRUE(isDigit(U'٣') && !isDigit(U'²') && !isDigit(U'½'));
    EXPECT_TRUE(isLetterOrDigit(U'²') && isLetterOrDigit(U'½') && isLetterOrDigit(U'ł'));
    EXPECT_FALSE(isLetterOrDigit(0x0301) || isLetterOrDigit(U'_'));
    EXPECT_TRUE(isUpper(U'Ł') && !isUpper(U'ł') && !isUpper(U'1'));
}

TEST(Text, TrimsAndSplitsAtAnyWhiteSpace) {
    EXPECT_EQ(trim("\u00a0\u2007 A-1\u001f\u3000\n"), "A-1");
    EXPECT_EQ(trim("\uFEFF"
                   "DE "),
              "\uFEFF"
              "DE");
    EXPECT_EQ(trim(" \u0085"), "");
    EXPECT_EQ(words("  A\u00a0IE  -\tŚciany "), (Texts{"A", "IE", "-", "Ściany"}));
    EXPECT_EQ(words(" \t"), Texts{});
}

TEST(Text, CaseFollowsTheAlphabetNotTheLocale) {
    for (auto [text, low, high] : {std::tuple{"A-Wall [1]", "a-wall [1]", "A-WALL [1]"},
                                   {"ŁĄKA źdźbło", "łąka źdźbło", "ŁĄKA ŹDŹBŁO"},
                                   {"Maß", "maß", "MASS"},
                                   {"A - TRÄGER", "a - träger", "A - TRÄGER"}}) {
        EXPECT_EQ(lower(text), low);
        EXPECT_EQ(upper(text), high);
        EXPECT_TRUE(sameIgnoringCase(text, low)) << text;
    }
    EXPECT_EQ(lower(std::string(300, 'X') + "Ł"), std::string(300, 'x') + "ł");
    for (auto [a, b] : {std::pair{"MASS", "Maß"}, {"Łąka", "Łąki"}, {"Łąka", "Łąka 2"}, {"A-1", "A_1"}, {"@", "`"}})
        EXPECT_FALSE(sameIgnoringCase(a, b)) << a;
}

TEST(Text, DropsMarks) { EXPECT_EQ(withoutMarks("Ściana 2 łó"), "Sciana 2 ło"); }

TEST(Text, MeasuresInCharacters) {
    EXPECT_EQ(length("Żarówka"), 7u);
    EXPECT_EQ(cut("Dobór zabezpieczenia i spadek napięcia", 31), "Dobór zabezpieczenia i spadek n");
    EXPECT_EQ(cut("Łącz", 2), "Łą");
    EXPECT_EQ(cut("Łą", 2), "Łą");
    EXPECT_EQ(cut("Łą", 0), "");
    EXPECT_EQ(padRight("Łuk", 5), "Łuk  ");
}

TEST(Text, TakesApartAndJoins) {
    EXPECT_EQ(split(";a;;", ';'), (Texts{"", "a", "", ""}));
    EXPECT_EQ(split("", ';'), Texts{""});
    EXPECT_EQ(lines("a\r\n\rb\u0085\n\nc"), (Texts{"a", "", "b\u0085", "", "c"}));
    EXPECT_EQ(lines("a\n"), Texts{"a"});
    EXPECT_EQ(lines(""), Texts{});
    EXPECT_EQ(join(std::vector<std::string>{"a", "", "b"}, ", "), "a, , b");
    EXPECT_EQ(join({"a"}, ", "), "a");
    EXPECT_EQ(replaceAll("aaa%%", "aa", "aab"), "aaba%%");
    EXPECT_EQ(replaceAll("a", "", "b"), "a");
}

TEST(Text, MarksEachBrokenPieceOnce) {
    for (auto [bytes, pieces] : {std::pair{"\xE2\x82", 1},
                                 {"\x82\xAC", 2},
                                 {"\xC0\xAF", 2},
                                 {"\xED\xA0\x80", 3},
                                 {"\xF4\x90\x80\x80", 4},
                                 {"\xF0\x9F\x98", 1}}) {
        std::string marks;
        for (int i = 0; i < pieces; ++i) marks += "\uFFFD";
        EXPECT_FALSE(isUtf8(bytes));
        EXPECT_EQ(repaired(std::string("ł") + bytes + "a😀"), "ł" + marks + "a😀");
    }
}

TEST(Text, DecodesFilesOfUnknownOrigin) {
    EXPECT_EQ(decoded("\uFEFFŁąka"), "Łąka");
    EXPECT_EQ(decoded("\xA3\xB9ka \x80"), "Łąka €");
    EXPECT_EQ(decoded("\xA3\x81"), "£\u0081");  // 0x81 has no meaning in Windows-1250
    std::string every;
    for (int code = 0x80; code < 0x100; ++code)
        if (fromWindows1250(std::string(1, static_cast<char>(code)))) every += static_cast<char>(code);
    EXPECT_EQ(length(fromWindows1250(every).value()), 123u);

    EXPECT_EQ(plainText({"1;2\r\n\x1A\0\0", 8}), "1;2\r\n");
    EXPECT_THROW(plainText({"1\0;\0", 4}), ValueError);
}
