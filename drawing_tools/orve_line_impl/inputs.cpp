#include "inputs.h"

#include <algorithm>

#include "support/text.h"

namespace orve_line_impl {

namespace {

// With half a height of space on either side. In a drawing in metres the gap can be too small to be rounded.
double auto_przerwa(std::string_view txt, double skala) {
    const double exact = szer_tekstu(txt, skala) + skala;
    const double rounded = support::rounded(exact, 1);
    return rounded > 0 ? rounded : exact;
}

// On one line: a pasted text can hold several.
std::string withoutControlCharacters(std::string txt) {
    std::ranges::replace_if(
        txt, [](unsigned char c) { return c < ' ' || c == 0x7F; }, ' ');
    return std::string(support::trim(txt));
}

}  // namespace

double szer_tekstu(std::string_view txt, double skala) {
    return static_cast<double>(support::length(txt)) * skala * 0.75;
}

std::string san_nazwa(std::string_view s) {
    const auto wanted = support::upper(support::trim(s));
    std::string name;
    for (std::string_view rest = wanted; !rest.empty();) {
        const auto character = support::takeCharacter(rest);
        if (character == ' ' || character == '.') name += '_';
        if (character == '_' || character == '-' || support::isLetterOrDigit(character))
            support::append(name, character);
    }
    name.erase(0, name.find_first_not_of('_'));
    name.erase(name.find_last_not_of('_') + 1);
    return name.empty() ? "ORVE_LINIA" : name;
}

std::optional<LinetypeSpec> parsuj(const Fields& fields) {
    const auto txt = withoutControlCharacters(fields.txt);
    if (txt.empty()) return {};
    const double skala = support::positiveOr(fields.skala, DEF_SKALA);
    const double przerwa = support::positiveOr(fields.przerwa, DEF_PRZERWA);
    return LinetypeSpec{.nazwa = san_nazwa(fields.nazwa),
                        .txt = txt,
                        .kreska = support::positiveOr(fields.kreska, DEF_KRESKA),
                        .przerwa = przerwa > 0 ? przerwa : auto_przerwa(txt, skala),
                        .skala = skala,
                        .styl = std::string(support::trim(fields.styl))};
}

}  // namespace orve_line_impl
