#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "host/object.h"

namespace host {

class GcDbDictionary : public GcDbObject {
public:
    static constexpr std::string_view kClass = "GcDbDictionary";
    bool has(std::string_view key) const;
    std::vector<GcDbObjectId> ids() const;  // of all that it holds
    Result<Open<GcDbObject>> getAt(std::string_view key, GcDb::OpenMode) const;
    // A taken key is refused by the dictionary of groups; others replace the old object, which is erased. In the
    // dictionary of groups, "*" gives a name of its own.
    Result<GcDbObjectId> setAt(std::string_view key, GcDbObject&);
};

class GcDbGroup : public GcDbObject {
public:
    static constexpr std::string_view kClass = "GcDbGroup";
    static Open<GcDbGroup> make(std::string_view description, bool selectable);
    std::string description() const;
    bool has(GcDbObjectId) const;
    Gcad::ErrorStatus append(std::span<const GcDbObjectId>);  // after setAt; keeps the order
};

// Groups that only their owner understands, under a key of a dictionary. There may be any number of them, while
// extended data hold 16 kB in all.
class GcDbXrecord : public GcDbObject {
public:
    static constexpr std::string_view kClass = "GcDbXrecord";
    static Open<GcDbXrecord> make(std::span<const resbuf> groups);
    std::vector<resbuf> groups() const;  // with those that begin every such record
};

// The order of drawing of a space, under "ACAD_SORTENTS" in its extension dictionary. Without one, entities are drawn
// in order of creation. What is moved keeps its present order among itself; ids that are not in the space are passed
// over. The order counts from when the table closes.
class GcDbSortentsTable : public GcDbObject {
public:
    static constexpr std::string_view kClass = "GcDbSortentsTable";
    static Open<GcDbSortentsTable> make();
    Gcad::ErrorStatus setBlockId(GcDbObjectId space);
    Gcad::ErrorStatus moveToTop(std::span<const GcDbObjectId>);
    Gcad::ErrorStatus moveToBottom(std::span<const GcDbObjectId>);

private:
    Gcad::ErrorStatus move(std::span<const GcDbObjectId>, bool up);
};

}  // namespace host
