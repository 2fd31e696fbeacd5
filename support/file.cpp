#include "support/file.h"

#include <dlfcn.h>
#include <fcntl.h>
#include <link.h>
#include <pwd.h>
#include <sys/stat.h>
#include <unistd.h>

#include <array>
#include <cerrno>
#include <cstdlib>
#include <random>
#include <system_error>
#include <tuple>

#include "support/clock.h"
#include "support/error.h"
#include "support/text.h"

namespace support {
namespace {

[[noreturn]] void fail(const std::filesystem::path& path, int error = errno) {
    throw OSError(std::generic_category().message(error) + ": " + path.string());
}

// An open file. One that still has a name at the end of the scope is removed.
struct File {
    int number = -1;
    std::filesystem::path unfinished = {};

    File(int opened, std::filesystem::path name) : number(opened), unfinished(std::move(name)) {}
    File(const File&) = delete;
    File& operator=(const File&) = delete;
    ~File() {
        if (number >= 0) ::close(number);
        if (!unfinished.empty()) ::unlink(unfinished.c_str());
    }
};

// Exclusively, so that a link planted under a name that can be guessed is never written through.
File createBeside(const std::filesystem::path& target, std::string_view ending, mode_t rights) {
    std::random_device random;
    while (true) {
        auto name = target.parent_path() / ("orve-" + std::to_string(random()).append(ending));
        const int number = ::open(name.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, rights);
        if (number >= 0) return {number, std::move(name)};
        if (errno != EEXIST) fail(target);
    }
}

// The folder's rights alone would let a protected file be replaced.
void refuseProtected(const std::filesystem::path& path) {
    if (::access(path.c_str(), F_OK) == 0 && ::euidaccess(path.c_str(), W_OK) != 0) fail(path);
}

void write(const File& file, std::string_view bytes, const std::filesystem::path& path) {
    while (!bytes.empty()) {
        const auto count = ::write(file.number, bytes.data(), bytes.size());
        if (count < 0) fail(path);
        bytes.remove_prefix(static_cast<std::size_t>(count));
    }
}

// A drawing of a team stays theirs, whoever saves it; only root can also keep its owner. Network drives and memory
// sticks often refuse all of this, since each of their files has the rights of the drive.
void takeRights(const File& file, const struct stat& old) {
    std::ignore = ::fchown(file.number, -1, old.st_gid);
    std::ignore = ::fchown(file.number, old.st_uid, -1);
    std::ignore = ::fchmod(file.number, old.st_mode & 07777);
}

void swapIn(File& file, const std::filesystem::path& path) {
    // Without it a crash of the machine can leave an empty file under the new name.
    if (::fsync(file.number) != 0) fail(path);
    if (::rename(file.unfinished.c_str(), path.c_str()) != 0) fail(path);
    file.unfinished.clear();
}

}  // namespace

void readPieces(const std::filesystem::path& path, const std::function<void(std::string_view)>& take) {
    const File file(::open(path.c_str(), O_RDONLY | O_CLOEXEC), {});
    if (file.number < 0) fail(path);
    std::array<char, 65536> piece;
    while (true) {
        const auto count = ::read(file.number, piece.data(), piece.size());
        if (count < 0) fail(path);
        if (count == 0) return;
        take({piece.data(), static_cast<std::size_t>(count)});
    }
}

std::string readFile(const std::filesystem::path& path, std::size_t most) {
    std::string bytes;
    std::error_code unknown;
    if (const auto size = std::filesystem::file_size(path, unknown); !unknown) {
        if (size > most) fail(path, EFBIG);
        bytes.reserve(size);
    }
    readPieces(path, [&](std::string_view piece) {
        if (piece.size() > most - bytes.size()) fail(path, EFBIG);
        bytes += piece;
    });
    return bytes;
}

void replaceFile(const std::filesystem::path& path, std::string_view bytes, std::string_view ending) {
    struct stat old = {};
    const bool exists = ::stat(path.c_str(), &old) == 0;
    refuseProtected(path);
    auto file = createBeside(path, ending, exists ? 0600 : 0666);
    if (exists) takeRights(file, old);
    write(file, bytes, path);
    swapIn(file, path);
}

bool copyFile(const std::filesystem::path& from, const std::filesystem::path& to,
              const std::function<bool(const std::filesystem::path& copy)>& approve) {
    struct stat original = {};
    if (::stat(from.c_str(), &original) != 0) fail(from);
    refuseProtected(to);
    auto copy = createBeside(to, ".tmp", 0600);
    readPieces(from, [&](std::string_view piece) { write(copy, piece, to); });
    if (approve && !approve(copy.unfinished)) return false;
    const std::array times{original.st_atim, original.st_mtim};
    if (::fchmod(copy.number, original.st_mode & 07777) != 0 || ::futimens(copy.number, times.data()) != 0) fail(to);
    swapIn(copy, to);
    return true;
}

// Not by flock: a script may hold the file that way while it runs this program.
FileLock::FileLock(const std::filesystem::path& path) : file_(::open(path.c_str(), O_RDWR | O_CLOEXEC | O_NONBLOCK)) {
    struct flock whole = {};
    whole.l_type = F_WRLCK;
    for (int tries = 0; tries < 200 && ::fcntl(file_, F_OFD_SETLK, &whole) != 0 && errno == EAGAIN; ++tries)
        wait(std::chrono::milliseconds(50));
}

FileLock::~FileLock() {
    if (file_ >= 0) ::close(file_);
}

TemporaryFolder::TemporaryFolder(std::string_view prefix) {
    auto name = (std::filesystem::temp_directory_path() / prefix).string() + "XXXXXX";
    if (!::mkdtemp(name.data())) fail(name);
    path_ = name;
}

TemporaryFolder::~TemporaryFolder() {
    std::error_code ignored;
    std::filesystem::remove_all(path_, ignored);
}

std::filesystem::path folderOf(const void* function) {
    Dl_info info = {};
    link_map* library = nullptr;
    ::dladdr1(function, &info, reinterpret_cast<void**>(&library), RTLD_DL_LINKMAP);
    // The program itself has no name there, and its first argument need not be a path.
    const bool program = !library || !*library->l_name;
    return std::filesystem::weakly_canonical(program ? "/proc/self/exe" : library->l_name).parent_path();
}

std::filesystem::path typedPath(std::string_view typed) {
    typed = trim(typed);
    const bool quoted =
        typed.size() > 1 && (typed.front() == '"' || typed.front() == '\'') && typed.front() == typed.back();
    if (quoted) typed = typed.substr(1, typed.size() - 2);
    if (typed == "~") return homeFolder();
    return typed.starts_with("~/") ? homeFolder() / typed.substr(2) : std::filesystem::path(typed);
}

std::filesystem::path homeFolder() {
    if (const char* home = std::getenv("HOME"); home && *home) return home;
    const passwd* user = ::getpwuid(::getuid());
    return user ? user->pw_dir : "/";
}

std::filesystem::path temporaryFiles(const std::filesystem::path& otherwise) {
    const char* chosen = std::getenv("TMPDIR");
    return chosen && *chosen ? std::filesystem::absolute(chosen) : otherwise;
}

}  // namespace support
