#include "support/text.h"

#include <unicase.h>
#include <unictype.h>
#include <uninorm.h>
#include <unistr.h>

#include <algorithm>
#include <array>
#include <cstdint>
#include <cstdlib>
#include <new>

#include "support/error.h"

namespace support {
namespace {

constexpr char32_t kBroken = 0xFFFD;

// The upper half of Windows-1250; kBroken stands where a byte has no meaning.
constexpr std::u16string_view kWindows1250 =
    u"€\uFFFD‚\uFFFD„…†‡\uFFFD‰Š‹ŚŤŽŹ\uFFFD‘’“”•–—\uFFFD™š›śťžź"
    u"\u00A0ˇ˘Ł¤Ą¦§¨©Ş«¬\u00AD®Ż°±˛ł´µ¶·¸ąş»Ľ˝ľż"
    u"ŔÁÂĂÄĹĆÇČÉĘËĚÍÎĎĐŃŇÓÔŐÖ×ŘŮÚŰÜÝŢßŕáâăäĺćçčéęëěíîďđńňóôőö÷řůúűüýţ˙";
static_assert(kWindows1250.size() == 128);

unsigned char byte(char c) { return static_cast<unsigned char>(c); }
bool isContinuation(char c) { return (byte(c) & 0xC0) == 0x80; }

bool allBelow(unsigned char limit, std::string_view text) {
    return std::ranges::all_of(text, [=](char c) { return byte(c) < limit; });
}
bool isAscii(std::string_view text) { return allBelow(0x80, text); }

char asciiLower(char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c + ('a' - 'A')) : c; }
char asciiUpper(char c) { return c >= 'a' && c <= 'z' ? static_cast<char>(c - ('a' - 'A')) : c; }

// Runs a function of libunistring that writes into the given room when it suffices, else into memory of its own.
template <class Convert> std::string converted(std::string_view text, Convert convert) {
    std::array<std::uint8_t, 256> usual;
    std::size_t size = usual.size();
    std::uint8_t* result =
        convert(reinterpret_cast<const std::uint8_t*>(text.data()), text.size(), usual.data(), &size);
    if (!result) throw std::bad_alloc();
    std::string answer(reinterpret_cast<const char*>(result), size);
    if (result != usual.data()) std::free(result);
    return answer;
}

template <auto kAscii, auto kAny> std::string inCase(std::string_view text) {
    if (!isAscii(text))
        return converted(text, [](auto s, auto n, auto... room) { return kAny(s, n, nullptr, nullptr, room...); });
    std::string answer(text);
    std::ranges::transform(answer, answer.begin(), kAscii);
    return answer;
}

}  // namespace

bool isSpace(char32_t c) {
    if (c < 0x80) return c == ' ' || (c >= 0x09 && c <= 0x0D) || (c >= 0x1C && c <= 0x1F);
    return c == 0x85 || c == 0xA0 || c == 0x1680 || (c >= 0x2000 && c <= 0x200A) || c == 0x2028 || c == 0x2029 ||
           c == 0x202F || c == 0x205F || c == 0x3000;
}

bool isDigit(char32_t c) { return c < 0x80 ? c >= '0' && c <= '9' : uc_decimal_value(c) >= 0; }

bool isLetterOrDigit(char32_t c) {
    return uc_is_general_category_withtable(c, UC_CATEGORY_MASK_L | UC_CATEGORY_MASK_N);
}

bool isUpper(char32_t c) { return c < 0x80 ? c >= 'A' && c <= 'Z' : uc_is_property_uppercase(c); }

std::string_view trim(std::string_view text) {
    const auto isPlain = [](char c) { return c > ' '; };  // most texts have no space around them
    if (!text.empty() && isPlain(text.front()) && isPlain(text.back())) return text;
    for (std::string_view rest = text; !rest.empty() && isSpace(takeCharacter(rest));) text = rest;
    while (!text.empty()) {
        std::size_t start = text.size() - 1;
        while (start > 0 && isContinuation(text[start])) --start;
        std::string_view last = text.substr(start);
        if (!isSpace(takeCharacter(last)) || !last.empty()) break;
        text = text.substr(0, start);
    }
    return text;
}

std::string_view unquoted(std::string_view text) {
    text.remove_prefix(std::min(text.find_first_not_of('"'), text.size()));
    return text.substr(0, text.find_last_not_of('"') + 1);
}

std::string lower(std::string_view text) { return inCase<asciiLower, u8_tolower>(text); }
std::string upper(std::string_view text) { return inCase<asciiUpper, u8_toupper>(text); }

bool sameIgnoringCase(std::string_view a, std::string_view b) {
    auto [left, right] = std::ranges::mismatch(a, b, {}, asciiLower, asciiLower);
    if (left == a.end() || right == b.end()) return left == a.end() && right == b.end();
    if (byte(*left) < 0x80 && byte(*right) < 0x80) return false;
    return lower(a) == lower(b);
}

std::string withoutMarks(std::string_view text) {
    if (allBelow(0xC3, text)) return std::string(text);
    const auto apart = converted(text, [](auto... its) { return u8_normalize(UNINORM_NFD, its...); });
    std::string plain;
    for (std::string_view rest = apart; !rest.empty();)
        if (const auto c = takeCharacter(rest); c < 0x300 || c > 0x36F) append(plain, c);
    return plain;
}

