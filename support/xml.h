#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace support {

// What a reader is told, in the order of the text. Names are without prefix: `space` is the namespace's address.
struct XmlHandler {
    using Attributes = std::vector<std::pair<std::string_view, std::string_view>>;  // names without prefix, too
    std::function<void(std::string_view space, std::string_view name, const Attributes&)> begin = {};
    std::function<void(std::string_view space, std::string_view name)> end = {};
    std::function<void(std::string_view characters)> text = {};  // may come in several pieces
};

// Document types are refused, and with them every entity of the file's own, so nothing can grow or reach outside.
void readXml(std::string_view bytes, const XmlHandler&);  // throws ValueError

std::string xmlText(std::string_view text);       // & < > escaped, characters that XML forbids dropped
std::string xmlAttribute(std::string_view text);  // quotes and apostrophes escaped, too

}  // namespace support
