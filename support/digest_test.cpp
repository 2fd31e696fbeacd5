#include "support/digest.h"

#include <gtest/gtest.h>

#include "support/error.h"
#include "support/file.h"

namespace {

TEST(Digest, OfTextsAndFiles) {
    EXPECT_EQ(support::sha256("Anuluj").substr(0, 12), "49285f002972");
    EXPECT_EQ(support::md5("A|B").substr(0, 6), "685d9b");

    const support::TemporaryFolder folder;
    const auto path = folder.path() / "large";
    support::replaceFile(path, std::string(1'000'000, 'a'));
    EXPECT_EQ(support::sha256OfFile(path), "cdc76e5c9914fb9281a1c7e284d73e67f1809a48a497200e046d39ccc7112cd0");
    EXPECT_THROW(support::sha256OfFile(folder.path() / "none"), support::OSError);
}

TEST(Base64, GoesBothWays) {
    const std::pair<std::string_view, std::string_view> cases[] = {{"", ""},
                                                                   {"f", "Zg=="},
                                                                   {"fo", "Zm8="},
                                                                   {"foo", "Zm9v"},
                                                                   {{"\0\xff\xfe", 3}, "AP/+"},
                                                                   {R"({"jedn":"m"})", "eyJqZWRuIjoibSJ9"}};
    for (const auto& [bytes, text] : cases) {
        EXPECT_EQ(support::toBase64(bytes), text);
        EXPECT_EQ(support::fromBase64(text), bytes);
    }
}

TEST(Base64, IsReadLeniently) {
    const std::pair<std::string_view, std::optional<std::string>> cases[] = {
        {"e3 0=", "{}"},       {"=e=3\n0-=e30", "{}"}, {"e30==", "{}"},     {"e3=0=", "{}"},
        {"e30", std::nullopt}, {"e3=", std::nullopt},  {"e", std::nullopt}, {"to-nie-jest-base64!!!", std::nullopt}};
    for (const auto& [text, bytes] : cases) EXPECT_EQ(support::fromBase64(text), bytes) << text;
}

}  // namespace
