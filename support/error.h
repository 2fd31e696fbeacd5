#pragma once

#include <exception>
#include <stdexcept>
#include <string>
#include <string_view>

namespace support {

// What Orve throws: beside its text it has a short kind name, since messages on the command line print both.
class Error : public std::runtime_error {
public:
    Error(std::string_view kind, const std::string& text) : std::runtime_error(text), kind_(kind) {}
    const std::string& kind() const { return kind_; }

private:
    std::string kind_;
};

struct ValueError : Error {
    explicit ValueError(const std::string& text) : Error("ValueError", text) {}
};
struct TypeError : Error {
    explicit TypeError(const std::string& text) : Error("TypeError", text) {}
};
struct OSError : Error {
    explicit OSError(const std::string& text) : Error("OSError", text) {}
};
struct RuntimeError : Error {
    explicit RuntimeError(const std::string& text) : Error("RuntimeError", text) {}
};
struct ZeroDivisionError : Error {
    explicit ZeroDivisionError(const std::string& text) : Error("ZeroDivisionError", text) {}
};

// The kind name of any exception; what the standard library throws gets the nearest of the names above.
std::string kindOf(const std::exception&);

}  // namespace support
