#include "host/dxf/read.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstring>
#include <iterator>
#include <unordered_set>

#include "host/drawing/store.h"
#include "host/dxf/encoding.h"
#include "support/error.h"
#include "support/number.h"
#include "support/text.h"

namespace host::dxf {

namespace {

constexpr std::size_t kMostObjects = 10'000'000, kMostGroups = 10'000'000, kMostGroupsInAll = 100'000'000;

// The groups of a file, one after another.
class Groups {
public:
    static constexpr int kEnd = -1;

    explicit Groups(std::string_view text) : text_(text) { next(); }

    int code = kEnd;
    std::string_view value = {};

    bool is(int wanted, std::string_view text) const { return code == wanted && value == text; }

    void next() {
        do step();
        while (code == 999);  // comments
    }

    [[noreturn]] void fail(std::string_view reason) const {
        const auto line = 1 + std::ranges::count(text_.substr(0, start_), '\n');
        throw support::ValueError("Line " + std::to_string(line) + ": " + std::string(reason));
    }

private:
    void step() {
        start_ = at_;
        skipBlanks();
        const auto* begin = text_.data() + at_;
        const auto [end, error] = std::from_chars(begin, text_.data() + text_.size(), code);
        at_ += static_cast<std::size_t>(end - begin);
        skipBlanks();
        if (at_ == text_.size()) {
            if (error == std::errc()) fail("the file ends within a group");
            code = kEnd;
            return;
        }
        if (error != std::errc() || text_[at_] != '\n' || code < 0 || code > kHighestCode)
            fail(start_ == 0 ? "this is no DXF file" : "the code of a group should stand here");
        ++at_;
        const auto* found = static_cast<const char*>(std::memchr(text_.data() + at_, '\n', text_.size() - at_));
        const auto lineEnd = found ? static_cast<std::size_t>(found - text_.data()) : text_.size();
        value = text_.substr(at_, lineEnd - at_);
        if (value.ends_with('\r')) value.remove_suffix(1);
        at_ = std::min(lineEnd + 1, text_.size());
        // Types and markers are names: some programs put blanks around them.
        if (code == 0 || code == 100) value = support::trim(value);
    }

    void skipBlanks() {
        while (at_ < text_.size() && (text_[at_] == ' ' || text_[at_] == '\r' || text_[at_] == '\t')) ++at_;
    }

    std::string_view text_;
    std::size_t start_ = 0, at_ = 0;  // of the present group, of the next
};

class Reader {
public:
    Reader(std::string_view text, std::uint64_t above) : in_(text), above_(above) {}

    Content read() {
        if (in_.code == Groups::kEnd) in_.fail("the file is empty");
        while (in_.code != Groups::kEnd && !in_.is(0, "EOF")) {
            if (in_.code == 9) {  // an old library ends the header twice, with variables between
                header();
                in_.next();
                continue;
            }
            if (!in_.is(0, "SECTION")) in_.fail("a section should begin here");
            in_.next();
            if (in_.code != 2) in_.fail("the name of a section should stand here");
            section(std::string(in_.value));
        }
        file_.ended = in_.code != Groups::kEnd;
        return std::move(file_);
    }

private:
    void section(const std::string& name) {
        in_.next();
        if (name == "HEADER")
            header();
        else if (name == "TABLES")
            tables();
        else if (name == "BLOCKS")
            blocks();
        else if (name == "ENTITIES")
            entities(file_.entities, "ENDSEC");
        else if (name == "OBJECTS")
            until("ENDSEC", [&] { file_.others.push_back(object()); });
        else
            foreign(name);
        in_.next();
    }

    // Calls take() for each object before the one of that type, which becomes the present group.
    void until(std::string_view type, auto take) {
        while (!in_.is(0, type)) {
            if (in_.code == Groups::kEnd) in_.fail("the file ends before " + std::string(type));
            if (in_.code != 0) in_.fail("an object should begin here");
            if (in_.value == "ENDSEC" || in_.value == "EOF" || in_.value == "SECTION")
                in_.fail(std::string(type) + " is missing");
            take();
        }
    }

