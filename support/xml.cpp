#include "support/xml.h"

#include <expat.h>

#include <exception>
#include <new>
#include <utility>
#include <vector>

#include "support/error.h"
#include "support/text.h"

namespace support {
namespace {

constexpr std::size_t kMostOpen = 200;  // elements within each other, and namespaces declared by them

struct Name {
    std::string_view prefix, own;
};

// "x:row" as "x" and "row"
Name parted(const char* written) {
    const char *name = written, *end = written;
    for (; *end; ++end)
        if (*end == ':') name = end + 1;
    return {{written, name > written ? name - 1 : name}, {name, end}};
}

bool allowed(char32_t character) {
    if (character < ' ') return character == '\t' || character == '\n' || character == '\r';
    return character != 0xFFFE && character != 0xFFFF;
}

std::string escaped(std::string_view text, std::string_view apostrophe) {
    std::string result;
    while (!text.empty()) {
        switch (const char32_t character = takeCharacter(text)) {
            case '&': result += "&amp;"; break;
            case '<': result += "&lt;"; break;
            case '>': result += "&gt;"; break;
            case '"': result += "&quot;"; break;
            case '\'': result += apostrophe; break;
            default:
                if (allowed(character)) append(result, character);
        }
    }
    return result;
}

}  // namespace

std::string_view XmlAttributes::operator[](std::string_view name) const {
    for (auto* its = written_; *its; its += 2)
        if (its[0] == name) return its[1];
    return {};
}

// Expat takes two thirds of the time in which a workbook is read. Libxml2 would save a third of that, but needs two
// minutes for a tag with 600,000 attributes, which a small archive can hold. Expat could also resolve the namespaces,
// but puts their addresses in front of every name then, which costs another tenth.
struct XmlReader::Inside {
    explicit Inside(XmlHandler told) : handler(std::move(told)) {
        if (!parser) throw std::bad_alloc();
        XML_SetUserData(parser.get(), this);
        XML_SetElementHandler(parser.get(), &begin, &end);
        if (handler.text) XML_SetCharacterDataHandler(parser.get(), &text);
        XML_SetStartDoctypeDeclHandler(parser.get(), &documentType);
    }

    void feed(std::string_view piece, bool last) {
        constexpr std::size_t kMost = 1 << 30;  // the parser counts in an int
        for (; piece.size() > kMost; piece.remove_prefix(kMost)) feed(piece.substr(0, kMost), false);
        const auto status = XML_Parse(parser.get(), piece.data(), static_cast<int>(piece.size()), last);
        if (thrown) std::rethrow_exception(thrown);
        if (status != XML_STATUS_OK) fail(XML_ErrorString(XML_GetErrorCode(parser.get())));
    }

private:
    struct Space {
        std::string prefix, address;
        std::size_t depth;
    };

    [[noreturn]] static void fail(const std::string& why) { throw ValueError("This XML cannot be read: " + why); }

    // The parser is C, so no exception may pass through it.
    static void guarded(void* reader, const auto& step) {
        auto& self = *static_cast<Inside*>(reader);
        if (self.thrown) return;
        try {
            step(self);
        } catch (...) {
            self.thrown = std::current_exception();
            XML_StopParser(self.parser.get(), XML_FALSE);
        }
    }

    static void begin(void* reader, const char* written, const char** attributes) {
        guarded(reader, [&](Inside& self) {
            ++self.depth;
            for (auto* its = attributes; *its; its += 2) self.declare(parted(its[0]), its[1]);
            if (self.depth > kMostOpen || self.spaces.size() > kMostOpen) fail("it is nested too deeply");
            const auto [prefix, name] = parted(written);
            const auto space = self.spaceOf(prefix);
            if (self.handler.begin) self.handler.begin(space, name, XmlAttributes(attributes));
        });
    }

    static void end(void* reader, const char* written) {
        guarded(reader, [&](Inside& self) {
            const auto [prefix, name] = parted(written);
            if (self.handler.end) self.handler.end(self.spaceOf(prefix), name);
            while (!self.spaces.empty() && self.spaces.back().depth == self.depth) self.spaces.pop_back();
            --self.depth;
        });
    }

    static void text(void* reader, const char* characters, int size) {
        guarded(reader, [&](Inside& self) { self.handler.text({characters, static_cast<std::size_t>(size)}); });
    }

    static void documentType(void* reader, const char*, const char*, const char*, int) {
        guarded(reader, [](Inside&) { fail("it has a document type"); });
    }

    void declare(const Name& attribute, const char* address) {
        if (attribute.prefix == "xmlns")
            spaces.push_back({std::string(attribute.own), address, depth});
        else if (attribute.prefix.empty() && attribute.own == "xmlns")
            spaces.push_back({"", address, depth});
    }

    std::string_view spaceOf(std::string_view prefix) const {
        for (auto space = spaces.rbegin(); space != spaces.rend(); ++space)
            if (space->prefix == prefix) return space->address;
        if (!prefix.empty() && prefix != "xml") fail("the prefix " + std::string(prefix) + " has no meaning");
        return {};
    }

    std::unique_ptr<XML_ParserStruct, decltype(&XML_ParserFree)> parser{XML_ParserCreate("UTF-8"), &XML_ParserFree};
    XmlHandler handler;
    std::vector<Space> spaces;
    std::size_t depth = 0;
    std::exception_ptr thrown;
};

XmlReader::XmlReader(XmlHandler handler) : inside_(std::make_unique<Inside>(std::move(handler))) {}
XmlReader::~XmlReader() = default;
void XmlReader::feed(std::string_view piece) { inside_->feed(piece, false); }
void XmlReader::finish() { inside_->feed({}, true); }

void readXml(std::string_view bytes, const XmlHandler& handler) {
    XmlReader reader(handler);
    reader.feed(bytes);
    reader.finish();
}

std::string xmlText(std::string_view text) { return escaped(text, "'"); }
std::string xmlAttribute(std::string_view text) { return escaped(text, "&apos;"); }

}  // namespace support
