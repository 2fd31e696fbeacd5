#include "host/drawing/lettering.h"

#include <algorithm>

#include "support/text.h"

namespace host {

double textWidth(std::string_view text, double height) {
    double width = 0;
    while (!text.empty()) width += support::isUpper(support::takeCharacter(text)) ? 0.95 : 0.75;
    return width * height;
}

std::vector<std::string_view> wrapped(std::string_view text, double width, double height, bool breaksWords) {
    std::vector<std::string_view> lines;
    for (auto line : support::lines(text)) {
        std::size_t begin = 0, word = 0;
        double used = 0;
        for (std::size_t at = 0; at < line.size();) {
            auto rest = line.substr(at);
            const auto character = support::takeCharacter(rest);
            bool blank = support::isSpace(character);
            auto next = line.size() - rest.size();
            used += textWidth(line.substr(at, next - at), height);
            if (used > width && !blank && (word > begin || (breaksWords && at > begin))) {
                at = word > begin ? word : at;
                lines.push_back(support::trim(line.substr(begin, at - begin)));
                begin = at;
                used = 0;
                continue;
            }
            at = next;
            if (blank || character >= 0x2E80) word = next;  // Chinese and the like have no blanks
        }
        lines.push_back(support::trim(line.substr(begin)));
    }
    return lines;
}

std::string withoutCodes(std::string_view paragraph) {
    constexpr std::string_view withValue = "ACFHQTWcfp";  // codes with a value, which a semicolon ends
    std::string letters;
    for (std::size_t i = 0; i < paragraph.size(); ++i) {
        if (paragraph[i] != '\\') {
            if (paragraph[i] != '{' && paragraph[i] != '}') letters += paragraph[i];
            continue;
        }
        const char code = ++i < paragraph.size() ? paragraph[i] : '\0';
        if (code == 'P') letters += '\n';
        if (code == '\\' || code == '{' || code == '}') letters += code;
        if (withValue.find(code) != withValue.npos) i = std::min(paragraph.find(';', i), paragraph.size());
    }
    return letters;
}

}  // namespace host
