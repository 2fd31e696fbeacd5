#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

// Numbers in texts. The locale plays no part: the decimal separator is always a point.
namespace support {

// A number as people and instruments write it: white space around it, "+3", ".5", "5.", "1e3", "1_000", "inf", "nan".
// Hexadecimal is no number. Too large is infinite, too small is zero. Nothing when the whole text is no number.
std::optional<double> readReal(std::string_view text);
// A finite number as people type it, with a decimal point or comma.
std::optional<double> readTyped(std::string_view text);
double positiveOr(std::string_view typed, double otherwise);  // such a number above zero, else the other one
// As readReal for a number without point and exponent. Nothing, too, when it is out of range.
std::optional<std::int64_t> readWhole(std::string_view text);

std::string shortest(double value);                  // reads back to the same number: "3.75", "24.0", "1e+16", "1e-05"
std::string fixed(double value, int decimals);       // "12.35"; ties of the exact binary value go to the even digit
std::string trimmed(double value, int decimals);     // the same without zeros at the end: "12.3", "12"
std::string scientific(double value, int decimals);  // "1.235e+04"
std::string general(double value, int digits = 6);   // as %g: "5", "1.23457e+06"

double rounded(double value, int decimals = 0);  // to the nearest, ties to even, as `fixed` would print it

}  // namespace support
