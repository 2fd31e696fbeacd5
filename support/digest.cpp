#include "support/digest.h"

#include <openssl/evp.h>

#include <array>
#include <memory>

#include "support/error.h"
#include "support/file.h"

namespace support {
namespace {

class Digest {
public:
    explicit Digest(const EVP_MD* kind) { check(EVP_DigestInit_ex(context_.get(), kind, nullptr)); }

    Digest& add(std::string_view bytes) {
        check(EVP_DigestUpdate(context_.get(), bytes.data(), bytes.size()));
        return *this;
    }

    std::string hexadecimal() {
        std::array<unsigned char, EVP_MAX_MD_SIZE> bytes;
        unsigned size = 0;
        check(EVP_DigestFinal_ex(context_.get(), bytes.data(), &size));
        std::string text;
        for (unsigned i = 0; i < size; ++i) {
            text += "0123456789abcdef"[bytes[i] >> 4];
            text += "0123456789abcdef"[bytes[i] & 15];
        }
        return text;
    }

private:
    static void check(int done) {
        if (done != 1) throw RuntimeError("OpenSSL refuses this digest");
    }

    std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)> context_{EVP_MD_CTX_new(), &EVP_MD_CTX_free};
};

}  // namespace

std::string sha256(std::string_view bytes) { return Digest(EVP_sha256()).add(bytes).hexadecimal(); }

std::string sha256OfFile(const std::filesystem::path& path) {
    Digest digest(EVP_sha256());
    readPieces(path, [&](std::string_view piece) { digest.add(piece); });
    return digest.hexadecimal();
}

std::string md5(std::string_view bytes) { return Digest(EVP_md5()).add(bytes).hexadecimal(); }

std::string toBase64(std::string_view bytes) {
    std::string text((bytes.size() + 2) / 3 * 4, '\0');  // the zero behind it is written as well
    EVP_EncodeBlock(reinterpret_cast<unsigned char*>(text.data()), reinterpret_cast<const unsigned char*>(bytes.data()),
                    static_cast<int>(bytes.size()));
    return text;
}

// OpenSSL would refuse what is passed over here.
std::optional<std::string> fromBase64(std::string_view text) {
    constexpr std::string_view kBase64 = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
    std::string bytes;
    unsigned bits = 0;
    int letters = 0, padding = 0;  // of the group of four
    for (const char character : text) {
        if (character == '=' && letters >= 2 && letters + ++padding == 4) return bytes;
        const auto value = kBase64.find(character);
        if (value == kBase64.npos) continue;
        padding = 0;
        bits = bits << 6 | static_cast<unsigned>(value);
        if (letters > 0) bytes += static_cast<char>(bits >> (6 - 2 * letters));
        letters = (letters + 1) % 4;
    }
    if (letters > 0) return std::nullopt;
    return bytes;
}

}  // namespace support
