#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

namespace support {

// The attributes of an element, while its handler runs.
class XmlAttributes {
public:
    explicit XmlAttributes(const char* const* written) : written_(written) {}
    std::string_view operator[](std::string_view name) const;  // empty when there is none; only those of no namespace

private:
    const char* const* written_;  // name, value, name, value, and a null pointer
};

// What a reader is told, in the order of the text. Names are without prefix: `space` is the namespace's address.
struct XmlHandler {
    std::function<void(std::string_view space, std::string_view name, XmlAttributes)> begin = {};
    std::function<void(std::string_view space, std::string_view name)> end = {};
    std::function<void(std::string_view characters)> text = {};  // may come in several pieces
};

// The bytes are UTF-8, or UTF-16 with its mark, whatever encoding they declare; `repaired` makes broken UTF-8 readable.
// Document types are refused, and with them every entity of the file's own, so nothing can grow or reach outside.
// Throws ValueError, also when elements are nested more than 200 deep; what a handler throws comes through.
void readXml(std::string_view bytes, const XmlHandler&);

// The same for a text that comes piece by piece, cut anywhere.
class XmlReader {
public:
    explicit XmlReader(XmlHandler);
    ~XmlReader();
    void feed(std::string_view piece);
    void finish();  // behind the last piece

private:
    struct Inside;
    std::unique_ptr<Inside> inside_;
};

std::string xmlText(std::string_view text);       // & < > " escaped, characters that XML forbids dropped
std::string xmlAttribute(std::string_view text);  // apostrophes escaped, too

}  // namespace support
