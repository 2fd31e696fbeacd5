#include "support/zip.h"

#include <zip.h>

#include <array>
#include <functional>
#include <map>

#include "support/error.h"

namespace support {
namespace {

template <auto kFree> struct Free {
    void operator()(auto* pointer) const { kFree(pointer); }
};
using Archive = std::unique_ptr<zip_t, Free<zip_discard>>;
using Source = std::unique_ptr<zip_source_t, Free<zip_source_free>>;

struct ZipError : zip_error_t {
    ZipError() { zip_error_init(this); }
    ~ZipError() { zip_error_fini(this); }
    ZipError(const ZipError&) = delete;
    ZipError& operator=(const ZipError&) = delete;
};

[[noreturn]] void fail(zip_error_t& error) {
    const std::string text = zip_error_strerror(&error);
    const int code = zip_error_code_zip(&error);
    if (code == ZIP_ER_OPEN || code == ZIP_ER_READ) throw OSError(text);
    throw ValueError(text);
}

}  // namespace

struct ZipReader::Inside {
    std::string bytes;
    Archive archive;
    std::vector<std::string> names;
    std::map<std::string, zip_uint64_t, std::less<>> places;  // of the last member of each name

    void open(zip_source_t* created, ZipError& error) {
        Source source(created);
        if (!source) fail(error);
        zip_stat_t found = {};
        // The library takes an empty file for an archive without members.
        if (zip_source_stat(source.get(), &found) == 0 && found.valid & ZIP_STAT_SIZE && found.size == 0)
            throw ValueError("Not a zip archive");
        archive.reset(zip_open_from_source(source.get(), ZIP_RDONLY, &error));
        if (!archive) fail(error);
        static_cast<void>(source.release());  // the archive's own now
        const auto count = static_cast<zip_uint64_t>(zip_get_num_entries(archive.get(), 0));
        for (zip_uint64_t place = 0; place < count; ++place) {
            const char* name = zip_get_name(archive.get(), place, ZIP_FL_ENC_GUESS);
            if (!name) fail(*zip_get_error(archive.get()));
            places.insert_or_assign(names.emplace_back(name), place);
        }
    }

    // Gives the number of bytes. Only reading on to the end tests the checksum.
    std::size_t unpack(zip_uint64_t place, std::size_t most, const std::function<void(std::string_view)>& take) const {
        const std::unique_ptr<zip_file_t, Free<zip_fclose>> member(zip_fopen_index(archive.get(), place, 0));
        if (!member) fail(*zip_get_error(archive.get()));
        std::array<char, 65536> piece;
        for (std::size_t done = 0;;) {
            const auto count = zip_fread(member.get(), piece.data(), piece.size());
            if (count < 0) fail(*zip_file_get_error(member.get()));
            if (count == 0) return done;
            const auto size = static_cast<std::size_t>(count);
            if (size > most - done) throw ValueError("Zip archive unpacks to more than is allowed");
            take({piece.data(), size});
            done += size;
        }
    }
};

ZipReader::ZipReader(const std::filesystem::path& path) : inside_(std::make_unique<Inside>()) {
    std::error_code ignored;
    if (!std::filesystem::is_regular_file(path, ignored)) throw OSError("No such file: " + path.string());
    ZipError error;
    inside_->open(zip_source_file_create(path.c_str(), 0, -1, &error), error);
}

ZipReader::ZipReader(std::string bytes) : inside_(std::make_unique<Inside>()) {
    ZipError error;
    inside_->bytes = std::move(bytes);
    inside_->open(zip_source_buffer_create(inside_->bytes.data(), inside_->bytes.size(), 0, &error), error);
}

ZipReader::~ZipReader() = default;
ZipReader::ZipReader(ZipReader&&) noexcept = default;
ZipReader& ZipReader::operator=(ZipReader&&) noexcept = default;

std::vector<std::string> ZipReader::names() const { return inside_->names; }

bool ZipReader::has(std::string_view name) const { return inside_->places.contains(name); }

std::string ZipReader::read(std::string_view name, std::size_t most) const {
    std::string bytes;
    readPieces(
        name, [&](std::string_view piece) { bytes += piece; }, most);
    return bytes;
}

void ZipReader::readPieces(std::string_view name, const std::function<void(std::string_view)>& take,
                           std::size_t most) const {
    const auto found = inside_->places.find(name);
    if (found == inside_->places.end()) throw ValueError("Zip archive without " + std::string(name));
    inside_->unpack(found->second, most, take);
}

void ZipReader::test(std::size_t most) const {
    for (zip_uint64_t place = 0; place < inside_->names.size(); ++place)
        most -= inside_->unpack(place, most, [](std::string_view) {});
}

}  // namespace support
