#include "host/commandline/listing.h"

#include <cstdlib>
#include <filesystem>
#include <map>
#include <unordered_set>

#include "host/classes/opening.h"
#include "host/database.h"
#include "host/drawing/curves.h"
#include "host/drawing/extents.h"
#include "host/drawing/order.h"
#include "host/drawing/plane.h"
#include "host/table.h"
#include "host/variables.h"
#include "support/number.h"
#include "support/text.h"

namespace host {

namespace {

// At most four decimals, without trailing zeros.
std::string shown(double number) {
    auto text = support::trimmed(number, 4);
    return text == "-0" ? "0" : text;
}

std::string inOneLine(std::string_view text) {
    std::string line;
    for (char c : text)
        if (auto code = static_cast<unsigned char>(c); code < 0x20)
            line.append("^").append(1, static_cast<char>(code + 0x40));
        else
            line += c;
    return line;
}

std::string inQuotes(std::string_view text) { return "\"" + inOneLine(text) + "\""; }

// The parts of one line, with blanks between.
class Line {
public:
    Line& operator()(std::string_view part) {
        if (!text_.empty()) text_ += ' ';
        text_ += part;
        return *this;
    }
    Line& operator()(std::string_view name, const std::string& value) { return (*this)(std::string(name) + value); }
    const std::string& text() const { return text_; }

private:
    std::string text_;
};

// Some types have a plane only for their thickness or their text: their points are world points all the same.
void addPoints(Line& line, const Object& entity, std::initializer_list<int> codes) {
    const bool inWorld = entity.type == "LINE" || entity.type == "POINT" || entity.type == "MTEXT";
    for (int code : codes) {
        const auto point = pointOf(entity, code);
        line(shown(inWorld ? point : Plane(entity).toWorld(point)));
    }
}

void addVertices(Line& line, const Object& polyline) {
    const auto curve = curveOf(polyline);
    const Plane plane(polyline);
    for (auto& vertex : curve.vertices) line(shown(plane.toWorld(vertex.point)));
    if (curve.closed) line("closed");
}

void addText(Line& line, const Object& text) {
    std::string content;
    for (auto& group : text.groups)
        if (group.restype == 1 || group.restype == 3) content += group.rstring();
    addPoints(line, text, {10});
    line("h=", shown(realOf(text, 40)))(inQuotes(content));
}

void addRotation(Line& line, const Object& entity) {
    if (auto angle = realOf(entity, 50); angle != 0) line("rot=", shown(angle));
}

void addReference(Line& line, const Object& reference) {
    addPoints(line, reference, {10});
    line(inQuotes(nameOf(reference)));
    auto x = realOf(reference, 41, 1), y = realOf(reference, 42, 1), z = realOf(reference, 43, 1);
    if (x != y || x != z)
        line("s=", shown(x) + "," + shown(y) + "," + shown(z));
    else if (x != 1)
        line("s=", shown(x));
    addRotation(line, reference);
}

void addImage(Line& line, const Object& image) {
    auto* definition = store().find(handleOf(image, 340));
    if (definition) line(inQuotes(std::filesystem::path(textOf(*definition, 1)).filename().string()));
    auto corner = pointOf(image, 10), pixels = pointOf(image, 13);
    auto u = pointOf(image, 11) - GcGePoint3d(), v = pointOf(image, 12) - GcGePoint3d();
    line(shown(corner))(shown(corner + u * pixels.x))(shown(corner + v * pixels.y));
}

void addGeometry(Line& line, const Object& entity) {
    auto& type = entity.type;
    if (type == "LINE") return addPoints(line, entity, {10, 11});
    if (type == "POINT") return addPoints(line, entity, {10});
    if (type == "SOLID") return addPoints(line, entity, {10, 11, 12});
    if (type == "XLINE" || type == "RAY") {  // where it begins, and another point of it
        const auto begin = pointOf(entity, 10);
        line(shown(begin))(shown(begin + (pointOf(entity, 11) - GcGePoint3d())));
        return;
    }
    if (type == "LWPOLYLINE" || type == "POLYLINE") return addVertices(line, entity);
    if (type == "INSERT") return addReference(line, entity);
    if (type == "IMAGE") return addImage(line, entity);
    if (type == "TEXT" || type == "MTEXT" || type == "ATTDEF") {
        addText(line, entity);
        return addRotation(line, entity);
    }
    if (type == "CIRCLE" || type == "ARC") {
        addPoints(line, entity, {10});
        line("r=", shown(realOf(entity, 40)));
        if (type == "ARC") line("a=", shown(realOf(entity, 50)) + ".." + shown(realOf(entity, 51)));
        return;
    }
    if (auto box = extents(store(), entity)) line(shown(box->minPoint()))(shown(box->maxPoint()));
}

void addColour(Line& line, const Object& object) {
    if (auto rgb = wholeOf(object, 420, -1); rgb >= 0)
        line("color=",
             std::to_string(rgb >> 16 & 255) + "," + std::to_string(rgb >> 8 & 255) + "," + std::to_string(rgb & 255));
    else if (auto colour = std::abs(wholeOf(object, 62, 256)); colour != 256)
        line("color=", std::to_string(colour));
}

void addLook(Line& line, const Object& entity) {
    addColour(line, entity);
    if (auto linetype = textOf(entity, 6, "ByLayer", "AcDbEntity"); !support::sameIgnoringCase(linetype, "ByLayer"))
        line("linetype=", linetype);
    if (auto scale = realOf(entity, 48, 1, "AcDbEntity"); scale != 1) line("ltscale=", shown(scale));
}

std::string shownValue(const resbuf& group) {
    struct Form {
        std::string operator()(const std::string& text) const { return inQuotes(text); }
        std::string operator()(double number) const { return shown(number); }
        std::string operator()(std::int64_t number) const { return std::to_string(number); }
        std::string operator()(const GcGePoint2d& p) const { return host::shown({p.x, p.y, 0}); }
        std::string operator()(const GcGePoint3d& p) const { return host::shown(p); }
    };
    return std::visit(Form(), group.value);
}

std::string describe(const Object& entity) {
    Line line;
    line("#" + handleText(entity.handle))(entity.type)(inQuotes(textOf(entity, 8)));
    addGeometry(line, entity);
    addLook(line, entity);
    auto text = line.text();

    auto opened = gcdbOpenObject({store().number, entity.handle}, GcDb::kForRead);
    auto table = opened->cast<GcDbTable>();
    for (int row = 0; table && row < table->numRows(); ++row)
        for (int column = 0; column < table->numColumns(); ++column)
            text += (column == 0 ? "\n  " : " | ") + inOneLine(table->textString(row, column));
    for (auto& [application, values] : entity.xdata) {
        text += "\n  " + application;
        for (auto& value : values) text += " " + shownValue(value);
    }
    return text;
}

}  // namespace

std::string shown(const GcGePoint3d& point) {
    auto height = shown(point.z);
    return "(" + shown(point.x) + "," + shown(point.y) + (height == "0" ? "" : "," + height) + ")";
}

std::string listing(std::span<const gds_name> names) {
    std::map<std::uint64_t, std::unordered_set<std::uint64_t>> wanted;  // by space
    for (auto name : names) wanted[store().find(name.handle)->owner].insert(name.handle);
    std::vector<std::string> lines;
    for (auto& [space, handles] : wanted) {
        auto& record = *store().find(space);
        std::vector<Object*> entities;
        for (auto handle : record.members)
            if (handles.contains(handle)) entities.push_back(store().find(handle));
        sortByDrawing(store(), record, entities);
        for (auto* entity : entities) lines.push_back(describe(*entity));
    }
    return support::join(lines, "\n");
}

std::string layerListing(std::string_view name) {
    auto layers = gcdbWorkingDatabase()->getLayerTable(GcDb::kForRead);
    auto layer = layers->getAt(name, GcDb::kForRead);
    auto& groups = layer->read();
    auto spelled = nameOf(groups);
    Line line;
    line(inQuotes(spelled));
    addColour(line, groups);
    if (auto linetype = textOf(groups, 6); linetype != "Continuous") line("linetype=", linetype);
    if (auto width = static_cast<int>(layer->lineWeight()); width >= 0) line("lineweight=", shown(width / 100.0));
    if (wholeOf(groups, 62) < 0) line("off");
    if ((wholeOf(groups, 70) & 1) != 0) line("frozen");
    if (layer->isLocked()) line("locked");
    if (!layer->isPlottable()) line("not plotted");
    if (gcedGetVar("CLAYER") == SysValue(spelled)) line("current");
    if (auto description = layer->description(); !description.empty()) line(inQuotes(description));
    return line.text();
}

}  // namespace host
