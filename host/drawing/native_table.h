#pragma once

#include <algorithm>
#include <cstddef>
#include <string>
#include <vector>

#include "host/drawing/store.h"

// A native table is the groups before its cells, and the groups of each cell:
//     AcDbBlockReference  2 name of its picture, 10 position
//     AcDbTable           343 the picture's record, 91 rows, 92 columns, 7 text style, 140 text height, a run of row
//                         heights (141) and one of column widths (142); 0.0 where none was given
//     a cell              171 1 for a text (1, pieces before it in 2), 2 for a block (340, scale 144); 170 alignment,
//                         63 and 64 colours of ground and content, 421 and 422 the same as true colours
// Tables of other programs have more groups. They are kept, in a cell until its content is set.
namespace host {

constexpr int kGround = 63, kContent = 64, kTrueColor = 421 - kGround;

// The first group of that code of the table itself; the others of a run follow it.
template <class All> auto runOf(All& groups, int code) {
    auto marker = std::ranges::find(groups, resbuf{100, "AcDbTable"});
    return std::find_if(marker, groups.end(), [&](auto& group) { return group.restype == code; });
}

struct TableSize {
    std::size_t rows = 0, columns = 0;
};
TableSize sizeOf(const Object& table);
std::string shownText(const std::vector<resbuf>& cell);

// The cells are kept apart from the other groups, so that each is found at once. The reader of files calls `splitCells`
// for every ACAD_TABLE; its writer and gcdbEntGet show `allGroups`, which are the same again.
void splitCells(Object& table);
std::vector<resbuf> allGroups(const Object&);

// Other programs show a block in place of the table: its picture.
void erasePicture(Store&, Object& table);
void showTable(Store&, Object& table);  // lays it out and draws its picture, if it has none

}  // namespace host
