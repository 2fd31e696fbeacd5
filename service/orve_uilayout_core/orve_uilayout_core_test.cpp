#include "orve_uilayout_core.h"

#include <gtest/gtest.h>
#include <sys/ptrace.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <csignal>
#include <set>

#include "support/digest.h"
#include "support/file.h"
#include "support/format.h"
#include "test_package.h"

namespace orve_uilayout_core {
namespace {

namespace fs = std::filesystem;
using support::fill;
using support::readFile;
using support::replaceFile;

struct Snapshots : testing::Test {
    support::TemporaryFolder home;
    // Not absolute, since the first folder named like a release counts, and the build may lie in one.
    fs::path folder = fs::relative(home.path()) / "R27" / "pl-PL" / "support";
    fs::path active = folder / "gcad.cuix", broken = folder / "gcad.cuix.orve-broken";

    Snapshots() { fs::create_directories(folder); }
    ~Snapshots() override {
        registry() = [](const std::string&) { return std::nullopt; };
    }

    // The contents of all files that somebody would take for a whole one.
    std::set<std::string> kept() const {
        std::set<std::string> found;
        for (const auto& entry : fs::recursive_directory_iterator(folder)) {
            const auto path = entry.path();
            if (path.extension() != ".cuix" && path != broken) continue;
            EXPECT_TRUE(zdrowy(path)) << path;
            found.insert(support::sha256OfFile(path));
        }
        return found;
    }
    // A copy for each of the last starts, an hour between them, and the oldest state of all.
    void work(unsigned starts) {
        makePackage(active, 0);
        EXPECT_TRUE(zapewnij_baseline(active));
        const auto first = fs::last_write_time(active);
        for (unsigned i = 1; i <= starts; ++i) {
            makePackage(active, i);
            fs::last_write_time(active, first + std::chrono::hours(i));
            EXPECT_TRUE(odswiez(active, std::to_string(i)));
        }
    }
};

TEST_F(Snapshots, areTakenOfWholePackagesOnly) {
    makePackage(active, 0);
    const auto whole = readFile(active);
    auto damaged = whole;
    damaged[whole.size() / 2] ^= 1;
    const auto named = [&](std::string_view name) {
        return support::ZipWriter().add(name, whole).finish();  // packed already
    };
    const std::pair<std::string, bool> packages[] = {{whole, true},
                                                     {whole.substr(0, whole.size() - 100), false},
                                                     {damaged, false},
                                                     {named("sub/MENU.CUI"), true},
                                                     {named("menu.cuix"), false},
                                                     {support::ZipWriter().add("menu.cui", "").finish(), false}};
    for (const auto& [bytes, healthy] : packages) {
        replaceFile(active, bytes);
        EXPECT_EQ(zdrowy(active), healthy) << &bytes - &packages[0].first;
        EXPECT_EQ(odswiez(active, "1").has_value(), healthy);
        fs::remove_all(folder / BACKUP_DIRNAME);
    }
    EXPECT_FALSE(zdrowy(""));
    EXPECT_FALSE(zdrowy(folder));
}

TEST_F(Snapshots, surviveTheRestoreOfOneOfThem) {
    work(RING_MAX);
    const auto before = wersje(active);
    ASSERT_EQ(before.size(), RING_MAX + 1);
    for (const auto& version : before) {
        EXPECT_EQ(przywroc(active, version.sciezka).message, "przywrocono");
        EXPECT_EQ(readFile(active), readFile(version.sciezka));
        for (const auto* start : {"a", "b"}) EXPECT_EQ(odswiez(active, start), std::nullopt);
    }
    EXPECT_TRUE(std::ranges::equal(wersje(active), before, {}, &Version::sciezka, &Version::sciezka));
}

TEST_F(Snapshots, areChosenByAgeAndHealth) {
    EXPECT_EQ(najnowszy_zdrowy(active), std::nullopt);
    work(2);
    const auto backup = katalog_backup(active);
    EXPECT_EQ(najnowszy_zdrowy(active), backup / "snap-2.cuix");
    replaceFile(backup / "snap-2.cuix", "torn");
    EXPECT_EQ(najnowszy_zdrowy(active), backup / "snap-1.cuix");
    replaceFile(backup / "snap-1.cuix", "torn");
    EXPECT_EQ(najnowszy_zdrowy(active), backup / "baseline.cuix");
    fs::create_directory(backup / "snap-3.cuix");
    EXPECT_EQ(std::ranges::count(wersje(active), true, &Version::zdrowy), 1);

    const auto now = readFile(active);
    EXPECT_EQ(przywroc(active, "").message, "brak zrodla przywrocenia");
    EXPECT_EQ(przywroc(active, backup / "snap-1.cuix").message, "wybrana wersja nie jest zdrowa (uszkodzony cuix)");
    EXPECT_FALSE(przywroc(active, active).ok);
    EXPECT_EQ(readFile(active), now);
    EXPECT_FALSE(fs::exists(broken));
}

// Stops the work at each of its system calls. What lies on the disk there is what it leaves when it is killed there.
void stopEverywhere(const std::function<bool()>& work, const std::function<void()>& look) {
    const auto worker = ::fork();
    if (worker == 0) {
        if (::ptrace(PTRACE_TRACEME, 0, nullptr, nullptr) != 0) ::_exit(2);
        ::raise(SIGSTOP);
        ::_exit(work() ? 0 : 1);
    }
    int status = 0, stops = 0;
    for (; ::waitpid(worker, &status, 0) == worker && WIFSTOPPED(status); ++stops) {
        look();
        ::ptrace(PTRACE_SYSCALL, worker, nullptr, nullptr);
    }
    EXPECT_EQ(status, 0);
    EXPECT_GT(stops, 20);
}

TEST_F(Snapshots, areWholeWheneverTheProgramIsKilled) {
    const std::function<bool()> steps[] = {
        [&] { return zapewnij_baseline(active); }, [&] { return odswiez(active, "1").has_value(); },
        [&] { return przywroc(active, katalog_backup(active) / "snap-1.cuix").ok; },
        [&] { return przywroc(active, broken).ok; },  // takes the restore back
    };
    for (unsigned number = 0; const auto& step : steps) {
        makePackage(active, number++);  // the user has changed the menus
        const auto before = kept();
        stopEverywhere(step, [&] { EXPECT_TRUE(std::ranges::includes(kept(), before)); });
    }
    EXPECT_EQ(kept().size(), 4);
}

// A registry with one profile that has something to keep, and one that has not.
void fillRegistry(std::uint64_t width) {
    registry() = [width](const std::string& path) -> std::optional<RegistryKey> {
        if (path.ends_with("\\R27\\pl-PL\\Profiles")) return RegistryKey{.subkeys = {"Żuraw", "Empty"}};
        if (path.ends_with("\\Profiles\\Żuraw\\Toolbars"))
            return RegistryKey{.values = {{"Width", width},
                                          {"", "C:\\menu"},
                                          {"Names", std::vector<std::string>{"a", "b"}},
                                          {"Raw", RegistryKey::Bytes{"\x01"
                                                                     "A\t\\\xff'"}},
                                          {"Nothing", RegistryKey::Bytes{}}}};
        if (path.ends_with("\\Menus")) return RegistryKey{};
        return {};
    };
}

TEST_F(Snapshots, holdTheLayoutOfTheProfiles) {
    EXPECT_FALSE(zapewnij_uklad_baseline(active));
    EXPECT_EQ(odswiez_uklad(active, "0"), std::nullopt);
    fillRegistry(18446744073709551615u);
    EXPECT_EQ(readFile(odswiez_uklad(active, "0").value()),
              R"({"Żuraw": {"Toolbars": {"": "C:\\menu", "Names": ["a", "b"], "Nothing": null, )"
              R"("Raw": "b\"\\x01A\\t\\\\\\xff'\"", "Width": 18446744073709551615}}})");
    EXPECT_EQ(odswiez_uklad(folder / "R27", "1"), std::nullopt);

    const auto backup = katalog_backup(active);
    fs::remove(backup / "uklad-0.json");
    EXPECT_TRUE(zapewnij_uklad_baseline(active));
    EXPECT_FALSE(zapewnij_uklad_baseline(active));
    EXPECT_TRUE(readFile(backup / "uklad-baseline.json").starts_with("{\n \"Żuraw\": {\n  \"Toolbars\": {\n"));
    EXPECT_EQ(odswiez_uklad(active, "1"), std::nullopt);  // as it was at first

    for (std::size_t width = 1; width <= RING_MAX + 2; ++width) {
        fillRegistry(width);
        EXPECT_TRUE(odswiez_uklad(active, std::to_string(width)));
        EXPECT_EQ(odswiez_uklad(active, "9"), std::nullopt);
    }
    replaceFile(backup / "uklad-7.json", "{");
    EXPECT_TRUE(odswiez_uklad(active, "8"));
    std::set<std::string> names;
    for (const auto& entry : fs::directory_iterator(backup)) names.insert(entry.path().filename());
    EXPECT_EQ(names, (std::set<std::string>{"uklad-4.json", "uklad-5.json", "uklad-6.json", "uklad-7.json",
                                            "uklad-8.json", "uklad-baseline.json"}));
}

}  // namespace
}  // namespace orve_uilayout_core
