#include "orve_market.h"

#include <gtest/gtest.h>

#include <fstream>
#include <thread>

#include "support/file.h"

extern "C" int orve_market_selftest();

namespace orve_market {
namespace {

const std::string kDeep = std::string(200000, '[') + std::string(200000, ']');

struct Folder {
    support::TemporaryFolder folder;
    std::filesystem::path path = folder.path(), file = path / CURRENT_FILE;

    std::string held(std::string_view name = CURRENT_FILE) const { return support::readFile(path / name); }
    auto files() const {
        using std::filesystem::directory_iterator;
        return std::distance(directory_iterator(path), directory_iterator());
    }
};

TEST(Market, SelfTest) { EXPECT_EQ(orve_market_selftest(), 0); }

TEST(Market, IsReadFromWhateverTheFileHolds) {
    const Folder inst;
    const std::pair<std::string_view, Market> cases[] = {
        {R"({"rynek": "DE"})", Market::DE},
        {R"({"rynek": " ro\u00a0\n"})", Market::RO},
        {"\uFEFF{\"rynek\": \"de\"}", Market::DE},
        {R"({"release": NaN, "schema": 12345678901234567890123, "rynek": "RO"})", Market::RO},
        {R"({"rynek": "DE1"})", Market::PL},
        {R"({"rynek": ["DE"]})", Market::PL},
        {R"([{"rynek": "DE"}])", Market::PL},
        {"{\"rynek\": \"DE\", \"release\": \"\xb3\"}", Market::PL},
        {R"({"rynek": "DE")", Market::PL},
        {"", Market::PL},
        {kDeep, Market::PL},
    };
    for (const auto& [text, market] : cases) {
        support::replaceFile(inst.file, text);
        EXPECT_EQ(rynek(inst.path), market) << text.substr(0, 80);
    }
}

TEST(Market, IsAskedAnew) {
    const Folder inst, other;
    ustaw_rynek("RO", other.path);
    for (int n = 0; n < 100; ++n) {  // written over in place, and mostly too fast for the times of files to tell
        if (n % 20 == 0) std::this_thread::sleep_for(std::chrono::milliseconds(150));
        ASSERT_EQ(rynek(other.path), Market::RO) << n;
        ASSERT_EQ(rynek(inst.path), n ? RYNKI.at((n - 1) % 3) : Market::PL) << n;
        std::ofstream(inst.file) << "{\"rynek\": \"" << code(RYNKI.at(n % 3)) << "\"}";
        ASSERT_EQ(rynek(inst.path), RYNKI.at(n % 3)) << n;
    }
}

TEST(Market, WritingKeepsWhatTheFileHeld) {
    const Folder inst;
    support::replaceFile(inst.file,
                         "\uFEFF{\"rynek\": \"PL\", \"schema\": 12345678901234567890123, \"ż\": {\"b\": [], \"a\": "
                         "[1.50]}}");
    EXPECT_EQ(ustaw_rynek("de", inst.path), Market::DE);
    EXPECT_EQ(inst.held(),
              "{\r\n  \"rynek\": \"DE\",\r\n  \"schema\": 12345678901234567890123,\r\n  \"ż\": {\r\n    \"a\": [\r\n"
              "      1.50\r\n    ],\r\n    \"b\": []\r\n  }\r\n}");
    EXPECT_EQ(inst.files(), 1);

    const std::string damaged[] = {"{\"release\": \"\xb3\"}", "[1]", kDeep};
    for (const auto& text : damaged) {
        support::replaceFile(inst.file, text);
        EXPECT_EQ(ustaw_rynek("ro", inst.path), Market::RO);
        EXPECT_EQ(inst.held(), "{\r\n  \"rynek\": \"RO\"\r\n}");
    }
    EXPECT_EQ(inst.held("current.json.uszkodzony"), damaged[0]);
    EXPECT_EQ(inst.held("current.json.uszkodzony-1"), damaged[1]);
    EXPECT_EQ(inst.held("current.json.uszkodzony-2"), damaged[2]);
}

TEST(Market, WritingThatFailsSaysSoAndLeavesEverything) {
    const Folder inst;
    EXPECT_THROW(ustaw_rynek("DE", inst.path / "missing"), std::exception);
    create_directory(inst.file);  // there, but cannot be read, even by root
    EXPECT_THROW(ustaw_rynek("DE", inst.path), std::exception);
    EXPECT_TRUE(is_directory(inst.file));
    EXPECT_EQ(inst.files(), 1);
}

}  // namespace
}  // namespace orve_market
