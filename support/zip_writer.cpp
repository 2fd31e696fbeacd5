#define ZLIB_CONST  // input is only read
#include <zlib.h>

#include <array>
#include <cstdint>

#include "support/error.h"
#include "support/zip.h"

namespace support {
namespace {

struct Member {
    std::string name;
    std::size_t place = 0, size = 0, packed = 0;
    std::uint32_t checksum = 0;
};

void put(std::string& bytes, std::size_t value, int count) {
    for (; count > 0; --count, value >>= 8) bytes += static_cast<char>(value & 0xFF);
    if (value > 0) throw ValueError("Zip archive grows too large");
}

// What the archive says of a member, both in front of it and in the list at the end.
void describe(std::string& bytes, const Member& member) {
    constexpr int kVersion = 20, kUtf8Name = 1 << 11, kDeflated = 8, kTime = 0, kFirstDate = 0x21;
    for (const int value : {kVersion, kUtf8Name, kDeflated, kTime, kFirstDate}) put(bytes, value, 2);
    put(bytes, member.checksum, 4);
    put(bytes, member.packed, 4);
    put(bytes, member.size, 4);
    put(bytes, member.name.size(), 2);
    put(bytes, 0, 2);  // no further fields
}

std::string heading(const Member& member) {
    std::string bytes = "PK\3\4";
    describe(bytes, member);
    return bytes + member.name;
}

}  // namespace

struct ZipWriter::Inside {
    std::string bytes;
    std::vector<Member> members;
    z_stream packer = {};

    Inside() {
        // The fastest level takes half the time of the usual one, for a fifth more bytes.
        if (deflateInit2(&packer, Z_BEST_SPEED, Z_DEFLATED, -MAX_WBITS, 8, Z_DEFAULT_STRATEGY) != Z_OK)
            throw std::bad_alloc();
    }
    ~Inside() { deflateEnd(&packer); }
    Inside(const Inside&) = delete;
    Inside& operator=(const Inside&) = delete;

    void pack(std::string_view piece, int flush) {
        std::array<char, 65536> packed;
        packer.next_in = reinterpret_cast<const Bytef*>(piece.data());
        packer.avail_in = static_cast<uInt>(piece.size());
        do {
            packer.next_out = reinterpret_cast<Bytef*>(packed.data());
            packer.avail_out = packed.size();
            deflate(&packer, flush);
            bytes.append(packed.data(), packed.size() - packer.avail_out);
        } while (packer.avail_out == 0);
    }

    void endMember() {
        if (members.empty()) return;
        pack({}, Z_FINISH);
        deflateReset(&packer);
        auto& member = members.back();
        const auto begin = heading(member).size();
        member.packed = bytes.size() - member.place - begin;
        bytes.replace(member.place, begin, heading(member));
    }
};

ZipWriter::ZipWriter() : inside_(std::make_unique<Inside>()) {}
ZipWriter::~ZipWriter() = default;

void ZipWriter::begin(std::string_view name) {
    inside_->endMember();
    inside_->members.push_back({.name = std::string(name), .place = inside_->bytes.size()});
    inside_->bytes += heading(inside_->members.back());
}

void ZipWriter::write(std::string_view piece) {
    auto& member = inside_->members.back();
    member.size += piece.size();
    member.checksum = static_cast<std::uint32_t>(
        crc32_z(member.checksum, reinterpret_cast<const Bytef*>(piece.data()), piece.size()));
    constexpr std::size_t kMost = 1 << 30;  // the packer counts in 32 bits
    for (; piece.size() > kMost; piece.remove_prefix(kMost)) inside_->pack(piece.substr(0, kMost), Z_NO_FLUSH);
    inside_->pack(piece, Z_NO_FLUSH);
}

ZipWriter& ZipWriter::add(std::string_view name, std::string_view bytes) {
    begin(name);
    write(bytes);
    return *this;
}

std::string ZipWriter::finish() {
    inside_->endMember();
    auto& bytes = inside_->bytes;
    const auto list = bytes.size(), count = inside_->members.size();
    for (const auto& member : inside_->members) {
        bytes += "PK\1\2";
        put(bytes, 20, 2);
        describe(bytes, member);
        put(bytes, 0, 10);  // no comment, first disk, no attributes
        put(bytes, member.place, 4);
        bytes += member.name;
    }
    const auto end = bytes.size();
    bytes += "PK\5\6";
    put(bytes, 0, 4);  // one disk
    put(bytes, count, 2);
    put(bytes, count, 2);
    put(bytes, end - list, 4);
    put(bytes, list, 4);
    put(bytes, 0, 2);  // no comment
    return std::move(bytes);
}

}  // namespace support
