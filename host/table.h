#pragma once

#include <string>
#include <string_view>

#include "host/entities.h"

namespace host {

// Lengths of a table stay below this one, so that their sums can be drawn and stored.
inline constexpr double kLongest = 1e20;

// The native table. Row 0 is the top row; rows grow downward from the position, columns to the right. No cells are
// merged unless a file brought them so. An index outside the table gives eBadValue. Closing a changed table wraps its
// texts, raises rows that are too low for their lines, and redraws the picture that other programs show.
class GcDbTable : public GcDbEntity {
public:
    static constexpr std::string_view kClass = "GcDbTable";
    static Open<GcDbTable> make();
    Gcad::ErrorStatus setSize(int rows, int columns);  // kept cells keep their formats
    Gcad::ErrorStatus setPosition(GcGePoint3d topLeft);
    Gcad::ErrorStatus setTextHeight(double);       // of all cells, later ones included
    Gcad::ErrorStatus setTextStyle(GcDbObjectId);  // the same
    Gcad::ErrorStatus setColumnWidth(int column, double width);
    Gcad::ErrorStatus setRowHeight(int row, double height);  // twice the text height where none was given
    Gcad::ErrorStatus setTextString(int row, int column, std::string_view text);
    Gcad::ErrorStatus setAlignment(int row, int column, GcDb::CellAlignment);
    Gcad::ErrorStatus setBackgroundColor(int row, int column, const GcCmColor&);
    Gcad::ErrorStatus setContentColor(int row, int column, const GcCmColor&);
    Gcad::ErrorStatus setBlockTableRecordId(int row, int column, GcDbObjectId block);  // centred in its cell
    Gcad::ErrorStatus setBlockScale(int row, int column, double factor);
    Gcad::ErrorStatus unmergeCells(int firstRow, int lastRow, int firstColumn, int lastColumn);
    int numRows() const;
    int numColumns() const;
    std::string textString(int row, int column) const;

private:
    bool has(int row, int column) const;
    template <class Edit> Gcad::ErrorStatus changeLook(Edit);
    template <class Edit> Gcad::ErrorStatus changeCell(int row, int column, Edit);
};

}  // namespace host
