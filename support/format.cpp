#include "support/format.h"

#include <unictype.h>

#include <algorithm>
#include <charconv>
#include <cmath>
#include <optional>

#include "support/error.h"
#include "support/number.h"
#include "support/text.h"

namespace support {
namespace {

void show(std::string& text, const Value& value, bool inQuotes);

void appendQuoted(std::string& text, std::string_view value) {
    const char quote =
        value.find('\'') != std::string_view::npos && value.find('"') == std::string_view::npos ? '"' : '\'';
    text += quote;
    while (!value.empty()) {
        char32_t c = takeCharacter(value);
        if (c == U'\\' || c == static_cast<char32_t>(quote))
            text.append("\\").append(1, static_cast<char>(c));
        else if (c == '\n' || c == '\r' || c == '\t')
            text += c == '\n' ? "\\n" : c == '\r' ? "\\r" : "\\t";
        else if (c == ' ' || !uc_is_general_category_withtable(c, UC_CATEGORY_MASK_C | UC_CATEGORY_MASK_Z))
            append(text, c);
        else
            text += fill(c < 0x100 ? "\\x%02x" : c < 0x10000 ? "\\u%04x" : "\\U%08x", c);
    }
    text += quote;
}

struct Shower {
    std::string& text;
    bool inQuotes;

    void operator()(std::monostate) const { text += "None"; }
    void operator()(bool value) const { text += value ? "True" : "False"; }
    void operator()(std::int64_t value) const { text += std::to_string(value); }
    void operator()(const Value::Whole& value) const { text += value.digits; }
    void operator()(double value) const { text += shortest(value); }
    void operator()(const std::string& value) const { inQuotes ? appendQuoted(text, value) : void(text += value); }
    void operator()(const Value::Tuple& value) const {
        sequence("(", value.items, value.items.size() == 1 ? ",)" : ")");
    }
    void operator()(const Value::List& value) const { sequence("[", value.items, "]"); }
    void operator()(const Value::Map& value) const {
        std::string_view between = "{";
        for (const auto& [key, item] : value.items) {
            text += between;
            appendQuoted(text, key);
            text += ": ";
            show(text, item, true);
            between = ", ";
        }
        text += value.items.empty() ? "{}" : "}";
    }

    void sequence(std::string_view open, const std::vector<Value>& items, std::string_view close) const {
        text += open;
        for (const Value& item : items) {
            if (&item != items.data()) text += ", ";
            show(text, item, true);
        }
        text += close;
    }
};

void show(std::string& text, const Value& value, bool inQuotes) { std::visit(Shower{text, inQuotes}, value.get()); }

std::string kindName(const Value& value) {
    return std::array{"NoneType", "bool", "int", "int", "float", "str", "tuple", "list", "dict"}[value.get().index()];
}

std::optional<std::int64_t> integer(const Value& value) {
    if (auto* flag = std::get_if<bool>(&value.get())) return *flag;
    if (auto* number = std::get_if<std::int64_t>(&value.get())) return *number;
    return {};
}

double real(const Value& value) {
    if (auto* number = std::get_if<double>(&value.get())) return *number;
    if (auto number = integer(value)) return static_cast<double>(*number);
    if (auto* number = std::get_if<Value::Whole>(&value.get())) return readReal(number->digits).value();
    throw TypeError("must be real number, not " + kindName(value));
}

struct Placeholder {
    std::optional<std::string_view> name = {};
    std::string_view flags = {};
    std::uint16_t width = 0;
    std::optional<std::uint16_t> precision = {};
    char32_t conversion = 0;

