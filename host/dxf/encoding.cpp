#include "host/dxf/encoding.h"

#include <iconv.h>

#include <algorithm>
#include <array>
#include <cerrno>
#include <charconv>
#include <memory>

#include "support/error.h"
#include "support/text.h"

namespace host::dxf {

namespace {

struct Range {
    int first, last;
    Kind kind;
};
// Everything else is text.
constexpr std::array kRanges{
    Range{5, 5, Kind::kHandle},      Range{10, 59, Kind::kReal},       Range{60, 99, Kind::kWhole},
    Range{105, 105, Kind::kHandle},  Range{110, 149, Kind::kReal},     Range{160, 179, Kind::kWhole},
    Range{210, 239, Kind::kReal},    Range{270, 299, Kind::kWhole},    Range{320, 369, Kind::kHandle},
    Range{370, 389, Kind::kWhole},   Range{390, 399, Kind::kHandle},   Range{400, 409, Kind::kWhole},
    Range{420, 429, Kind::kWhole},   Range{440, 459, Kind::kWhole},    Range{460, 469, Kind::kReal},
    Range{480, 481, Kind::kHandle},  Range{1005, 1005, Kind::kHandle}, Range{1010, 1059, Kind::kReal},
    Range{1060, 1071, Kind::kWhole},
};

constexpr auto kKinds = [] {
    std::array<Kind, kHighestCode + 1> kinds{};
    for (auto& range : kRanges)
        for (int code = range.first; code <= range.last; ++code) kinds[static_cast<std::size_t>(code)] = range.kind;
    return kinds;
}();

constexpr bool isPlain(char c) { return c >= 0x20 && c < 0x7F && c != '^'; }

// Bytes of the first character in its escaped form.
std::size_t firstSize(std::string_view inFile) {
    if (inFile.front() == '^') return std::min<std::size_t>(2, inFile.size());
    auto rest = inFile;
    support::takeCharacter(rest);
    return inFile.size() - rest.size();
}

// The text of a header variable, found before the file can be read.
std::string_view variable(std::string_view file, std::string_view name) {
    auto lines = file.substr(std::min(file.find(name), file.size()));
    for (int toValue = 2; toValue > 0; --toValue) lines.remove_prefix(std::min(lines.find('\n'), lines.size() - 1) + 1);
    return support::trim(lines.substr(0, lines.find('\n')));
}

std::string fromCodePage(std::string_view page, std::string_view bytes) {
    // "ANSI_1250", "dos852", "iso8859-2", "8859_2"
    const auto number = page.substr(std::min(page.find_first_of("0123456789"), page.size()));
    std::string name = (number.starts_with("8859") ? "ISO-" : "CP") + std::string(number);
    std::ranges::replace(name, '_', '-');
    auto* const converter = ::iconv_open("UTF-8", name.c_str());
    // Some systems have most pages in a package that need not be there.
    if (reinterpret_cast<std::intptr_t>(converter) == -1) return support::decoded(bytes);
    const std::unique_ptr<void, int (*)(void*)> closing(converter, ::iconv_close);
    std::string text(bytes.size() + bytes.size() / 2 + 16, '\0');
    auto* from = const_cast<char*>(bytes.data());
    std::size_t left = bytes.size(), written = 0;
    while (left > 0) {
        auto* to = text.data() + written;
        std::size_t room = text.size() - written;
        const auto result = ::iconv(converter, &from, &left, &to, &room);
        written = text.size() - room;
        if (result != std::size_t(-1)) break;
        if (errno != E2BIG) {  // a byte without a meaning in that page
            ++from;
            --left;
            constexpr std::string_view broken = "\uFFFD";
            text.replace(written, broken.size(), broken);
            written += broken.size();
        }
        text.resize(text.size() + left * 2 + 16);
    }
    text.resize(written);
    return text;
}

// The value of four hexadecimal digits behind "\U+" at the beginning; -1 when there is none.
int codeUnit(std::string_view text) {
    int unit = -1;
    if (!text.starts_with("\\U+") || text.size() < 7) return unit;
    const auto [end, error] = std::from_chars(text.data() + 3, text.data() + 7, unit, 16);
    return error == std::errc() && end == text.data() + 7 && unit >= 0 ? unit : -1;
}

std::string withCharacters(std::string_view file) {
    std::string text;
    text.reserve(file.size());
    while (true) {
        const auto escape = file.find("\\U+");
        text += file.substr(0, escape);
        if (escape == file.npos) return text;
        file.remove_prefix(escape);
        const int unit = codeUnit(file);
        if (unit < 0) {
            text += file.substr(0, 3);
            file.remove_prefix(3);
            continue;
        }
        file.remove_prefix(7);
        auto character = static_cast<char32_t>(unit);
        if (const int second = codeUnit(file); unit >> 10 == 0xD800 >> 10 && second >> 10 == 0xDC00 >> 10) {
            character = 0x10000 + ((character & 0x3FF) << 10 | (static_cast<char32_t>(second) & 0x3FF));
            file.remove_prefix(7);
        }
        std::string one;
        support::append(one, character);
        appendEscaped(text, one);
    }
}

}  // namespace

Kind kindOf(int code) { return kKinds[static_cast<std::size_t>(code)]; }

void appendEscaped(std::string& file, std::string_view text) {
    if (std::ranges::all_of(text, isPlain)) {
        file += text;
        return;
    }
    while (!text.empty()) {
        auto character = support::takeCharacter(text);
        if (character == '^')
            file += "^ ";
        else if (character < 0x20)
            file.append({'^', static_cast<char>(character + 64)});
        else
            support::append(file, character);
    }
}

std::string unescaped(std::string_view inFile) {
    std::string text;
    while (true) {
        auto caret = inFile.find('^');
        text += inFile.substr(0, caret);
        if (caret == inFile.npos) return text;
        char next = caret + 1 < inFile.size() ? inFile[caret + 1] : '\0';
        const bool control = next >= '@' && next <= '_';
        text += control ? static_cast<char>(next - 64) : '^';
        inFile.remove_prefix(caret + (control || next == ' ' ? 2 : 1));
    }
}

// Old files write texts in the code page that they name, and "\\U+0142" for other characters.
std::string decoded(std::string bytes) {
    auto head = std::string_view(bytes).substr(0, 32);
    if (head.find(" Binary DXF") != head.npos)
        throw support::ValueError("This is a binary DXF file; only texts can be read");
    if (head.starts_with("AC10")) throw support::ValueError("This is a DWG file; only DXF can be read");
    if (head.starts_with("\uFEFF")) bytes.erase(0, 3);

    const auto version = variable(bytes, "$ACADVER");
    if (support::isUtf8(bytes) && (version.empty() || version >= kOldestVersion)) return bytes;
    if (version.empty()) return support::decoded(bytes);
    if (version >= kOldestVersion) return support::repaired(bytes);
    if (!support::isUtf8(bytes))  // GIS programs write it whatever page they name
        bytes = fromCodePage(variable(bytes, "$DWGCODEPAGE"), bytes);
    if (bytes.find("\\U+") != bytes.npos) bytes = withCharacters(bytes);
    return bytes;
}

bool Pieces::continues(std::string_view inFile) const {
    return !inFile.empty() && last_ + firstSize(inFile) > kLongest;
}

std::size_t Pieces::fitting(std::string_view inFile) {
    std::size_t size = 0;
    while (size < inFile.size() && size + firstSize(inFile.substr(size)) <= kLongest)
        size += firstSize(inFile.substr(size));
    return size;
}

}  // namespace host::dxf
