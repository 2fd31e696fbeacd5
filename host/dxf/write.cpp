#include "host/dxf/write.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <set>
#include <span>
#include <unordered_set>

#include "host/drawing/native_table.h"
#include "host/dxf/encoding.h"
#include "support/text.h"

namespace host::dxf {

namespace {

class Writer {
public:
    explicit Writer(Store& drawing) : drawing_(drawing) {}

    std::string write() {
        prepare();
        section("HEADER", [&] { header(); });
        foreignSections([](auto& name) { return name == "CLASSES"; });
        section("TABLES", [&] { tables(); });
        section("BLOCKS", [&] {
            for (const auto handle : livingRecords("BLOCK_RECORD")) block(*drawing_.find(handle));
        });
        section("ENTITIES", [&] {
            for (const auto space : currentSpaces_) entities(*drawing_.find(space));
        });
        section("OBJECTS", [&] {
            for (const auto handle : drawing_.others)
                if (stays(handle)) object(*drawing_.find(handle), livingGroups(*drawing_.find(handle)));
        });
        foreignSections([](auto& name) { return name != "CLASSES"; });
        line(0, "EOF");
        return std::move(file_);
    }

private:
    // Finds what must be known before the first table is written.
    void prepare() {
        std::size_t objects = 0;
        std::unordered_set<std::string_view> seen;
        auto visit = [&](const Object& object) {
            ++objects;
            highestHandle_ = std::max(highestHandle_, object.handle);
            for (auto& [application, data] : object.xdata)
                if (seen.insert(application).second && !drawing_.named("APPID", application))
                    applications_.insert(application);
        };
        auto visitAll = [&](const std::vector<std::uint64_t>& handles) {
            for (const auto handle : handles) {
                const auto& object = *drawing_.find(handle);
                if (object.erased) continue;
                visit(object);
                std::ranges::for_each(object.parts, visit);
            }
        };
        for (const auto table : drawing_.tables) visitAll(drawing_.find(table)->members);
        for (const auto block : livingRecords("BLOCK_RECORD")) visitAll(drawing_.find(block)->members);
        visitAll(drawing_.others);
        file_.reserve(50000 + objects * 200);

        for (const auto handle : drawing_.others) {
            const auto& group = *drawing_.find(handle);
            if (group.type != "GROUP") continue;
            const auto members = drawing_.living(handlesOf(group, 340));
            if (members.empty()) emptyGroups_.insert(handle);
            for (const auto* member : members) memberships_.emplace_back(member->handle, handle);
        }
        std::ranges::sort(memberships_);
    }

    std::vector<std::uint64_t> livingRecords(std::string_view type) {
        auto records = drawing_.table(type).members;
        std::erase_if(records, [&](auto record) { return drawing_.find(record)->erased; });
        return records;
    }

    // Whether an object goes into the file: neither it nor what it belongs to was erased.
    bool stays(std::uint64_t handle) {
        for (int level = 0; level < 100; ++level) {
            const auto* object = drawing_.find(handle);
            if (!object) break;
            if (object->erased || emptyGroups_.contains(handle)) return false;
            handle = object->owner;
        }
        return true;
    }

    // The groups without those that refer to an erased object.
    std::vector<resbuf> livingGroups(const Object& object) {
        // What leads a pair of groups, and which of them is the handle.
        const bool dictionary = object.type.find("DICTIONARY") != std::string::npos,
                   order = object.type == "SORTENTSTABLE";
        const int leads = dictionary ? 3 : order ? 331 : object.type == "GROUP" ? 340 : -1;
        std::vector<resbuf> living;
        for (auto group = object.groups.begin(); group != object.groups.end(); ++group) {
            const auto second = group + 1;
            const bool pair = (dictionary || order) && second != object.groups.end();
            if (group->restype == leads) {
                const auto* handle = std::get_if<std::string>(&(dictionary && pair ? second : group)->value);
                if (handle && !stays(readHandle(*handle).value_or(0))) {
                    if (pair) ++group;
                    continue;
                }
            }
            living.push_back(*group);
        }
        return living;
    }

