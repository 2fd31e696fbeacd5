#include "host/table.h"

#include <algorithm>
#include <array>

#include "host/classes/opening.h"
#include "host/classes/switches.h"
#include "host/drawing/native_table.h"

namespace host {

namespace {

using Groups = std::vector<resbuf>;

template <class Table> auto& cellOf(Table& table, std::size_t row, std::size_t column) {
    return table.cells[row * sizeOf(table).columns + column];
}

void put(Groups& cell, resbuf group) {
    if (auto old = std::ranges::find(cell, group.restype, &resbuf::restype); old != cell.end())
        *old = std::move(group);
    else
        cell.push_back(std::move(group));
}

void putContent(Groups& cell, Groups content) {
    static constexpr std::array formats{170, kGround, kContent, kGround + kTrueColor, kContent + kTrueColor};
    std::ranges::copy_if(cell, std::back_inserter(content),
                         [](auto& group) { return std::ranges::find(formats, group.restype) != formats.end(); });
    cell = std::move(content);
}

void putColor(Groups& cell, int code, const GcCmColor& color) {
    std::erase_if(cell, [&](auto& group) { return group.restype == code || group.restype == code + kTrueColor; });
    if (color.isByColor())
        cell.push_back({code + kTrueColor, color.red() << 16 | color.green() << 8 | color.blue()});
    else
        cell.push_back({code, color.colorIndex()});
}

bool isLength(double value) { return value > 0 && value < kLongest; }

}  // namespace

Open<GcDbTable> GcDbTable::make() {
    if (fault("GcDbTable::make") != Gcad::eOk) return {};
    return makeNew<GcDbTable>(newEntity("ACAD_TABLE", {{100, "AcDbBlockReference"},
                                                       {2, ""},
                                                       {10, GcGePoint3d{}},
                                                       {100, "AcDbTable"},
                                                       {343, "0"},
                                                       {91, 0},
                                                       {92, 0},
                                                       {7, currentTextStyle()},
                                                       {140, 2.5}}));
}

// Changes what the table shows; its picture is drawn anew when the table closes.
template <class Edit> Gcad::ErrorStatus GcDbTable::changeLook(Edit edit) {
    return change([&](Object& table) {
        if (table.handle != 0) erasePicture(store(), table);
        edit(table);
    });
}

template <class Edit> Gcad::ErrorStatus GcDbTable::changeCell(int row, int column, Edit edit) {
    if (!has(row, column)) return Gcad::eBadValue;
    return changeLook([&](Object& table) { edit(cellOf(table, row, column)); });
}

bool GcDbTable::has(int row, int column) const {
    return row >= 0 && column >= 0 && row < numRows() && column < numColumns();
}

Gcad::ErrorStatus GcDbTable::setSize(int rows, int columns) {
    if (auto status = fault("setSize"); status != Gcad::eOk) return status;
    if (rows < 1 || columns < 1) return Gcad::eBadValue;
    auto count = runOf(read().groups, 91);
    if (count == read().groups.end() || (read().cells.empty() && count->rint() != 0)) return Gcad::eWrongKind;

    return changeLook([&](Object& table) {
        auto was = sizeOf(table);
        std::size_t newRows = rows, newColumns = columns;
        std::vector<Groups> cells(newRows * newColumns, Groups{{171, 1}, {1, ""}});
        for (std::size_t row = 0; row < std::min(was.rows, newRows); ++row)
            for (std::size_t column = 0; column < std::min(was.columns, newColumns); ++column)
                cells[row * newColumns + column] = std::move(cellOf(table, row, column));
        table.cells = std::move(cells);

        auto resize = [&](int counter, int code, std::size_t from, std::size_t to) {
            runOf(table.groups, counter)->value = static_cast<std::int64_t>(to);
            auto run = runOf(table.groups, code);
            if (to < from)
                table.groups.erase(run + to, run + from);
            else
                table.groups.insert(run + from, to - from, {code, 0.0});
        };
        resize(91, 141, was.rows, newRows);
        resize(92, 142, was.columns, newColumns);
    });
}

Gcad::ErrorStatus GcDbTable::setPosition(GcGePoint3d topLeft) {
    if (!finite(topLeft)) return Gcad::eBadValue;
    return change([&](Object& table) { putGroup(table, "AcDbBlockReference", {10, topLeft}); });
}

Gcad::ErrorStatus GcDbTable::setTextHeight(double height) {
    if (!isLength(height)) return Gcad::eBadValue;
    return changeLook([&](Object& table) { putGroup(table, "AcDbTable", {140, height}); });
}

Gcad::ErrorStatus GcDbTable::setTextStyle(GcDbObjectId id) {
    auto style = textStyleName(id);
    if (!style) return style.status;
    return changeLook([&](Object& table) { putGroup(table, "AcDbTable", {7, *style}); });
}

Gcad::ErrorStatus GcDbTable::setColumnWidth(int column, double width) {
    if (!has(0, column) || !isLength(width)) return Gcad::eBadValue;
    return changeLook([&](Object& table) { runOf(table.groups, 142)[column].value = width; });
}

Gcad::ErrorStatus GcDbTable::setRowHeight(int row, double height) {
    if (!has(row, 0) || !isLength(height)) return Gcad::eBadValue;
    return changeLook([&](Object& table) { runOf(table.groups, 141)[row].value = height; });
}

Gcad::ErrorStatus GcDbTable::setTextString(int row, int column, std::string_view text) {
    return changeCell(row, column, [&](Groups& cell) { putContent(cell, {{171, 1}, {1, std::string(text)}}); });
}

Gcad::ErrorStatus GcDbTable::setAlignment(int row, int column, GcDb::CellAlignment alignment) {
    return changeCell(row, column, [&](Groups& cell) { put(cell, {170, static_cast<int>(alignment)}); });
}

Gcad::ErrorStatus GcDbTable::setBackgroundColor(int row, int column, const GcCmColor& color) {
    return changeCell(row, column, [&](Groups& cell) { putColor(cell, kGround, color); });
}

Gcad::ErrorStatus GcDbTable::setContentColor(int row, int column, const GcCmColor& color) {
    return changeCell(row, column, [&](Groups& cell) { putColor(cell, kContent, color); });
}

Gcad::ErrorStatus GcDbTable::setBlockTableRecordId(int row, int column, GcDbObjectId block) {
    if (auto status = fault("setBlockTableRecordId"); status != Gcad::eOk) return status;
    if (!living(block, "BLOCK_RECORD")) return Gcad::eNotFound;
    return changeCell(row, column, [&](Groups& cell) {
        putContent(cell, {{171, 2}, {340, handleText(block.handle)}, {144, 1.0}});
    });
}

Gcad::ErrorStatus GcDbTable::setBlockScale(int row, int column, double factor) {
    if (!isLength(factor)) return Gcad::eBadValue;
    return changeCell(row, column, [&](Groups& cell) { put(cell, {144, factor}); });
}

Gcad::ErrorStatus GcDbTable::unmergeCells(int firstRow, int lastRow, int firstColumn, int lastColumn) {
    if (auto status = fault("unmergeCells"); status != Gcad::eOk) return status;
    if (!has(firstRow, firstColumn) || !has(lastRow, lastColumn)) return Gcad::eBadValue;
    return changeLook([&](Object& table) {
        for (int row = firstRow; row <= lastRow; ++row)
            for (int column = firstColumn; column <= lastColumn; ++column)
                std::erase_if(cellOf(table, row, column), [](auto& group) {
                    return group.restype == 173 || group.restype == 175 || group.restype == 176;
                });
    });
}

int GcDbTable::numRows() const { return static_cast<int>(sizeOf(read()).rows); }
int GcDbTable::numColumns() const { return static_cast<int>(sizeOf(read()).columns); }

std::string GcDbTable::textString(int row, int column) const {
    if (!has(row, column)) return {};
    return shownText(cellOf(read(), row, column));
}

}  // namespace host
