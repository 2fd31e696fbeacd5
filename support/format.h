#pragma once

#include <array>
#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

namespace support {

// A value for a template or for a message that shows it as data.
class Value {
public:
    struct Tuple {
        std::vector<Value> items;
    };
    struct List {
        std::vector<Value> items;
    };
    struct Map {
        std::vector<std::pair<std::string, Value>> items;
    };
    struct Whole {  // a whole number that an int64 cannot hold
        std::string digits;
    };

    Value() = default;  // nothing: "None"
    Value(std::same_as<bool> auto value) : value_(value) {}
    Value(std::integral auto value) requires(!std::same_as<decltype(value), bool>)
        : value_(static_cast<std::int64_t>(value)) {}
    Value(double value) : value_(value) {}
    Value(std::string value) : value_(std::move(value)) {}
    Value(std::string_view value) : value_(std::string(value)) {}
    Value(const char* value) : value_(std::string(value)) {}
    Value(Tuple value) : value_(std::move(value)) {}
    Value(List value) : value_(std::move(value)) {}
    Value(Map value) : value_(std::move(value)) {}
    Value(Whole value) : value_(std::move(value)) {}

    const auto& get() const { return value_; }

private:
    std::variant<std::monostate, bool, std::int64_t, Whole, double, std::string, Tuple, List, Map> value_;
};

std::string shown(const Value&);   // as %s: a text as it is, 2.0 as "2.0", nothing as "None", a tuple as "(255, 0, 0)"
std::string quoted(const Value&);  // as %r: texts in quotes: 'A - opisy', "it's"

// Fills a template that is known only at run time, such as a text of the catalogue:
// %s %r %d %i %f %e %g %x %X %c %%, with the flags "-", "+", "0" and blank, width and precision, and %(name)s by name.
// Widths count characters. A wrong number or kind of values throws TypeError, a name without a value KeyError, and a
// template that is none ValueError.
std::string fill(std::string_view form, std::span<const Value> values);
std::string fill(std::string_view form, std::initializer_list<std::pair<std::string_view, Value>> named);

template <class... Values>
requires(sizeof...(Values) > 0 && (std::convertible_to<Values, Value> && ...)) std::string
    fill(std::string_view form, Values&&... values) {
    const std::array<Value, sizeof...(Values)> given{Value(std::forward<Values>(values))...};
    return fill(form, std::span<const Value>(given));
}

}  // namespace support