    void foreignSections(auto wanted) {
        for (auto& [name, groups] : drawing_.foreignSections)
            if (wanted(name)) section(name, [&groups = groups, this] { all(groups); });
    }

    void section(std::string_view name, auto content) {
        line(0, "SECTION");
        line(2, name);
        content();
        line(0, "ENDSEC");
    }

    void header() {
        for (auto& [name, groups] : drawing_.variables()) {
            line(9, name);
            if (name == "$ACADVER")
                group({1, std::max(std::string(kOldestVersion), groups.front().rstring())});
            else if (name == "$HANDSEED")
                line(5, handleText(std::max(drawing_.nextHandle() + applications_.size(), highestHandle_ + 1)));
            else
                all(groups);
        }
    }

    void tables() {
        // Layers must name one, though only plotting by style uses it.
        const auto plotStyle = textOf(*drawing_.dictionary("ACAD_PLOTSTYLENAME"), 340, "0");
        for (const auto handle : drawing_.tables) {
            auto head = *drawing_.find(handle);
            const auto name = nameOf(head);
            const auto records = livingRecords(name);
            const auto added = name == "APPID" ? applications_.size() : 0;
            putGroup(head, "AcDbSymbolTable", {70, static_cast<std::int64_t>(records.size() + added)});
            dropGroup(head, {}, 2);

            line(0, "TABLE");
            group({2, name});
            rest(head, head.groups, 0);
            for (const auto handleOfRecord : records) {
                const auto& record = *drawing_.find(handleOfRecord);
                if (name != "LAYER" || findGroup(record, 390)) {
                    object(record, record.groups);
                    continue;
                }
                auto groups = record.groups;
                groups.push_back({390, plotStyle});
                object(record, groups);
            }
            if (added != 0) addApplications(handle);
            line(0, "ENDTAB");
        }
    }

    // Extended data count only when their application is registered.
    void addApplications(std::uint64_t table) {
        auto next = drawing_.nextHandle();
        for (const auto application : applications_)
            object({.handle = next++, .owner = table, .type = "APPID"}, {{{100, "AcDbSymbolTableRecord"},
                                                                          {100, "AcDbRegAppTableRecord"},
                                                                          {2, std::string(application)},
                                                                          {70, 0}}});
    }

    void block(const Object& record) {
        for (auto& part : record.parts) {
            if (part.type == "ENDBLK" && std::ranges::find(currentSpaces_, record.handle) == currentSpaces_.end())
                entities(record);
            line(0, part.type);
            rest(part, part.groups, record.handle);
        }
    }

    void entities(const Object& space) {
        const bool paper = support::lower(nameOf(space)).starts_with("*paper_space");
        for (const auto handle : space.members) {
            const auto& entity = *drawing_.find(handle);
            if (entity.erased) continue;
            line(0, entity.type);
            if (entity.cells.empty())
                rest(entity, entity.groups, space.handle, paper);
            else
                rest(entity, allGroups(entity), space.handle, paper);
            for (auto& part : entity.parts) {
                line(0, part.type);
                rest(part, part.groups, handle, paper);
            }
        }
    }

    void object(const Object& object, std::span<const resbuf> groups) {
        line(0, object.type);
        rest(object, groups, object.owner);
    }

    // What follows the type of an object.
    void rest(const Object& object, std::span<const resbuf> groups, std::uint64_t owner, bool inPaperSpace = false) {
        line(object.type == "DIMSTYLE" ? 105 : 5, handleText(object.handle));
        auto reactors = object.reactors;
        for (const auto& [member, group] :
             std::ranges::equal_range(memberships_, object.handle, {}, &Membership::first))
            if (std::ranges::count(reactors, group) == 0) reactors.push_back(group);
        std::erase_if(reactors, [&](auto handle) { return !stays(handle); });
        handles("{ACAD_REACTORS", 330, reactors);
        if (object.extensionDictionary != 0 && stays(object.extensionDictionary))
            handles("{ACAD_XDICTIONARY", 360, {{object.extensionDictionary}});
        // Only tables and the dictionary of all others belong to nobody; what else says so is thrown away by others.
        if (owner != 0 || object.type == "TABLE" || object.type == "DICTIONARY") line(330, handleText(owner));
        static const resbuf entity{100, "AcDbEntity"};
        for (auto& one : groups) {
            group(one);
            if (inPaperSpace && one == entity) line(67, "1");
        }
        for (auto& [application, data] : object.xdata) {
            code(1001);
            text(application);
            extendedData(data);
        }
    }

