#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "support/number.h"

// What the user says of a linetype with a text in it, such as ----GAZ----GAZ----, and what that comes to.
namespace orve_line_impl {

inline constexpr double DEF_KRESKA = 12, DEF_PRZERWA = 0, DEF_SKALA = 2.5;

struct Fields {  // as they were typed
    std::string nazwa = "GAZ", txt = "GAZ";
    std::string kreska = support::general(DEF_KRESKA), przerwa = support::general(DEF_PRZERWA);
    std::string skala = support::general(DEF_SKALA), styl = "Standard";
};

struct LinetypeSpec {  // lengths in drawing units
    std::string nazwa, txt;
    double kreska, przerwa, skala;  // dash, gap and height of the text, all above zero
    std::string styl;               // of the text; may be empty
};
// A length that is none gives its default, and no gap gives one into which the text fits. Nothing without a text.
std::optional<LinetypeSpec> parsuj(const Fields&);

double szer_tekstu(std::string_view txt, double skala);  // about as wide as common fonts write it

std::string san_nazwa(std::string_view s);  // a name that the table of linetypes takes: "gaz ziemny" is GAZ_ZIEMNY

}  // namespace orve_line_impl
