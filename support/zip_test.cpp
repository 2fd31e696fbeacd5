#include "support/zip.h"

#include <gtest/gtest.h>

#include "support/digest.h"
#include "support/error.h"
#include "support/file.h"
#include "support/text.h"

namespace {

using support::ZipReader;
using support::ZipWriter;

// Made by other programs.
constexpr std::string_view kSizesBehind =  // as written to a pipe, with a comment at the end
    "UEsDBBQACAAIAAAAIQAAAAAAAAAAAAAAAAAFAAAAcy54bWw72nSkNTtR4SiZFABQSwcI4ayoIAwAAAA/"
    "AAAAUEsBAhQDFAAIAAgAAAAhAOGsqCAMAAAA"
    "PwAAAAUAAAAAAAAAAAAAAIABAAAAAHMueG1sUEsFBgAAAAABAAEAMwAAAD8AAAAGAHJlbWFyaw==";
constexpr std::string_view kEncrypted =
    "UEsDBAoACQAAAMhun13l6KJcEgAAAAYAAAABAAAAc20Ml5cFm0SPa5W1lEJcDit0dFBLBwjl6KJcEgAAAAYAAABQSwECHgMKAAkAAADIbp9d5eiiXB"
    "IA"
    "AAAGAAAAAQAAAAAAAAABAAAApIEAAAAAc1BLBQYAAAAAAQABAC8AAABBAAAAAAA=";

TEST(Zip, GivesBackWhatWasPacked) {
    const support::TemporaryFolder folder;
    const std::string large(200'000, 'x');
    const auto bytes = ZipWriter().add("xl/ł.xml", large).add("[Content_Types].xml", "x").finish();
    EXPECT_LT(bytes.size(), large.size() / 100);
    support::replaceFile(folder.path() / "a.zip", bytes);
    const ZipReader archive(folder.path() / "a.zip");
    EXPECT_EQ(archive.names(), (std::vector<std::string>{"xl/ł.xml", "[Content_Types].xml"}));
    EXPECT_TRUE(archive.has("[Content_Types].xml"));
    EXPECT_FALSE(archive.has("xl/Ł.xml"));
    EXPECT_EQ(archive.read("xl/ł.xml", large.size()), large);
    archive.test(large.size() + 1);
    EXPECT_THROW(archive.read("xl/ł.xml", large.size() - 1), support::ValueError);
    EXPECT_THROW(archive.test(large.size()), support::ValueError) << "all members count";
}

TEST(Zip, ReadsWhatOthersPack) {
    EXPECT_EQ(ZipReader(*support::fromBase64(kSizesBehind)).read("s.xml").substr(0, 7), "łąka ");
    const auto twice =
        support::replaceAll(ZipWriter().add("a1", "old").add("b", "").add("a2", "new").finish(), "a2", "a1");
    EXPECT_EQ(ZipReader(twice).names().size(), 3);
    EXPECT_EQ(ZipReader(twice).read("a1"), "new");
}

TEST(Zip, RefusesDamage) {
    const auto good = ZipWriter().add("a", "text").add("b", "more").finish();
    auto bad = good;
    bad.at(32) ^= '\x10';  // within what "a" holds
    const ZipReader damaged(bad);
    EXPECT_EQ(damaged.read("b"), "more");
    EXPECT_THROW(damaged.read("a"), support::ValueError);
    EXPECT_THROW(damaged.read("none"), support::ValueError);
    EXPECT_THROW(damaged.test(), support::ValueError);
    EXPECT_THROW(ZipReader(*support::fromBase64(kEncrypted)).test(), support::ValueError);

    for (const std::string& bytes : {std::string(), std::string("NOTZIP"), good.substr(0, good.size() - 1)})
        EXPECT_THROW(ZipReader{bytes}, support::ValueError);
    const support::TemporaryFolder folder;
    for (const auto& path : {folder.path(), folder.path() / "none"}) EXPECT_THROW(ZipReader{path}, support::OSError);
}

}  // namespace
