#pragma once

#include <cstddef>
#include <filesystem>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace support {

// An archive opened for reading. Everything throws ValueError for a damaged archive, and OSError for a file that
// cannot be read. Sizes are counted while unpacking, never believed.
class ZipReader {
public:
    static constexpr std::size_t kMostUnpacked = std::size_t{256} << 20;

    explicit ZipReader(const std::filesystem::path&);
    explicit ZipReader(std::string bytes);
    ~ZipReader();
    ZipReader(ZipReader&&) noexcept;
    ZipReader& operator=(ZipReader&&) noexcept;

    std::vector<std::string> names() const;  // in the archive's order
    bool has(std::string_view name) const;
    // A member whole, its checksum tested; a name that occurs twice means the last one.
    std::string read(std::string_view name, std::size_t most = kMostUnpacked) const;
    // The same for a large member, which is handed over piece by piece; only its end proves it undamaged.
    void readPieces(std::string_view name, const std::function<void(std::string_view)>& take,
                    std::size_t most = kMostUnpacked) const;
    // Unpacks every member without keeping it: throws when one is damaged or encrypted, or all exceed `most` bytes.
    void test(std::size_t most = std::size_t{1} << 30) const;

private:
    struct Inside;
    std::unique_ptr<Inside> inside_;
};

// Makes an archive, member after member. What is written is packed at once, so that a large member is never held whole.
// Equal members give equal bytes. Throws ValueError when the archive grows beyond 4 GB.
class ZipWriter {
public:
    ZipWriter();
    ~ZipWriter();
    void begin(std::string_view name);
    void write(std::string_view piece);
    ZipWriter& add(std::string_view name, std::string_view bytes);
    std::string finish();  // the archive; the writer is then used up

private:
    struct Inside;
    std::unique_ptr<Inside> inside_;
};

}  // namespace support