    void handles(std::string_view name, int code, std::span<const std::uint64_t> all) {
        if (all.empty()) return;
        line(102, name);
        for (const auto handle : all) line(code, handleText(handle));
        line(102, "}");
    }

    void extendedData(std::span<const resbuf> data) {
        Pieces pieces;
        auto piece = [&](std::string_view inFile) {
            line(1000, inFile);
            pieces.passed(inFile);
        };
        for (auto& item : data) {
            if (item.restype != 1000) {
                group(item);
                pieces = {};
                continue;
            }
            std::string escaped;
            appendEscaped(escaped, item.rstring());
            std::string_view left = escaped;
            if (pieces.continues(left)) piece("");
            do {
                const auto size = Pieces::fitting(left);
                piece(left.substr(0, size));
                left.remove_prefix(size);
            } while (!left.empty());
        }
    }

    void all(std::span<const resbuf> groups) {
        for (auto& one : groups) group(one);
    }

    void group(const resbuf& group) {
        code(group.restype);
        if (const auto* value = std::get_if<std::string>(&group.value))
            text(*value);
        else if (const auto* whole = std::get_if<std::int64_t>(&group.value))
            digits(*whole);
        else if (const auto* number = std::get_if<double>(&group.value))
            real(*number);
        else if (const auto* flat = std::get_if<GcGePoint2d>(&group.value))
            point(group.restype, {flat->x, flat->y});
        else if (const auto* point3d = std::get_if<GcGePoint3d>(&group.value))
            point(group.restype, {point3d->x, point3d->y, point3d->z});
    }

    void point(int first, std::initializer_list<double> coordinates) {
        for (int next = first; const double coordinate : coordinates) {
            if (next != first) code(next);
            real(coordinate);
            next += 10;
        }
    }

    void line(int groupCode, std::string_view inFile) {
        code(groupCode);
        file_ += inFile;
        file_ += '\n';
    }
    void code(int groupCode) { digits(groupCode); }
    void digits(std::int64_t number) {
        std::array<char, 24> digits;
        auto* end = std::to_chars(digits.data(), digits.data() + digits.size(), number).ptr;
        *end++ = '\n';
        file_.append(digits.data(), static_cast<std::size_t>(end - digits.data()));
    }
    void text(std::string_view value) {
        appendEscaped(file_, value);
        file_ += '\n';
    }
    // Always with a point or an exponent: strict programs take "24" for no real number.
    void real(double number) {
        std::array<char, 32> digits;
        auto* end = std::to_chars(digits.data(), digits.data() + digits.size(), number).ptr;
        if (std::none_of(digits.data(), end, [](char c) { return c == '.' || c == 'e'; })) {
            *end++ = '.';
            *end++ = '0';
        }
        *end++ = '\n';
        file_.append(digits.data(), static_cast<std::size_t>(end - digits.data()));
    }

    Store& drawing_;
    std::string file_ = {};
    std::array<std::uint64_t, 2> currentSpaces_{drawing_.modelSpace(),
                                                drawing_.named("BLOCK_RECORD", GCDB_PAPER_SPACE)->handle};
    std::uint64_t highestHandle_ = 0;
    std::set<std::string_view> applications_ = {};  // with extended data, but not registered
    std::unordered_set<std::uint64_t> emptyGroups_ = {};
    using Membership = std::pair<std::uint64_t, std::uint64_t>;  // an object, and a group that wants to hear of it
    std::vector<Membership> memberships_ = {};
};

}  // namespace

std::string write(Store& drawing) { return Writer(drawing).write(); }

}  // namespace host::dxf
