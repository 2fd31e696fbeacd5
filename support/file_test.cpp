#include "support/file.h"

#include <gtest/gtest.h>
#include <sys/resource.h>
#include <sys/stat.h>
#include <unistd.h>

#include <csignal>

#include "support/error.h"

namespace {

namespace fs = std::filesystem;

std::vector<std::string> names(const fs::path& folder) {
    std::vector<std::string> found;
    for (const auto& entry : fs::directory_iterator(folder)) found.push_back(entry.path().filename());
    return found;
}

int rights(const fs::path& path) { return static_cast<int>(fs::status(path).permissions()); }

TEST(File, IsReadWholeWithinALimit) {
    const support::TemporaryFolder folder;
    const auto path = folder.path() / "ł.bin";
    const std::string bytes = std::string(200'000, 'a') + "\r\n" + '\0' + "\xff";
    support::replaceFile(path, bytes);
    EXPECT_EQ(support::readFile(path, bytes.size()), bytes);
    EXPECT_THROW(support::readFile(path, bytes.size() - 1), support::OSError);
    EXPECT_THROW(support::readFile(folder.path()), support::OSError);
    EXPECT_THROW(support::readFile(folder.path() / "none"), support::OSError);
}

TEST(File, ReplacedKeepsItsRightsAndLeavesNothingBeside) {
    const support::TemporaryFolder folder;
    const auto path = folder.path() / "current.json";
    const auto mask = ::umask(027);
    support::replaceFile(path, "new");
    ::umask(mask);
    EXPECT_EQ(rights(path), 0640);

    fs::permissions(path, fs::perms{0604});
    support::replaceFile(path, "newer");
    EXPECT_EQ(rights(path), 0604);
    EXPECT_EQ(support::readFile(path), "newer");
    if (::chown(path.c_str(), 1, 2) == 0) {  // only root can try this
        support::replaceFile(path, "newer");
        struct stat now = {};
        EXPECT_EQ(::stat(path.c_str(), &now), 0);
        EXPECT_EQ(std::pair(now.st_uid, now.st_gid), std::pair(uid_t{1}, gid_t{2}));
        EXPECT_EQ(rights(path), 0604);
    }

    const auto link = folder.path() / "link";
    fs::create_symlink(path, link);
    support::replaceFile(link, "own");
    EXPECT_EQ(support::readFile(path), "newer");
    EXPECT_EQ(names(folder.path()).size(), 2);
}

TEST(File, CopiedKeepsItsTimesAndRights) {
    const support::TemporaryFolder folder;
    const auto open = names("/proc/self/fd").size();
    const auto from = folder.path() / "menu", to = folder.path() / "copy";
    support::replaceFile(from, std::string(200'000, 'a'));
    support::replaceFile(to, "old");
    fs::permissions(from, fs::perms{0640});
    const auto time = fs::last_write_time(from) - std::chrono::hours(30);
    fs::last_write_time(from, time);

    EXPECT_FALSE(support::copyFile(from, to, [&](auto& copy) {
        EXPECT_EQ(support::readFile(copy), support::readFile(from));
        return false;
    }));
    EXPECT_EQ(support::readFile(to), "old");
    EXPECT_TRUE(support::copyFile(from, to));
    EXPECT_EQ(support::readFile(to), support::readFile(from));
    EXPECT_EQ(fs::last_write_time(to), time);
    EXPECT_EQ(rights(to), 0640);
    EXPECT_EQ(names(folder.path()).size(), 2);
    EXPECT_EQ(names("/proc/self/fd").size(), open) << "files that stay open";
}

TEST(File, ThatCannotBeWrittenLeavesTheOldOne) {
    const support::TemporaryFolder folder;
    const auto path = folder.path() / "layout.json";
    support::replaceFile(path, "old");

    rlimit before = {};
    ::getrlimit(RLIMIT_FSIZE, &before);
    const auto signal = std::signal(SIGXFSZ, SIG_IGN);
    const rlimit small = {1000, before.rlim_max};
    ::setrlimit(RLIMIT_FSIZE, &small);  // as a full disk: the first part is written, the rest refused
    EXPECT_THROW(support::replaceFile(path, std::string(5000, 'x')), support::OSError);
    ::setrlimit(RLIMIT_FSIZE, &before);
    std::signal(SIGXFSZ, signal);

    fs::permissions(folder.path(), fs::perms::all);
    fs::permissions(path, fs::perms{0444});
    const auto user = ::geteuid();
    EXPECT_EQ(::seteuid(user ? user : 65534), 0);  // for root no file is protected
    EXPECT_THROW(support::replaceFile(path, "x"), support::OSError);
    EXPECT_EQ(::seteuid(user), 0);

    EXPECT_THROW(support::replaceFile(folder.path(), "x"), support::OSError);
    EXPECT_THROW(support::replaceFile(folder.path() / "none" / "file", "x"), support::OSError);
    EXPECT_EQ(support::readFile(path), "old");
    EXPECT_EQ(names(folder.path()), std::vector<std::string>{"layout.json"});
}

TEST(File, TemporaryFolderGoesWithItsContent) {
    fs::path path;
    {
        const support::TemporaryFolder folder("rynek_");
        path = folder.path();
        EXPECT_EQ(path.filename().string().substr(0, 6), "rynek_");
        fs::create_directories(path / "inst");
        support::replaceFile(path / "inst" / "file", "x");
    }
    EXPECT_FALSE(fs::exists(path));
}

TEST(File, FolderOfALibraryAndOfTheProgram) {
    EXPECT_EQ(support::folderOf(&names), fs::read_symlink("/proc/self/exe").parent_path());
    EXPECT_TRUE(fs::exists(support::folderOf(&support::homeFolder) / "liborve_support.so"));
}

TEST(File, IsFoundByAPathAsPeopleTypeIt) {
    using std::filesystem::path;
    for (auto& [typed, meant] :
         {std::pair(" a b.txt ", path("a b.txt")), std::pair("'/tmp/a b'", path("/tmp/a b")),
          std::pair("\"C.TXT\"", path("C.TXT")), std::pair("it's", path("it's")),
          std::pair("~/a.txt", support::homeFolder() / "a.txt"), std::pair("'~'", support::homeFolder()),
          std::pair("~a", path("~a")), std::pair("", path())})
        EXPECT_EQ(support::typedPath(typed), meant);
}

}  // namespace
