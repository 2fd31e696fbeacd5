#include "support/xml.h"

#include <expat.h>

#include <exception>
#include <memory>

#include "support/error.h"
#include "support/text.h"

namespace support {
namespace {

constexpr char kBetween = '\1';  // parts a name from its namespace; no document can hold it
constexpr int kDeepest = 200;

std::pair<std::string_view, std::string_view> parted(std::string_view name) {
    const auto end = name.find(kBetween);
    if (end == name.npos) return {"", name};
    return {name.substr(0, end), name.substr(end + 1)};
}

class Reading {
public:
    explicit Reading(const XmlHandler& handler) : handler_(handler) {
        XML_SetUserData(parser_.get(), this);
        XML_SetElementHandler(parser_.get(), &begin, &end);
        XML_SetCharacterDataHandler(parser_.get(), &text);
        XML_SetStartDoctypeDeclHandler(parser_.get(), &documentType);
    }

    void feed(std::string_view bytes, bool last) {
        const auto status = XML_Parse(parser_.get(), bytes.data(), static_cast<int>(bytes.size()), last);
        if (failure_) std::rethrow_exception(failure_);
        if (status != XML_STATUS_OK)
            throw ValueError(XML_ErrorString(XML_GetErrorCode(parser_.get())) +
                             (": line " + std::to_string(XML_GetCurrentLineNumber(parser_.get()))) + ", column " +
                             std::to_string(XML_GetCurrentColumnNumber(parser_.get())));
    }

private:
    // The parser is C, so no exception may pass through it.
    template <class Step> static void guarded(void* reading, Step step) {
        auto& self = *static_cast<Reading*>(reading);
        if (self.failure_) return;
        try {
            step(self);
        } catch (...) {
            self.failure_ = std::current_exception();
            XML_StopParser(self.parser_.get(), XML_FALSE);
        }
    }

    static void begin(void* reading, const char* written, const char** attributes) {
        guarded(reading, [&](Reading& self) {
            if (++self.depth_ > kDeepest) throw ValueError("XML nested too deeply");
            if (!self.handler_.begin) return;
            self.attributes_.clear();
            for (; *attributes; attributes += 2)
                if (const auto [space, name] = parted(attributes[0]); space.empty())
                    self.attributes_.emplace_back(name, attributes[1]);
            const auto [space, name] = parted(written);
            self.handler_.begin(space, name, self.attributes_);
        });
    }

    static void end(void* reading, const char* written) {
        guarded(reading, [&](Reading& self) {
            --self.depth_;
            const auto [space, name] = parted(written);
            if (self.handler_.end) self.handler_.end(space, name);
        });
    }

    static void text(void* reading, const char* characters, int size) {
        guarded(reading, [&](Reading& self) {
            if (self.handler_.text) self.handler_.text({characters, static_cast<std::size_t>(size)});
        });
    }

    static void documentType(void* reading, const char*, const char*, const char*, int) {
        guarded(reading, [](Reading&) { throw ValueError("XML with a document type"); });
    }

    const XmlHandler& handler_;
    std::unique_ptr<XML_ParserStruct, decltype(&XML_ParserFree)> parser_{XML_ParserCreateNS("UTF-8", kBetween),
                                                                         &XML_ParserFree};
    XmlHandler::Attributes attributes_;
    std::exception_ptr failure_;
    int depth_ = 0;
};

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

void readXml(std::string_view bytes, const XmlHandler& handler) {
    constexpr std::size_t kPiece = 16 << 20;  // the parser counts bytes in an int
    Reading reading(handler);
    for (; bytes.size() > kPiece; bytes.remove_prefix(kPiece)) reading.feed(bytes.substr(0, kPiece), false);
    reading.feed(bytes, true);
}

std::string xmlText(std::string_view text) { return escaped(text, "'"); }
std::string xmlAttribute(std::string_view text) { return escaped(text, "&apos;"); }

}  // namespace support
