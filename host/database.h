#pragma once

#include <cstddef>
#include <iterator>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "host/entities.h"
#include "host/object.h"

namespace host {

class GcDbDictionary;

class GcDbLayerTableRecord : public GcDbObject {
public:
    static constexpr std::string_view kClass = "GcDbLayerTableRecord";
    static Open<GcDbLayerTableRecord> make();  // colour 7, Continuous, default lineweight, plotted, unlocked
    using GcDbObject::setName;
    Gcad::ErrorStatus setColor(const GcCmColor&);
    Gcad::ErrorStatus setLineWeight(GcDb::LineWeight);
    Gcad::ErrorStatus setLinetypeObjectId(GcDbObjectId);
    Gcad::ErrorStatus setIsPlottable(bool);
    Gcad::ErrorStatus setIsLocked(bool);  // possible on a locked layer, and holds at once
    GcCmColor color() const;
    GcDb::LineWeight lineWeight() const;
    GcDbObjectId linetypeObjectId() const;
    std::string description() const;
    bool isPlottable() const;  // a layer named Defpoints never plots
    bool isInUse() const;      // as of the table's last generateUsageData
    bool isLocked() const;
};

class GcDbTextStyleTableRecord : public GcDbObject {
public:
    static constexpr std::string_view kClass = "GcDbTextStyleTableRecord";
    static Open<GcDbTextStyleTableRecord> make();
    using GcDbObject::setName;
    Gcad::ErrorStatus setFileName(std::string_view font);
    double textSize() const;  // that all its texts have; 0: each has its own
};

// Positive: drawn; negative: a gap; zero: a dot, or the place of a text.
struct Dash {
    double length = 0;
    std::string text = {};
    GcDbObjectId style = {};
    double scale = 1, rotation = 0;
    GcGeVector2d offset = {};
};
class GcDbLinetypeTableRecord : public GcDbObject {
public:
    static constexpr std::string_view kClass = "GcDbLinetypeTableRecord";
    static Open<GcDbLinetypeTableRecord> make();
    using GcDbObject::setName;
    Gcad::ErrorStatus setAsciiDescription(std::string_view);
    Gcad::ErrorStatus setDashes(std::span<const Dash>);
    double patternLength() const;  // 0 for Continuous
};

// The entities of a space or block definition, in order of creation: for (auto& entity : space->entities(mode)).
// It sees what was there when it began, works on after the space was closed, and passes over what cannot be opened so.
class EntityRange {
public:
    class Iterator {
    public:
        using difference_type = std::ptrdiff_t;
        using value_type = Open<GcDbEntity>;
        Open<GcDbEntity>& operator*() const { return entity_; }
        Iterator& operator++();
        void operator++(int) { ++*this; }
        bool operator==(std::default_sentinel_t) const { return !entity_; }

    private:
        friend class EntityRange;
        explicit Iterator(EntityRange& range) : range_(&range) {}
        EntityRange* range_;
        std::size_t next_ = 0;
        mutable Open<GcDbEntity> entity_ = {};
    };

    EntityRange(std::vector<GcDbObjectId> ids, GcDb::OpenMode mode) : ids_(std::move(ids)), mode_(mode) {}
    Iterator begin() { return std::move(++Iterator(*this)); }
    std::default_sentinel_t end() const { return {}; }

private:
    std::vector<GcDbObjectId> ids_;
    GcDb::OpenMode mode_;
};

// A space or a block definition.
class GcDbBlockTableRecord : public GcDbObject {
public:
    static constexpr std::string_view kClass = "GcDbBlockTableRecord";
    static Open<GcDbBlockTableRecord> make();
    using GcDbObject::setName;  // anonymous ones, too
    Gcad::ErrorStatus setOrigin(const GcGePoint3d&);
    GcGePoint3d origin() const;
    Result<GcDbObjectId> appendGcDbEntity(GcDbEntity&);  // the entity stays open until its own handle closes
    EntityRange entities(GcDb::OpenMode = GcDb::kForRead) const;
};

// Whether two definitions draw the same: the same entities in the same order, equal in all but handles and the names of
// nameless blocks, measured from each definition's origin. Lengths may differ by the tolerance. What cannot be compared
// is unequal.
bool sameContent(const GcDbBlockTableRecord&, const GcDbBlockTableRecord&, double tolerance);

// Lookup ignores letter case and keeps the spelling of the record.
template <class Record> class GcDbSymbolTable : public GcDbObject {
public:
    bool has(std::string_view name) const;
    Result<Open<Record>> getAt(std::string_view name, GcDb::OpenMode) const;  // never degraded
    Result<GcDbObjectId> getObjIdAt(std::string_view name) const;             // opens nothing
    Gcad::ErrorStatus add(Record&);  // refuses a record without a name or with a taken one; it stays open
    std::vector<std::string> names() const;
};
class GcDbBlockTable : public GcDbSymbolTable<GcDbBlockTableRecord> {
public:
    static constexpr std::string_view kClass = "GcDbBlockTable";
};
class GcDbLayerTable : public GcDbSymbolTable<GcDbLayerTableRecord> {
public:
    static constexpr std::string_view kClass = "GcDbLayerTable";
    void generateUsageData();  // one pass over the drawing, for isInUse of its records
};
class GcDbLinetypeTable : public GcDbSymbolTable<GcDbLinetypeTableRecord> {
public:
    static constexpr std::string_view kClass = "GcDbLinetypeTable";
};
class GcDbTextStyleTable : public GcDbSymbolTable<GcDbTextStyleTableRecord> {
public:
    static constexpr std::string_view kClass = "GcDbTextStyleTable";
};
extern template class GcDbSymbolTable<GcDbBlockTableRecord>;
extern template class GcDbSymbolTable<GcDbLayerTableRecord>;
extern template class GcDbSymbolTable<GcDbLinetypeTableRecord>;
extern template class GcDbSymbolTable<GcDbTextStyleTableRecord>;

class GcDbDatabase {
public:
    Result<Open<GcDbBlockTable>> getBlockTable(GcDb::OpenMode);
    Result<Open<GcDbLayerTable>> getLayerTable(GcDb::OpenMode);
    Result<Open<GcDbLinetypeTable>> getLinetypeTable(GcDb::OpenMode);
    Result<Open<GcDbTextStyleTable>> getTextStyleTable(GcDb::OpenMode);
    Result<Open<GcDbDictionary>> getGroupDictionary(GcDb::OpenMode);
    Result<Open<GcDbBlockTableRecord>> getCurrentSpace(GcDb::OpenMode);  // the one that the user works in
    GcDbObjectId currentSpaceId() const;
    GcGePoint3d extmin() const, extmax() const;  // of model space; when it is empty, corners of 1e20
    std::string getFilename() const;             // absolute; "" for an unsaved drawing
    // Takes one linetype, by its literal name, from "gcadiso.lin" or "gcad.lin" into the drawing.
    Gcad::ErrorStatus loadLineTypeFile(std::string_view linetype, std::string_view file);
};
GcDbDatabase* gcdbWorkingDatabase();  // the current drawing; never null, never closed

}  // namespace host
