#include "support/number.h"

#include <locale.h>
#include <unictype.h>

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>
#include <cstdlib>

#include "support/text.h"

namespace support {
namespace {

// Without what from_chars does not know: white space around, a "+", "_" between digits, digits of other alphabets.
// `room` holds the text when it had to be rewritten.
std::string_view plain(std::string_view text, std::string& room) {
    text = trim(text);
    if (std::ranges::any_of(text, [](unsigned char c) { return c == '_' || c >= 0x80; })) {
        while (!text.empty()) {
            char32_t character = takeCharacter(text);
            std::string_view next = text;
            bool afterDigit = !room.empty() && room.back() >= '0' && room.back() <= '9';
            if (character == '_' && afterDigit && !next.empty() && isDigit(takeCharacter(next))) continue;
            int digit = uc_decimal_value(character);
            append(room, digit < 0 ? character : U'0' + static_cast<char32_t>(digit));
        }
        text = room;
    }
    if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
    return text;
}

// What std::to_chars writes, `form` being its last arguments.
template <class... Form> std::string written(std::size_t room, double value, Form... form) {
    if (std::isnan(value)) return "nan";
    std::array<char, 400> usual;
    if (room <= usual.size()) return {usual.data(), std::to_chars(usual.begin(), usual.end(), value, form...).ptr};
    std::string text(room, '\0');
    text.resize(std::to_chars(text.data(), text.data() + room, value, form...).ptr - text.data());
    return text;
}

constexpr std::size_t kLongestWhole = 320;  // sign, 309 digits, point, exponent

}  // namespace

std::optional<double> readReal(std::string_view text) {
    std::string room;
    text = plain(text, room);
    double value = 0;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    if (end != text.data() + text.size() || error == std::errc::invalid_argument || text.ends_with(')')) return {};
    if (error == std::errc::result_out_of_range) {  // from_chars does not tell too large from too small
        static const locale_t plainLocale = newlocale(LC_ALL_MASK, "C", nullptr);
        return strtod_l(std::string(text).c_str(), nullptr, plainLocale);
    }
    return value;
}

std::optional<double> readTyped(std::string_view text) {
    const auto number = readReal(replaceAll(text, ",", "."));
    return number && std::isfinite(*number) ? number : std::nullopt;
}

double positiveOr(std::string_view typed, double otherwise) {
    const auto number = readTyped(typed);
    return number && *number > 0 ? *number : otherwise;
}

std::optional<std::int64_t> readWhole(std::string_view text) {
    std::string room;
    text = plain(text, room);
    std::int64_t value = 0;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    if (end != text.data() + text.size() || error != std::errc{}) return {};
    return value;
}

std::string shortest(double value) {
    const double size = std::abs(value);
    const bool plainly = size == 0 || (size >= 1e-4 && size < 1e16);
    if (!plainly) return written(0, value, std::chars_format::scientific);
    std::string text = written(0, value, std::chars_format::fixed);
    return text.find('.') == std::string::npos ? text + ".0" : text;
}

std::string fixed(double value, int decimals) {
    return written(kLongestWhole + decimals, value, std::chars_format::fixed, decimals);
}

std::string trimmed(double value, int decimals) {
    auto text = fixed(value, decimals);
    if (text.find('.') == text.npos) return text;
    text.erase(text.find_last_not_of('0') + 1);
    if (text.back() == '.') text.pop_back();
    return text;
}

std::string scientific(double value, int decimals) {
    return written(kLongestWhole + decimals, value, std::chars_format::scientific, decimals);
}

std::string general(double value, int digits) {
    return written(kLongestWhole + digits, value, std::chars_format::general, digits);
}

double rounded(double value, int decimals) {
    return decimals == 0 ? std::nearbyint(value) : readReal(fixed(value, decimals)).value();
}

}  // namespace support