    bool has(char flag) const { return flags.find(flag) != std::string_view::npos; }
};

std::uint16_t takeNumber(std::string_view& rest, const std::string& what) {
    std::uint16_t number = 0;
    auto [end, error] = std::from_chars(rest.data(), rest.data() + rest.size(), number);
    if (error == std::errc::result_out_of_range) throw ValueError(what + " too big");
    rest.remove_prefix(end - rest.data());
    return number;
}

// What follows a per cent sign.
Placeholder takePlaceholder(std::string_view& rest) {
    Placeholder its;
    if (rest.starts_with('(')) {
        std::size_t end = rest.find(')');
        if (end == std::string_view::npos) throw ValueError("incomplete format key");
        its.name = rest.substr(1, end - 1);
        rest.remove_prefix(end + 1);
    }
    its.flags = rest.substr(0, rest.find_first_not_of("-+ 0"));
    rest.remove_prefix(its.flags.size());
    its.width = takeNumber(rest, "width");
    if (rest.starts_with('.')) {
        rest.remove_prefix(1);
        its.precision = takeNumber(rest, "precision");
    }
    if (rest.empty()) throw ValueError("incomplete format");
    its.conversion = takeCharacter(rest);
    return its;
}

std::string wholeDigits(const Value& value, char conversion) {
    if (auto* number = std::get_if<double>(&value.get())) {
        if (std::isnan(*number)) throw ValueError("cannot convert float NaN to integer");
        if (std::isinf(*number)) throw Error("OverflowError", "cannot convert float infinity to integer");
        return fixed(std::trunc(*number) + 0.0, 0);  // + 0.0: there is no minus zero
    }
    if (auto* number = std::get_if<Value::Whole>(&value.get())) return number->digits;
    if (auto number = integer(value)) return std::to_string(*number);
    throw TypeError(std::string("%") + conversion + " format: a real number is required, not " + kindName(value));
}

std::string hexadecimalDigits(const Value& value, char conversion) {
    auto number = integer(value);
    if (!number)
        throw TypeError(std::string("%") + conversion + " format: an integer is required, not " + kindName(value));
    std::array<char, 20> digits;
    std::string text(digits.data(), std::to_chars(digits.begin(), digits.end(), *number, 16).ptr);
    return conversion == 'X' ? upper(text) : text;
}

void appendCharacter(std::string& text, const Value& value) {
    auto code = integer(value);
    auto* written = std::get_if<std::string>(&value.get());
    if (code && *code >= 0 && *code < 0x110000)
        append(text, static_cast<char32_t>(*code));
    else if (written && length(*written) == 1)
        text += *written;
    else
        throw TypeError("%c requires int or char");
}

// Sign, zeros and digits. `least` is the number of digits that a whole number has at least.
void appendNumber(std::string& text, const Placeholder& its, std::string_view number, std::size_t least = 0) {
    std::string_view sign = number.starts_with('-') ? "-" : its.has('+') ? "+" : its.has(' ') ? " " : "";
    if (sign == "-") number.remove_prefix(1);
    if (its.has('0') && !its.has('-'))
        least = std::max(least, its.width - std::min<std::size_t>(its.width, sign.size()));
    text.append(sign).append(least - std::min(least, number.size()), '0').append(number);
}

// False when there is no such conversion.
bool appendFilled(std::string& text, const Placeholder& its, const Value& value) {
    const std::size_t start = text.size();
    const int decimals = its.precision.value_or(6);
    switch (its.conversion) {
        case 's':
        case 'r':
            show(text, value, its.conversion == 'r');
            if (its.precision) text.resize(start + cut(std::string_view(text).substr(start), *its.precision).size());
            break;
        case 'c': appendCharacter(text, value); break;
        case 'd':
        case 'i':
            appendNumber(text, its, wholeDigits(value, static_cast<char>(its.conversion)), its.precision.value_or(0));
            break;
        case 'x':
        case 'X':
            appendNumber(text, its, hexadecimalDigits(value, static_cast<char>(its.conversion)),
                         its.precision.value_or(0));
            break;
        case 'f': appendNumber(text, its, fixed(real(value), decimals)); break;
        case 'e': appendNumber(text, its, scientific(real(value), decimals)); break;
        case 'g': appendNumber(text, its, general(real(value), decimals)); break;
        default: return false;
    }
    if (its.width > 0) {
        std::size_t size = length(std::string_view(text).substr(start));
        text.insert(its.has('-') ? text.size() : start, its.width - std::min<std::size_t>(its.width, size), ' ');
    }
    return true;
}

template <class Find> std::string filled(std::string_view form, Find valueOf) {
    std::string text;
    std::string_view rest = form;
    for (std::size_t at; (at = rest.find('%')) != std::string_view::npos;) {
        text.append(rest.substr(0, at));
        rest.remove_prefix(at + 1);
        if (rest.starts_with('%')) {
            text += '%';
            rest.remove_prefix(1);
            continue;
        }
        Placeholder its = takePlaceholder(rest);
        if (!appendFilled(text, its, valueOf(its.name)))
            throw ValueError(fill("unsupported format character '%c' (0x%x) at index %d", its.conversion,
                                  its.conversion, length(form) - length(rest) - 1));
    }
    return text.append(rest);
}

}  // namespace

std::string shown(const Value& value) {
    std::string text;
    show(text, value, false);
    return text;
}

std::string quoted(const Value& value) {
    std::string text;
    show(text, value, true);
    return text;
}

std::string fill(std::string_view form, std::span<const Value> values) {
    std::string text = filled(form, [&](const auto& name) -> const Value& {
        if (name) throw TypeError("format requires a mapping");
        if (values.empty()) throw TypeError("not enough arguments for format string");
        const Value& next = values.front();
        values = values.subspan(1);
        return next;
    });
    if (!values.empty()) throw TypeError("not all arguments converted during string formatting");
    return text;
}

std::string fill(std::string_view form, std::initializer_list<std::pair<std::string_view, Value>> named) {
    return filled(form, [&](const auto& name) -> const Value& {
        if (!name) throw TypeError("not enough arguments for format string");
        auto found = std::ranges::find(named, *name, &std::pair<std::string_view, Value>::first);
        if (found == named.end()) throw Error("KeyError", support::quoted(*name));  // not std::quoted
        return found->second;
    });
}

}  // namespace support
