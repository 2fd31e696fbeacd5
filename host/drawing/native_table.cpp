#include "host/drawing/native_table.h"

#include "host/drawing/extents.h"
#include "host/drawing/lettering.h"
#include "host/table.h"
#include "support/text.h"

namespace host {

namespace {

using Groups = std::vector<resbuf>;

constexpr std::size_t kLongestPiece = 250;  // characters of a cell's text in one group of the file
constexpr double kLineHeight = 1.7, kRowHeight = 2, kMargin = 0.3, kColumnWidth = 10;  // in text heights

template <class All> auto* find(All& cell, int code) {
    auto found = std::ranges::find(cell, code, &resbuf::restype);
    return found == cell.end() ? nullptr : &*found;
}

// The colour as a group of an entity, if the cell has one of its own.
std::optional<resbuf> colorOf(const Groups& cell, int code) {
    if (auto* color = find(cell, code + kTrueColor)) return resbuf{420, color->rint()};
    auto* index = find(cell, code);
    if (!index || index->rint() < 1 || index->rint() > 255) return {};
    return resbuf{62, index->rint()};
}

double textHeight(const Object& table) { return std::min(realOf(table, 140, 2.5, "AcDbTable"), kLongest); }

// Draws a table as other programs show it, from its upper left corner.
class Painter {
public:
    Painter(Store& drawing, const Object& table)
        : drawing_(drawing), height_(textHeight(table)), style_(textOf(table, 7, "Standard", "AcDbTable")) {
        auto [rows, columns] = sizeOf(table);
        auto heights = runOf(table.groups, 141), widths = runOf(table.groups, 142);
        for (std::size_t i = 0; i < columns; ++i) x_.push_back(x_.back() + widths[i].rreal());
        for (std::size_t i = 0; i < rows; ++i) y_.push_back(y_.back() - heights[i].rreal());
    }

    std::vector<Object> paint(const std::vector<Groups>& cells) && {
        entities_.reserve(2 * cells.size() + x_.size() + y_.size());
        for (std::size_t i = 0; i < cells.size(); ++i) paintGround(cells[i], boxOf(i));
        for (double x : x_) paintLine({x, 0, 0}, {x, y_.back(), 0});
        for (double y : y_) paintLine({0, y, 0}, {x_.back(), y, 0});
        for (std::size_t i = 0; i < cells.size(); ++i)
            if (auto* block = find(cells[i], 340))
                paintBlock(cells[i], block->rstring(), boxOf(i));
            else
                paintText(cells[i], boxOf(i));
        return std::move(entities_);
    }

private:
    struct Box {
        double left, right, top, bottom;
        double middle() const { return (top + bottom) / 2; }
    };
    Box boxOf(std::size_t cell) const {
        auto columns = x_.size() - 1, row = cell / columns, column = cell % columns;
        return {x_[column], x_[column + 1], y_[row], y_[row + 1]};
    }

    // What has no colour of its own takes that of the table.
    Object& add(std::string_view type, const std::optional<resbuf>& color, std::initializer_list<resbuf> groups) {
        auto& entity = entities_.emplace_back(Object{.type = std::string(type)});
        entity.groups.reserve(groups.size() + 3);
        entity.groups = {{100, "AcDbEntity"}, {8, "0"}, color.value_or(resbuf{62, 0})};
        entity.groups.insert(entity.groups.end(), groups);
        return entity;
    }

    void paintLine(GcGePoint3d from, GcGePoint3d to) { add("LINE", {}, {{100, "AcDbLine"}, {10, from}, {11, to}}); }

    void paintGround(const Groups& cell, const Box& box) {
        if (auto color = colorOf(cell, kGround))
            add("SOLID", color,
                {{100, "AcDbTrace"},
                 {10, GcGePoint3d{box.left, box.bottom, 0}},
                 {11, GcGePoint3d{box.right, box.bottom, 0}},
                 {12, GcGePoint3d{box.left, box.top, 0}},
                 {13, GcGePoint3d{box.right, box.top, 0}}});
    }

    void paintText(const Groups& cell, const Box& box) {
        auto* alignment = find(cell, 170);
        auto side = alignment ? (alignment->rint() + 2) % 3 : 1;  // left, centre, right
        double margin = kMargin * height_, share = static_cast<double>(side) / 2;
        double x = box.left + margin + (box.right - box.left - 2 * margin) * share;
        auto text = shownText(cell);
        auto lines = wrapped(text, box.right - box.left - 2 * margin, height_);
        double y = box.middle() + kLineHeight * height_ * (static_cast<double>(lines.size()) - 1) / 2;
        for (auto& line : lines) {
            GcGePoint3d begin{x - share * textWidth(line, height_), y - height_ / 2, 0};
            if (!line.empty())
                add("TEXT", colorOf(cell, kContent),
                    {{100, "AcDbText"},
                     {10, begin},
                     {40, height_},
                     {1, std::string(line)},
                     {7, style_},
                     {72, side},
                     {11, GcGePoint3d{x, y, 0}},
                     {100, "AcDbText"},
                     {73, 2}});
            y -= kLineHeight * height_;
        }
    }