    void header() {
        while (in_.code == 9) {
            const bool isFirst = variables_.insert(in_.value).second;
            Section variable(std::string(in_.value), {});
            in_.next();
            if (variable.first == "$HANDSEED" && in_.code == 5 && handleHere() < kHighestCounted)
                file_.handleSeed = handleHere();
            while (in_.code != 9 && in_.code > 0) variable.second.push_back(group());
            if (isFirst) file_.variables.push_back(std::move(variable));
        }
        until("ENDSEC", [&] { in_.fail("a variable should stand here"); });
    }

    void tables() {
        until("ENDSEC", [&] {
            if (in_.value != "TABLE") in_.fail("a table should begin here");
            auto& table = file_.tables.emplace_back();
            table.head = object();
            dropGroup(*table.head, {}, 70);  // the number of records
            until("ENDTAB", [&] { table.records.push_back(object()); });
            in_.next();
        });
    }

    void blocks() {
        until("ENDSEC", [&] {
            if (in_.value != "BLOCK") in_.fail("a block should begin here");
            auto& block = file_.blocks.emplace_back();
            block.begin = object();
            entities(block.entities, "ENDBLK");
            block.end = object();
        });
    }

    void entities(Objects& list, std::string_view end) {
        until(end, [&] {
            auto next = object();
            const bool part = next->type == "ATTRIB" || next->type == "VERTEX" || next->type == "SEQEND";
            if (!part)
                list.push_back(std::move(next));
            else if (!list.empty() && takes(*list.back(), next->type))
                list.back()->parts.push_back(std::move(*next));
            else
                file_.strays = true;
        });
    }

    static bool takes(const Object& entity, std::string_view part) {
        const bool ended = !entity.parts.empty() && entity.parts.back().type == "SEQEND";
        return !ended &&
               ((entity.type == "INSERT" && part != "VERTEX") || (entity.type == "POLYLINE" && part != "ATTRIB"));
    }

    void foreign(const std::string& name) {
        auto& groups = file_.foreignSections.emplace_back(name, std::vector<resbuf>()).second;
        while (!in_.is(0, "ENDSEC")) {
            if (in_.code == Groups::kEnd) in_.fail("the file ends before ENDSEC");
            groups.push_back(group());
        }
        count(groups.size());
    }

    std::unique_ptr<Object> object() {
        if (++objects_ > kMostObjects) in_.fail("the drawing has too many objects");
        auto made = std::make_unique<Object>(Object{.type = std::string(in_.value), .fromFile = true});
        const int handleCode = made->type == "DIMSTYLE" ? 105 : 5;
        groups_.clear();
        in_.next();
        // Until the first marker stands what belongs to every object.
        while (in_.code > 0 && in_.code != 100) {
            if (in_.code == handleCode && made->handle == 0) {
                made->handle = handle();
                if (made->handle < kHighestCounted) file_.highestHandle = std::max(file_.highestHandle, made->handle);
            } else if (in_.code == 330 && made->owner == 0)
                made->owner = handle();
            else
                groupOf(*made);
        }
        while (in_.code > 0) groupOf(*made);
        count(groups_.size());
        made->groups.assign(std::move_iterator(groups_.begin()), std::move_iterator(groups_.end()));
        return made;
    }

    void groupOf(Object& object) {
        if (in_.code == 102 && in_.value.starts_with('{'))
            applicationGroups(object);
        else if (in_.code == 1001)
            extendedData(object);
        else
            add(group());
    }

    void add(resbuf group) {
        if (groups_.size() == kMostGroups) in_.fail("the object has too many groups");
        groups_.push_back(std::move(group));
    }

    void count(std::size_t groups) {
        allGroups_ += groups;
        if (allGroups_ > kMostGroupsInAll) in_.fail("the drawing is too large");
    }