std::size_t length(std::string_view text) {
    return text.size() - static_cast<std::size_t>(std::ranges::count_if(text, isContinuation));
}

std::string_view cut(std::string_view text, std::size_t characters) {
    if (text.size() <= characters) return text;
    std::size_t end = 0;
    while (end < text.size() && (characters > 0 || isContinuation(text[end])))
        characters -= !isContinuation(text[end++]);
    return text.substr(0, end);
}

std::string padRight(std::string_view text, std::size_t width) {
    std::string answer(text);
    return answer.append(width - std::min(width, length(text)), ' ');
}

std::string replaceAll(std::string_view text, std::string_view what, std::string_view by) {
    std::string answer;
    for (std::size_t at; !what.empty() && (at = text.find(what)) != std::string_view::npos;) {
        answer.append(text.substr(0, at)).append(by);
        text.remove_prefix(at + what.size());
    }
    return answer.append(text);
}

std::vector<std::string_view> words(std::string_view text) {
    std::vector<std::string_view> found;
    for (bool behindSpace = true; !text.empty();) {
        const char* const begin = text.data();
        const bool space = isSpace(takeCharacter(text));
        if (!space && behindSpace) found.emplace_back(begin, 0);
        if (!space) found.back() = {found.back().data(), text.data()};
        behindSpace = space;
    }
    return found;
}

std::vector<std::string_view> split(std::string_view text, char separator) {
    std::vector<std::string_view> pieces;
    for (std::size_t end; (end = text.find(separator)) != std::string_view::npos; text.remove_prefix(end + 1))
        pieces.push_back(text.substr(0, end));
    pieces.push_back(text);
    return pieces;
}

std::vector<std::string_view> lines(std::string_view text) {
    std::vector<std::string_view> found;
    while (!text.empty()) {
        found.push_back(text.substr(0, text.find_first_of("\r\n")));
        text.remove_prefix(found.back().size());
        text.remove_prefix(text.starts_with("\r\n") ? 2 : !text.empty());
    }
    return found;
}

char32_t takeCharacter(std::string_view& rest) {
    const unsigned char lead = byte(rest.front());
    const std::size_t size = lead < 0xC2 ? 1 : lead < 0xE0 ? 2 : lead < 0xF0 ? 3 : lead < 0xF5 ? 4 : 1;
    char32_t character = size == 1 ? (lead < 0x80 ? lead : kBroken) : lead & (0x7F >> size);
    // The second byte is where overlong forms, surrogates and what lies beyond U+10FFFF show.
    unsigned char low = lead == 0xE0 ? 0xA0 : lead == 0xF0 ? 0x90 : 0x80;
    unsigned char high = lead == 0xED ? 0x9F : lead == 0xF4 ? 0x8F : 0xBF;
    std::size_t taken = 1;
    for (; taken < size; ++taken, low = 0x80, high = 0xBF) {
        if (taken == rest.size() || byte(rest[taken]) < low || byte(rest[taken]) > high) {
            character = kBroken;
            break;
        }
        character = character << 6 | (byte(rest[taken]) & 0x3F);
    }
    rest.remove_prefix(taken);
    return character;
}

void append(std::string& text, char32_t character) {
    if (character < 0x80) {
        text += static_cast<char>(character);
        return;
    }
    std::array<std::uint8_t, 4> bytes;
    const int size = u8_uctomb(bytes.data(), character, bytes.size());
    if (size < 0) return append(text, kBroken);
    text.append(bytes.begin(), bytes.begin() + size);
}

bool isUtf8(std::string_view bytes) {
    return isAscii(bytes) || !u8_check(reinterpret_cast<const std::uint8_t*>(bytes.data()), bytes.size());
}

std::string repaired(std::string_view bytes) {
    if (isUtf8(bytes)) return std::string(bytes);
    std::string text;
    while (!bytes.empty()) append(text, takeCharacter(bytes));
    return text;
}

std::optional<std::string> fromWindows1250(std::string_view bytes) {
    std::string text;
    for (char c : bytes) {
        char32_t character = byte(c) < 0x80 ? byte(c) : kWindows1250[byte(c) - 0x80];
        if (character == kBroken) return {};
        append(text, character);
    }
    return text;
}

std::string decoded(std::string_view bytes) {
    if (isUtf8(bytes)) return std::string(bytes.substr(bytes.starts_with("\uFEFF") ? 3 : 0));
    if (auto text = fromWindows1250(bytes)) return *std::move(text);
    std::string text;
    for (char c : bytes) append(text, byte(c));
    return text;
}

std::string plainText(std::string_view bytes) {
    // Old programs fill up the end of a file, behind its last line.
    const auto filled = bytes.substr(0, bytes.find_last_not_of(std::string_view("\0\x1A", 2)) + 1);
    if (filled.ends_with('\n') || filled.ends_with('\r')) bytes = filled;
    if (bytes.starts_with("\xFF\xFE") || bytes.starts_with("\xFE\xFF") || bytes.find('\0') != bytes.npos)
        throw ValueError("neither a workbook nor plain text; save it as xlsx or csv");
    return decoded(bytes);
}

}  // namespace support
