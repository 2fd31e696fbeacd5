#include "orve_boot.h"

#include <gtest/gtest.h>

#include <cstdlib>

#include "host/testing.h"
#include "support/clock.h"
#include "support/error.h"
#include "support/file.h"
#include "support/text.h"

namespace {

struct Boot : testing::Test {
    support::TemporaryFolder folder;
    Boot() {
        host::test::reset();
        ::setenv("ORVE_HOME", (folder.path() / "home").c_str(), 1);
    }
};

TEST_F(Boot, ModuleThatFailsToLoadIsReportedAndTheRestGoOn) {
    support::replaceFile(folder.path() / "orve_a_broken_impl.so", "no library");
    for (const std::string module : {"orve_debug_impl", "orve_ui_core", "orve_texts", "orve_market", "orve_boot"})
        create_symlink(orve_boot::modulesFolder() / (module + ".so"), folder.path() / (module + ".so"));
    orve_boot::loadModules(folder.path());
    auto printed = host::test::run("ORVE_DEBUG\n");
    for (const auto* part : {"orve_a_broken_impl could not be loaded: ", "Tryb debug: WLACZONY"})
        EXPECT_NE(printed.find(part), printed.npos) << part;
    EXPECT_TRUE(orve_boot::debug_wlaczony());
}

TEST_F(Boot, LogsStaySmallAndKeepNoSecrets) {
    ::setenv("TZ", "CET-1", 1);
    ::tzset();
    support::holdClock(std::chrono::system_clock::time_point());
    for (int i = 0; i < 5000; ++i) orve_boot::slad("ORVE_X", "layer not read", "object " + std::to_string(i));
    orve_boot::blad("ORVE_X", support::OSError("https://ann:word@maps.example/wms?token=abc&x=1 is\nsilent"));
    auto log = support::readFile(orve_boot::bledy_path());
    auto lines = support::split(log, '\n');
    ASSERT_EQ(lines.size(), 6);  // the 1st, 10th, 100th and 1000th of the loop, the report, the end of the file
    EXPECT_TRUE(lines[0].starts_with("1970-01-01 01:00:00 ")) << lines[0];  // as the user's clock
    support::holdClock({});
    EXPECT_TRUE(lines[3].ends_with("layer not read: object 999 (1000 times)")) << lines[3];
    EXPECT_TRUE(lines[4].ends_with("ORVE_X: OSError: https://maps.example/wms is silent")) << lines[4];

    EXPECT_EQ(orve_boot::withoutSecrets(
                  R"({"a": "https://ann:w@rd@maps.example/wms?token=abc", "b": "http://x.example"} ://)"),
              R"({"a": "https://maps.example/wms", "b": "http://x.example"} ://)");

    for (int i = 0; i < 3000; ++i) orve_boot::slad("ORVE_X", std::to_string(i) + std::string(900, 'x'));
    EXPECT_LT(file_size(orve_boot::bledy_path()), 500'000);
}

TEST_F(Boot, SettingsSurviveAndDamageMeansDefaults) {
    EXPECT_EQ(orve_boot::kanal(), "stable");
    orve_boot::kanal_ustaw("test");
    orve_boot::debug_ustaw(true);
    auto id = orve_boot::guid();
    EXPECT_EQ(orve_boot::kanal(), "test");
    EXPECT_EQ(orve_boot::guid(), id);
    support::replaceFile(orve_boot::install_dir() / "ustawienia.json", "{");
    EXPECT_EQ(orve_boot::kanal(), "stable");
    orve_boot::kanal_ustaw("test");
    EXPECT_EQ(support::readFile(orve_boot::install_dir() / "ustawienia.json.uszkodzony"), "{");

    ::unsetenv("ORVE_HOME");
    EXPECT_EQ(orve_boot::install_dir(), support::homeFolder() / ".local/share/orve")
        << "where the settings of users lie";
    ::setenv("ORVE_HOME", "/proc/nowhere", 1);
    EXPECT_THROW(orve_boot::kanal_ustaw("test"), std::exception);
    orve_boot::slad("ORVE_X", "cannot be written");
    orve_boot::zdarzenie("ORVE_X");
}

}  // namespace
