#pragma once

#include <concepts>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

#include "support/format.h"

namespace support {

// A JSON value. Numbers are kept as they were written, so that a file keeps what its readers do not understand.
class Json {
public:
    struct Number {
        std::string written;
    };
    using Array = std::vector<Json>;
    using Object = std::map<std::string, Json, std::less<>>;  // keys by code point, as they are written

    Json() = default;  // null
    Json(std::same_as<bool> auto value) : value_(value) {}
    Json(std::integral auto value) requires(!std::same_as<decltype(value), bool>)
        : value_(Number{std::to_string(value)}) {}
    // Written so that it reads back to the same number, always with a point or an exponent. JSON has no form for
    // infinite numbers and the like: throws ValueError.
    Json(double value);
    Json(Number value) : value_(std::move(value)) {}
    Json(std::string value) : value_(std::move(value)) {}
    Json(std::string_view value) : value_(std::string(value)) {}
    Json(const char* value) : value_(std::string(value)) {}
    Json(Array value) : value_(std::move(value)) {}
    Json(Object value) : value_(std::move(value)) {}

    bool isNull() const { return std::holds_alternative<std::monostate>(value_); }
    // The value as that type, or a null pointer: if (auto* text = json.as<std::string>()) ...
    template <class T> const T* as() const { return std::get_if<T>(&value_); }
    template <class T> T* as() { return std::get_if<T>(&value_); }
    std::optional<double> number() const;
    const Json* find(std::string_view key) const;  // of an object; null when there is none
    void set(std::string_view key, Json value);    // replaces or adds; anything but an object becomes one first

    Value value() const;  // for messages: true as True, null as None, 1e5 as 100000.0, {'a': [1, 2.5]}

private:
    std::variant<std::monostate, bool, Number, std::string, Array, Object> value_;
};

struct JsonReading {
    bool skipMark = true;  // a leading byte order mark is skipped
};
// Of a repeated key the last value holds. NaN, Infinity and -Infinity are taken for numbers, as some writers leave
// them. Throws ValueError for anything else that is no JSON or no UTF-8, and when values are nested more than 200 deep.
Json readJson(std::string_view text, const JsonReading& = {});

struct JsonWriting {
    std::optional<int> indent = {};             // none: on one line; 0: a line each, not indented
    std::string_view lineEnd = "\n";            // between lines, never at the end
    std::string_view comma = ",", colon = ":";  // on one line; with an indent the colon is ": "
    bool ascii = false;                         // other characters as \u and four lower-case digits
};
std::string writeJson(const Json&, const JsonWriting& = {});

}  // namespace support
