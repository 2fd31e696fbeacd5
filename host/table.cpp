#include "host/table.h"

#include <algorithm>

#include "host/store.h"
#include "support/text.h"

namespace host {

namespace {

constexpr std::size_t kLongestPiece = 250;  // characters of a cell's text in one group of the file

using Groups = std::vector<resbuf>;

// Row heights (141) and column widths (142) stand in a run each.
template <class All> auto runOf(All& groups, int code) {
    auto first = std::ranges::find(groups, code, &resbuf::restype);
    return std::ranges::subrange(first, std::find_if(first, groups.end(), [&](auto& g) { return g.restype != code; }));
}

}  // namespace

void splitCells(Object& table) {
    auto rows = runOf(table.groups, 141).size(), columns = runOf(table.groups, 142).size();
    std::vector<Groups> cells;
    auto isBegin = [](const resbuf& group) { return group.restype == 171; };
    auto first = std::ranges::find_if(table.groups, isBegin);
    for (auto begin = first; begin != table.groups.end();) {
        auto end = std::find_if(begin + 1, table.groups.end(), isBegin);
        cells.emplace_back(begin, end);
        begin = end;
    }
    if (cells.empty() || cells.size() != rows * columns) return;  // stays as it came, a table without calls
    table.cells = std::move(cells);
    table.groups.erase(first, table.groups.end());
}

std::vector<resbuf> allGroups(const Object& object) {
    auto groups = object.groups;
    for (auto& cell : object.cells)
        for (auto& group : cell) {
            std::string_view text = group.restype == 1 ? group.rstring() : "";
            for (auto piece = support::cut(text, kLongestPiece); piece.size() < text.size();) {
                groups.push_back({2, std::string(piece)});
                text.remove_prefix(piece.size());
                piece = support::cut(text, kLongestPiece);
            }
            groups.push_back(group.restype == 1 ? resbuf{1, std::string(text)} : group);
        }
    return groups;
}

void closingTable(Object&) {}
void erasePicture(Store&, Object&) {}

}  // namespace host
