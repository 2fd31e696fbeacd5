#include "support/xml.h"

#include <algorithm>
#include <charconv>
#include <cstdint>
#include <deque>
#include <optional>

#include "support/error.h"
#include "support/text.h"

namespace support {
namespace {

constexpr std::size_t kMostOpen = 200;         // elements within each other, and namespaces declared by them
constexpr std::size_t kLongestMark = 1 << 20;  // a tag, comment or the like that comes in several pieces

constexpr bool isBlank(char c) { return c == ' ' || c == '\n' || c == '\r' || c == '\t'; }

void skipBlanks(std::string_view& rest) {
    while (!rest.empty() && isBlank(rest.front())) rest.remove_prefix(1);
}

std::string_view takeName(std::string_view& rest) {
    const auto ends = [](char c) { return c == '=' || c == '<' || c == '>' || c == '/' || isBlank(c); };
    const auto name = rest.substr(0, std::ranges::find_if(rest, ends) - rest.begin());
    rest.remove_prefix(name.size());
    return name;
}

// "x:row" as "x" and "row"
std::pair<std::string_view, std::string_view> parted(std::string_view name) {
    const auto colon = name.find(':');
    if (colon == name.npos) return {"", name};
    return {name.substr(0, colon), name.substr(colon + 1)};
}

// How many bytes at the end belong to a character that is not yet whole.
std::size_t cutOff(std::string_view bytes) {
    for (std::size_t count = 1; count <= std::min<std::size_t>(3, bytes.size()); ++count) {
        const auto byte = static_cast<unsigned char>(bytes[bytes.size() - count]);
        if (byte >= 0xC0) return count < (byte < 0xE0 ? 2 : byte < 0xF0 ? 3 : 4) ? count : 0;
        if (byte < 0x80) return 0;
    }
    return 0;
}

bool allowed(char32_t character) {
    if (character < ' ') return character == '\t' || character == '\n' || character == '\r';
    return character != 0xFFFE && character != 0xFFFF && character <= 0x10FFFF && (character & ~0x7FFu) != 0xD800;
}

}  // namespace

// Without document types XML is a small language, and reading it here takes a third of the time that the usual library
// takes. Large workbooks and city models are little else.
struct XmlReader::Inside {
    explicit Inside(XmlHandler told) : handler(std::move(told)) {}

    void feed(std::string_view piece, bool last) {
        std::string joined;
        if (!unfinished.empty()) {
            joined = std::move(unfinished);
            piece = joined += piece;
        }
        auto rest = piece.substr(0, piece.size() - (last ? 0 : cutOff(piece)));
        if (!isUtf8(rest)) fail("it is not UTF-8");
        if (std::ranges::any_of(rest, [](unsigned char c) { return c < ' ' && !isBlank(static_cast<char>(c)); }))
            fail("it holds a control character");
        while (!rest.empty() && take(rest, last)) {
        }
        if (last && (!rest.empty() || !open.empty() || !hasRoot)) fail("it ends too early");
        unfinished = piece.substr(rest.data() - piece.data());
        if (unfinished.size() > kLongestMark) fail("a mark has no end");
    }

private:
    struct Space {
        std::string prefix, address;
        std::size_t depth;
    };

    [[noreturn]] static void fail(const std::string& why) {
        throw ValueError("This XML cannot be read: " + std::string(cut(why, 80)));
    }

    // The next text or mark. False when the rest of it is yet to come.
    bool take(std::string_view& rest, bool last) {
        if (rest.front() != '<') return takeText(rest, last);
        if (rest.starts_with("<!--")) return takeEnclosed(rest, "<!--", "-->").has_value();
        if (rest.starts_with("<?")) return takeEnclosed(rest, "<?", "?>").has_value();
        if (constexpr std::string_view kLiteral = "<![CDATA["; rest.starts_with(kLiteral)) {
            const auto text = takeEnclosed(rest, kLiteral, "]]>");
            if (text) tell(*text, false);
            return text.has_value();
        } else if (rest.starts_with("<!") && (last || rest.size() >= kLiteral.size())) {
            fail("it has a document type");
        }
        if (rest.starts_with("</")) {
            auto name = takeEnclosed(rest, "</", ">");
            if (!name) return false;
            while (!name->empty() && isBlank(name->back())) name->remove_suffix(1);
            end(*name);
            return true;
        }
        return takeBegin(rest);
    }

    static std::optional<std::string_view> takeEnclosed(std::string_view& rest, std::string_view begin,
                                                        std::string_view end) {
        const auto found = rest.find(end, begin.size());
        if (found == rest.npos) return {};
        const auto inside = rest.substr(begin.size(), found - begin.size());
        rest.remove_prefix(found + end.size());
        return inside;
    }

    bool takeText(std::string_view& rest, bool last) {
        auto text = rest.substr(0, rest.find('<'));
        if (text.size() == rest.size() && !last) {  // a reference or a line end may go on in the next piece
            const auto reference = text.rfind('&');
            if (reference != text.npos && text.find(';', reference) == text.npos) text = text.substr(0, reference);
            if (text.ends_with('\r')) text.remove_suffix(1);
        }
        rest.remove_prefix(text.size());
        tell(text, true);
        return !text.empty();
    }