    void paintBlock(const Groups& cell, const std::string& handle, const Box& box) {
        auto* block = drawing_.living(readHandle(handle).value_or(0));
        if (!block || block->type != "BLOCK_RECORD") return;
        auto* factor = find(cell, 144);
        double scale = factor ? factor->rreal() : 1;
        auto& reference = add("INSERT", colorOf(cell, kContent),
                              {{100, "AcDbBlockReference"},
                               {2, nameOf(*block)},
                               {10, GcGePoint3d{}},
                               {41, scale},
                               {42, scale},
                               {43, scale}});
        auto size = extents(drawing_, reference);
        if (!size) return entities_.pop_back();
        auto low = size->minPoint(), high = size->maxPoint();
        putGroup(
            reference, {},
            {10, GcGePoint3d{(box.left + box.right - low.x - high.x) / 2, box.middle() - (low.y + high.y) / 2, 0}});
    }

    std::vector<Object> entities_ = {};
    Store& drawing_;
    double height_;
    std::string style_;
    std::vector<double> x_{0}, y_{0};
};

std::string pictureOf(const Object& table) { return textOf(table, 2, {}, "AcDbBlockReference"); }

void showPicture(Object& table, std::string_view name, std::uint64_t handle) {
    putGroup(table, "AcDbBlockReference", {2, std::string(name)});
    if (auto record = runOf(table.groups, 343); record != table.groups.end()) record->setString(handleText(handle));
}

// Wraps texts and raises rows that are too low for their lines.
void layOut(Object& table) {
    auto [rows, columns] = sizeOf(table);
    double size = textHeight(table);
    auto height = runOf(table.groups, 141), width = runOf(table.groups, 142);
    for (std::size_t column = 0; column < columns; ++column)
        if (width[column].rreal() == 0) width[column].value = kColumnWidth * size;
    for (std::size_t row = 0; row < rows; ++row) {
        double needed = height[row].rreal() == 0 ? kRowHeight * size : height[row].rreal();
        for (std::size_t column = 0; column < columns; ++column) {
            auto text = shownText(table.cells[row * columns + column]);
            auto lines = wrapped(text, width[column].rreal() - 2 * kMargin * size, size).size();
            needed = std::max(needed, kLineHeight * size * static_cast<double>(lines));
        }
        height[row].value = std::min(needed, kLongest);
    }
}

void drawPicture(Store& drawing, Object& table) {
    auto entities = Painter(drawing, table).paint(table.cells);
    int number = 1;
    while (drawing.named("BLOCK_RECORD", "*T" + std::to_string(number))) ++number;
    auto name = "*T" + std::to_string(number);
    auto block = drawing.insert(newBlock(name), drawing.table("BLOCK_RECORD").handle).handle;
    for (auto& entity : entities)  // a table of another program may hold any lengths
        if (finite(entity.groups)) drawing.insert(std::move(entity), block);
    showPicture(table, name, block);
}

}  // namespace

TableSize sizeOf(const Object& table) {
    if (table.cells.empty()) return {};
    auto rows = static_cast<std::size_t>(runOf(table.groups, 91)->rint());
    return {rows, table.cells.size() / rows};
}

// Newer files repeat the text as it is shown, since the value may be a number.
std::string shownText(const Groups& cell) {
    std::string text, shown;
    for (auto& group : cell) {
        if (group.restype == 1 || group.restype == 2) text += group.rstring();
        if (group.restype == 302 || group.restype == 303) shown += group.rstring();
    }
    return shown.empty() ? text : shown;
}

void splitCells(Object& table) {
    auto& groups = table.groups;
    auto isBegin = [](const resbuf& group) { return group.restype == 171; };
    auto header = std::ranges::find_if(groups, isBegin);
    std::vector<Groups> cells;
    for (auto begin = header; begin != groups.end();) {
        auto end = std::find_if(begin + 1, groups.end(), isBegin);
        cells.emplace_back(begin, end);
        begin = end;
    }
    // Where the numbers do not agree, it stays as it came, an entity without cells.
    auto agrees = [&](int counter, int code) {
        auto count = runOf(groups, counter);
        auto run = runOf(groups, code);
        auto end = std::find_if(run, groups.end(), [&](auto& group) { return group.restype != code; });
        return count < header && end <= header && count->rint() == end - run ? static_cast<std::size_t>(end - run) : 0;
    };
    if (cells.empty() || cells.size() != agrees(91, 141) * agrees(92, 142)) return;
    groups.erase(header, groups.end());
    table.cells = std::move(cells);
}

std::vector<resbuf> allGroups(const Object& object) {
    auto groups = object.groups;
    for (auto& cell : object.cells)
        for (auto& group : cell) {
            auto text = group.restype == 1 ? std::string_view(group.rstring()) : std::string_view();
            for (auto piece = support::cut(text, kLongestPiece); piece.size() < text.size();) {
                groups.push_back({2, std::string(piece)});
                text.remove_prefix(piece.size());
                piece = support::cut(text, kLongestPiece);
            }
            groups.push_back(group.restype == 1 ? resbuf{1, std::string(text)} : group);
        }
    return groups;
}

void showTable(Store& drawing, Object& table) {
    if (table.erased || !pictureOf(table).empty()) return;
    layOut(drawing.change(table));
    drawPicture(drawing, table);
}

void erasePicture(Store& drawing, Object& table) {
    auto name = pictureOf(table);
    if (name.empty()) return;
    showPicture(drawing.change(table), {}, 0);
    auto* picture = drawing.named("BLOCK_RECORD", name);
    if (!picture) return;
    // In files of other programs, copies of a table may share one.
    auto* space = drawing.find(table.owner);
    bool shared = picture->fromFile && space && std::ranges::any_of(drawing.living(space->members), [&](auto* other) {
                      return other->type == "ACAD_TABLE" && pictureOf(*other) == name;
                  });
    if (!shared) drawing.erase(*picture);
}

}  // namespace host