    // "{NAME" to "}"
    void applicationGroups(Object& object) {
        const bool dictionary = in_.value == "{ACAD_XDICTIONARY", reactors = in_.value == "{ACAD_REACTORS";
        // Which references show a block follows from them, and would be wrong after the first change.
        const bool known = dictionary || reactors || in_.value == "{BLKREFS";
        const auto brace = [&] { known ? in_.next() : add(group()); };
        brace();
        while (in_.code > 0 && in_.code != 102) {
            auto inside = group();
            if (!known) {
                add(std::move(inside));
                continue;
            }
            const auto* text = std::get_if<std::string>(&inside.value);
            const auto meant = text ? readHandle(*text).value_or(0) : 0;
            if (dictionary) object.extensionDictionary = meant;
            if (reactors && meant != 0) object.reactors.push_back(meant);
        }
        if (in_.code == 102) brace();
    }

    void extendedData(Object& object) {
        auto& list = object.xdata.emplace_back(unescaped(in_.value), std::vector<resbuf>()).second;
        Pieces pieces;
        for (in_.next(); in_.code >= 1000 && in_.code != 1001;) {
            if (list.size() == kMostGroups) in_.fail("the object has too many groups");
            const auto inFile = in_.value;
            const bool text = in_.code == 1000;
            auto next = group();
            if (!text || !pieces.continues(inFile))
                list.push_back(std::move(next));
            else if (list.back().rstring().empty())
                list.back() = std::move(next);
            else
                std::get<std::string>(list.back().value) += next.rstring();
            if (text)
                pieces.passed(inFile);
            else
                pieces = {};
        }
        count(list.size());
        if (object.xdata.back().first.empty()) object.xdata.pop_back();  // nobody's
    }

    // The present group; the next one becomes the present.
    resbuf group() {
        const int code = in_.code;
        switch (kindOf(code)) {
            case Kind::kReal: return {code, beginsPoint(code) ? point(code) : real()};
            case Kind::kWhole: return {code, whole()};
            case Kind::kHandle: return {code, handleValue()};
            case Kind::kText: break;
        }
        resbuf made{code, in_.value.find('^') == in_.value.npos ? std::string(in_.value) : unescaped(in_.value)};
        in_.next();
        return made;
    }

    decltype(resbuf::value) point(int code) {
        const double x = real();
        if (in_.code != code + 10) return x;
        const double y = real();
        if (in_.code != code + 20) return GcGePoint2d{x, y};
        return GcGePoint3d{x, y, real()};
    }

    double real() {
        double value = 0;
        const auto text = in_.value;
        const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
        if (error != std::errc() || end != text.data() + text.size()) {
            const auto read = support::readReal(text);
            if (!read) in_.fail("a number should stand here");
            value = *read;
        }
        if (!std::isfinite(value)) in_.fail("this number is not finite");
        in_.next();
        return value;
    }

    std::int64_t whole() {
        std::int64_t value = 0;
        const auto text = in_.value;
        const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
        if (error != std::errc() || end != text.data() + text.size()) {
            const auto read = support::readReal(text);  // "  70", and "70.0" of careless programs
            if (!read || std::trunc(*read) != *read || std::abs(*read) > 1e15)
                in_.fail("a whole number should stand here");
            value = static_cast<std::int64_t>(*read);
        }
        in_.next();
        return value;
    }

    std::uint64_t handleHere() const {
        const auto read = readHandle(support::trim(in_.value));
        return read && *read < ~std::uint64_t{0} - above_ ? *read + above_ : 0;
    }
    std::uint64_t handle() {
        const auto read = handleHere();
        in_.next();
        return read;
    }

    // Handles are texts in groups, all spelled alike so that they can be compared.
    std::string handleValue() {
        const auto text = support::trim(in_.value);
        const auto read = handle();
        return read == 0 ? unescaped(text) : handleText(read);
    }

    Groups in_;
    Content file_ = {};
    std::unordered_set<std::string_view> variables_ = {};  // those that are known
    std::vector<resbuf> groups_ = {};                      // of the object that is being read
    std::uint64_t above_ = 0;
    std::size_t objects_ = 0, allGroups_ = 0;
};

}  // namespace

Content read(std::string_view text, std::uint64_t above) { return Reader(text, above).read(); }

}  // namespace host::dxf
