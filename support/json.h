#pragma once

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
    using Object =
        std::vector<std::pair<std::string, Json>>;  // in the order of the text; a repeated key: the last holds

    Json() = default;  // null
    Json(bool value) : value_(value) {}
    Json(int value) : value_(Number{std::to_string(value)}) {}
    Json(std::int64_t value) : value_(Number{std::to_string(value)}) {}
    Json(double value);  // written so that it reads back to the same number, always with a point or an exponent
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
    void set(std::string_view key, Json value);    // replaces or appends; anything but an object becomes one first

    Value value() const;  // for messages: true as True, null as None, 1e5 as 100000.0, {'a': [1, 2.5]}

private:
    std::variant<std::monostate, bool, Number, std::string, Array, Object> value_;
};

struct JsonReading {
    int depth = 200;        // deeper nesting is refused
    bool skipMark = true;   // a leading byte order mark is skipped
    bool specials = false;  // NaN, Infinity and -Infinity are numbers, as some writers leave them
};
Json readJson(std::string_view text, const JsonReading& = {});  // throws ValueError

struct JsonWriting {
    std::optional<int> indent = {};             // none: on one line; 0: a line each, not indented
    std::string_view lineEnd = "\n";            // between lines, never at the end
    std::string_view comma = ",", colon = ":";  // on one line; with an indent the colon is ": "
    bool sorted = true;                         // keys by code point, at every level
    bool ascii = false;                         // other characters as \u and four lower-case digits
};
std::string writeJson(const Json&, const JsonWriting& = {});

}  // namespace support
