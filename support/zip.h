#pragma once

#include <cstddef>
#include <filesystem>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace support {

// An archive opened for reading. Everything throws ValueError for a damaged archive, and OSError for a file that
// cannot be read. Sizes are counted while unpacking, never believed.
class ZipReader {
public:
    explicit ZipReader(const std::filesystem::path&);
    explicit ZipReader(std::string bytes);
    ~ZipReader();
    ZipReader(ZipReader&&) noexcept;
    ZipReader& operator=(ZipReader&&) noexcept;

    std::vector<std::string> names() const;  // in the archive's order
    bool has(std::string_view name) const;
    // A member whole, its checksum tested; a name that occurs twice means the last one.
    std::string read(std::string_view name, std::size_t most = std::size_t{256} << 20) const;
    // Unpacks every member without keeping it: throws when one is damaged or encrypted, or all exceed `most` bytes.
    void test(std::size_t most = std::size_t{1} << 30) const;

private:
    struct Inside;
    std::unique_ptr<Inside> inside_;
};

struct ZipMember {
    std::string name, bytes;
};
std::string zipped(const std::vector<ZipMember>&, bool deflated = true);  // a whole archive, members in this order

}  // namespace support
