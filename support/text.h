#pragma once

#include <cstddef>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Texts are UTF-8. Lengths, cuts and widths count characters (code points), and nothing here depends on the locale.
namespace support {

// White space of any alphabet, no-break blanks and U+001C to U+001F included; U+200B and U+FEFF are none.
bool isSpace(char32_t character);
bool isDigit(char32_t character);          // decimal digits of any alphabet
bool isLetterOrDigit(char32_t character);  // numbers such as "²" and "½" included, combining marks not
bool isUpper(char32_t character);

std::string_view trim(std::string_view text);
std::string_view unquoted(std::string_view text);  // without double quotes at its ends
std::string lower(std::string_view text);          // "ŁĄKA" -> "łąka"
std::string upper(std::string_view text);          // "straße" -> "STRASSE"
bool sameIgnoringCase(std::string_view a, std::string_view b);
std::string withoutMarks(std::string_view text);  // "schimbă" -> "schimba"

std::size_t length(std::string_view text);
std::string_view cut(std::string_view text, std::size_t characters);  // at most so many from the beginning
std::string padRight(std::string_view text, std::size_t width);       // blanks behind
std::string replaceAll(std::string_view text, std::string_view what, std::string_view by);

std::vector<std::string_view> words(std::string_view text);                  // split at runs of white space, none empty
std::vector<std::string_view> split(std::string_view text, char separator);  // n separators give n + 1 pieces
std::vector<std::string_view> lines(std::string_view text);  // at LF, CR LF and CR; no empty last line after a line end

// Pieces of any kind of text: join(words(name), "_"), join({"a", "b"}, ", ").
template <class Pieces = std::vector<std::string_view>>
std::string join(const Pieces& pieces, std::string_view between) {
    std::string text;
    for (std::string_view next = ""; std::string_view piece : pieces) {
        text.append(next).append(piece);
        next = between;
    }
    return text;
}

// The first character of `rest`, which is then shortened by it; a broken sequence gives U+FFFD. `rest` is not empty.
char32_t takeCharacter(std::string_view& rest);
void append(std::string& text, char32_t character);

bool isUtf8(std::string_view bytes);                                 // strict: no overlong forms, no surrogates
std::string repaired(std::string_view bytes);                        // one U+FFFD for each broken piece
std::optional<std::string> fromWindows1250(std::string_view bytes);  // nothing when a byte has no meaning there
// A text file of unknown origin: UTF-8 (a leading byte order mark dropped), else Windows-1250, else Latin-1.
std::string decoded(std::string_view bytes);
// The same for a list that a person has chosen. Throws ValueError for UTF-16 and for what is no text at all.
std::string plainText(std::string_view bytes);

}  // namespace support
