#pragma once

#include <cstddef>
#include <filesystem>
#include <functional>
#include <string>
#include <string_view>

namespace support {

// The whole file; throws OSError when it cannot be read or is larger than `most` bytes.
std::string readFile(const std::filesystem::path&, std::size_t most = std::size_t{512} << 20);
// The same for a file of any size, which is handed over piece by piece.
void readPieces(const std::filesystem::path&, const std::function<void(std::string_view)>& take);

// Writes beside the target and swaps in, so that no reader ever sees half a file and a failure leaves the old one.
// The new file has the group and the rights of the old one; a link is replaced, not followed. `ending` is that of the
// temporary name. Throws OSError.
void replaceFile(const std::filesystem::path&, std::string_view bytes, std::string_view ending = ".tmp");
// Copies a file of any size with its times and rights, and swaps it in the same way. Before that, `approve` can look at
// the finished copy; when it refuses, the answer is false and the old file stays.
bool copyFile(const std::filesystem::path& from, const std::filesystem::path& to,
              const std::function<bool(const std::filesystem::path& copy)>& approve = {});

// Whoever wants the same file waits until the scope ends, but ten seconds at most: some programs lock a file for as
// long as they show it. It may be replaced meanwhile, so look at it again behind the wait.
class FileLock {
public:
    explicit FileLock(const std::filesystem::path&);
    ~FileLock();
    FileLock(const FileLock&) = delete;
    FileLock& operator=(const FileLock&) = delete;

private:
    int file_;
};

// A new folder of its own in the system's temporary folder, removed with all it holds at the end of the scope.
class TemporaryFolder {
public:
    explicit TemporaryFolder(std::string_view prefix = "orve-");
    ~TemporaryFolder();
    TemporaryFolder(const TemporaryFolder&) = delete;
    TemporaryFolder& operator=(const TemporaryFolder&) = delete;
    const std::filesystem::path& path() const { return path_; }

private:
    std::filesystem::path path_;
};

// The folder of the library or program that holds this function: folderOf(&someFunction)
std::filesystem::path folderOf(const void* function);
template <class Result, class... Arguments> std::filesystem::path folderOf(Result (*function)(Arguments...)) {
    return folderOf(reinterpret_cast<const void*>(function));
}

std::filesystem::path homeFolder();
// A path as people type or paste it: with "~" for their home folder, or in quotes of either kind.
std::filesystem::path typedPath(std::string_view typed);
// For files that must outlive the program: $TMPDIR, or else this folder.
std::filesystem::path temporaryFiles(const std::filesystem::path& otherwise = "/var/tmp");

}  // namespace support