    bool takeBegin(std::string_view& rest) {
        auto ahead = rest.substr(1);
        const auto name = takeName(ahead);
        written.clear();
        while (true) {
            skipBlanks(ahead);
            if (ahead.starts_with('>') || ahead.starts_with("/>")) break;
            const auto key = takeName(ahead);
            skipBlanks(ahead);
            if (ahead.size() < 2) return false;
            if (key.empty() || ahead.front() != '=') fail("a tag is broken");
            ahead.remove_prefix(1);
            skipBlanks(ahead);
            if (ahead.empty()) return false;
            const auto end = ahead.find(ahead.front(), 1);
            if (ahead.front() != '"' && ahead.front() != '\'') fail("an attribute is without quotes");
            if (end == ahead.npos) return false;
            written.emplace_back(key, ahead.substr(1, end - 1));
            ahead.remove_prefix(end + 1);
        }
        const bool whole = ahead.front() == '/';
        ahead.remove_prefix(whole ? 2 : 1);
        rest = ahead;
        begin(name);
        if (whole) end(name);
        return true;
    }

    void begin(std::string_view name) {
        if (name.empty()) fail("a tag is without a name");
        if (hasRoot && open.empty()) fail("it goes on behind its end");
        if (open.size() == kMostOpen || spaces.size() > kMostOpen) fail("it is nested too deeply");
        hasRoot = true;
        open.emplace_back(name);
        attributes.clear();
        room.clear();
        for (const auto& [key, value] : written) {
            const auto [prefix, local] = parted(key);
            if (key == "xmlns" || prefix == "xmlns")
                spaces.push_back(
                    {std::string(prefix.empty() ? "" : local), std::string(plain(value, true)), open.size()});
            else if (prefix.empty())
                attributes.emplace_back(key, plain(value, true));
        }
        const auto [prefix, local] = parted(name);
        const auto space = spaceOf(prefix);
        if (handler.begin) handler.begin(space, local, attributes);
    }

    void end(std::string_view name) {
        if (open.empty() || open.back() != name) fail("</" + std::string(name) + "> ends what did not begin");
        const auto [prefix, local] = parted(name);
        if (handler.end) handler.end(spaceOf(prefix), local);
        while (!spaces.empty() && spaces.back().depth == open.size()) spaces.pop_back();
        open.pop_back();
    }

    std::string_view spaceOf(std::string_view prefix) const {
        for (auto space = spaces.rbegin(); space != spaces.rend(); ++space)
            if (space->prefix == prefix) return space->address;
        if (!prefix.empty() && prefix != "xml") fail("the prefix " + std::string(prefix) + " has no meaning");
        return {};
    }

    void tell(std::string_view text, bool hasReferences) {
        if (open.empty()) {
            if (text.find_first_not_of(" \t\r\n\uFEFF") != text.npos) fail("there is text outside of it");
        } else if (handler.text && !text.empty()) {
            room.clear();
            handler.text(plain(text, false, hasReferences));
        }
    }

    // With references replaced and line ends made one; a view of the text itself when there is nothing to do.
    std::string_view plain(std::string_view text, bool inAttribute, bool hasReferences = true) {
        if (std::ranges::none_of(text, [](unsigned char c) { return c == '&' || c < ' '; })) return text;
        auto& result = room.emplace_back();
        while (!text.empty()) {
            if (text.front() == '&' && hasReferences) {
                append(result, takeReference(text));
                continue;
            }
            char character = text.front();
            text.remove_prefix(text.starts_with("\r\n") ? 2 : 1);
            if (character == '\r') character = '\n';
            result += inAttribute && isBlank(character) ? ' ' : character;
        }
        return result;
    }

    static char32_t takeReference(std::string_view& text) {
        const auto name = takeEnclosed(text, "&", ";").value_or("");
        constexpr std::pair<std::string_view, char32_t> kNamed[] = {
            {"lt", '<'}, {"gt", '>'}, {"amp", '&'}, {"quot", '"'}, {"apos", '\''}};
        for (const auto& [known, character] : kNamed)
            if (name == known) return character;
        const bool hexadecimal = name.starts_with("#x");
        std::uint32_t number = 0;
        const auto digits = name.substr(std::min<std::size_t>(name.size(), hexadecimal ? 2 : 1));
        const auto [end, error] = std::from_chars(digits.begin(), digits.end(), number, hexadecimal ? 16 : 10);
        if (!name.starts_with('#') || end != digits.end() || error != std::errc() || !allowed(number))
            fail("&" + std::string(name) + "; has no meaning");
        return number;
    }

    XmlHandler handler;
    std::string unfinished;  // begins a text or mark whose end is yet to come
    std::vector<std::string> open;
    bool hasRoot = false;
    std::vector<Space> spaces;
    XmlHandler::Attributes written, attributes;  // of the tag being read
    std::deque<std::string> room;                // for texts that differ from what is written
};

XmlReader::XmlReader(XmlHandler handler) : inside_(std::make_unique<Inside>(std::move(handler))) {}
XmlReader::~XmlReader() = default;
void XmlReader::feed(std::string_view piece) { inside_->feed(piece, false); }
void XmlReader::finish() { inside_->feed({}, true); }

namespace {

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
    XmlReader reader(handler);
    reader.feed(bytes);
    reader.finish();
}

std::string xmlText(std::string_view text) { return escaped(text, "'"); }
std::string xmlAttribute(std::string_view text) { return escaped(text, "&apos;"); }

}  // namespace support
