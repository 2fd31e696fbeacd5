#pragma once

#include <string>
#include <string_view>
#include <vector>

// How much room texts take. Nobody here reads fonts: all letters of a kind are equally wide.
namespace host {

double textWidth(std::string_view text, double height);  // of a single line
// The lines of a text: broken at its blanks, and inside a word only where that is too wide by itself; paragraphs let
// such a word stand out of their column.
std::vector<std::string_view> wrapped(std::string_view text, double width, double height, bool breaksWords = true);
// What a paragraph shows of its content, without the codes that change fonts, heights and so on.
std::string withoutCodes(std::string_view paragraph);

}  // namespace host
