#include "host/drawing/extents.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdlib>
#include <numbers>
#include <tuple>

#include "host/drawing/blocks.h"
#include "host/drawing/curves.h"
#include "host/drawing/lettering.h"
#include "host/drawing/plane.h"
#include "host/drawing/store.h"
#include "support/text.h"

namespace host {

namespace {

constexpr int kDeepest = 32;           // of blocks in blocks
constexpr std::size_t kMost = 50'000;  // outlines of one reference; beyond that its parts count by their boxes

GcGeVector3d across(const Object& entity, double degrees, double length) {
    double angle = degrees * std::numbers::pi / 180;
    return Plane(entity).toWorld(GcGeVector3d{length * std::cos(angle), length * std::sin(angle), 0});
}

// The corners of a frame, beginning at its lower left one.
std::vector<GcGePoint3d> frame(GcGePoint3d corner, GcGeVector3d u, GcGeVector3d v) {
    return {corner, corner + u, corner + u + v, corner + v, corner};
}

// What turns points of a block definition into points of the space that a reference stands in.
struct Placing {
    GcGePoint3d base, position;
    GcGeVector3d x, y, z;

    GcGePoint3d operator()(GcGePoint3d p) const {
        return position + x * (p.x - base.x) + y * (p.y - base.y) + z * (p.z - base.z);
    }
};

bool isDimension(const Object& entity) { return entity.type.ends_with("DIMENSION"); }  // "ARC_DIMENSION" and so on

Placing placingOf(const Object& reference, const Object& block) {
    const Plane plane(reference);
    if (isDimension(reference))  // its picture lies in place, or beside it after the dimension was copied
        return {.base = {},
                .position = plane.toWorld(pointOf(reference, 12)),
                .x = {1, 0, 0},
                .y = {0, 1, 0},
                .z = {0, 0, 1}};
    // The groups of a table's cells and margins have the same codes as the scale of a reference.
    std::string_view own = reference.type == "ACAD_TABLE" ? "AcDbBlockReference" : "";
    double turn = realOf(reference, 50, 0, own), high = realOf(reference, 43, 1, own);
    return {.base = originOf(block),
            .position = plane.toWorld(pointOf(reference, 10)),
            .x = across(reference, turn, realOf(reference, 41, 1, own)),
            .y = across(reference, turn + 90, realOf(reference, 42, 1, own)),
            .z = plane.normal() * high};
}

// A reference can show its block in rows and columns, which turn with it: how many, and the steps between them.
struct Array {
    double columns = 1, rows = 1;
    GcGeVector3d right = {}, up = {};
};
Array arrayOf(const Object& reference) {
    if (reference.type != "INSERT") return {};
    const double turn = realOf(reference, 50);
    const auto count = [&](int code) {
        return static_cast<double>(std::max<std::int64_t>(1, wholeOf(reference, code)));
    };
    return {count(70), count(71), across(reference, turn, realOf(reference, 44)),
            across(reference, turn + 90, realOf(reference, 45))};
}

// Of an attribute: it shows its name, and references nothing of it, unless it is constant.
bool isPattern(const Object& entity) { return entity.type == "ATTDEF" && (wholeOf(entity, 70) & 2) == 0; }

std::vector<GcGePoint3d> textFrame(const Object& text) {
    const auto letters = textOf(text, isPattern(text) ? 2 : 1);
    double height = realOf(text, 40, 1), width = textWidth(letters, height) * realOf(text, 41, 1, "AcDbText");
    if (width <= 0) return {};
    auto horizontal = wholeOf(text, 72), vertical = wholeOf(text, text.type == "TEXT" ? 73 : 74);
    const bool fitted = horizontal == 3 || horizontal == 5;  // between two points, of which 10 is the left one
    const bool aligned = (horizontal != 0 || vertical != 0) && !fitted && findGroup(text, 11);
    auto corner = Plane(text).toWorld(pointOf(text, aligned ? 11 : 10));
    const auto mirrored = wholeOf(text, 71, 0, "AcDbText");  // 2: written backwards, 4: upside down
    auto u = across(text, realOf(text, 50), (mirrored & 2) != 0 ? -width : width);
    auto v = across(text, realOf(text, 50) + 90, (mirrored & 4) != 0 ? -height : height);
    if (aligned) {
        corner = corner + u * (horizontal == 1 || horizontal == 4 ? -0.5 : horizontal == 2 ? -1 : 0);
        corner = corner + v * (vertical == 2 || horizontal == 4 ? -0.5 : vertical == 3 ? -1 : 0);
    }
    return frame(corner, u, v);
}

std::vector<GcGePoint3d> paragraphFrame(const Object& text) {
    std::string content;
    for (auto& group : text.groups)
        if (group.restype == 3 || group.restype == 1) content += group.rstring();
    const auto letters = withoutCodes(content);
    const double height = realOf(text, 40, 1), column = realOf(text, 41);  // 0: only its own line ends count
    const auto lines = column > 0 ? wrapped(letters, column, height, false) : support::lines(letters);
    double width = 0;
    for (auto line : lines) width = std::max(width, textWidth(line, height));
    if (width <= 0) return {};
    width = realOf(text, 42, width);
    double tall = realOf(text, 43, height * (1 + 5.0 / 3 * (static_cast<double>(lines.size()) - 1)));
    auto place = static_cast<int>(std::clamp<std::int64_t>(wholeOf(text, 71, 1), 1, 9) - 1);
    auto [row, side] = std::div(place, 3);  // from the top left
    double angle = realOf(text, 50);
    const auto* direction = findGroup(text, 11);
    if (direction || !findGroup(text, 50)) {  // on the map, unlike the angle; without either it runs east
        const auto along = Plane(text).fromWorld(direction ? pointIn(*direction) : GcGePoint3d{1, 0, 0});
        angle = std::atan2(along.y, along.x) * 180 / std::numbers::pi;
    }
    auto u = across(text, angle, width), v = across(text, angle + 90, tall);
    return frame(pointOf(text, 10) + u * (-0.5 * side) + v * (-1 + 0.5 * row), u, v);
}

// The chords of a round piece stay within a millimetre of it, or its neighbour on a wide bend would seem nearer.
int chordsOf(const Piece& piece) {
    if (!piece.centre) return 1;
    const double radius = std::max(lengthOf(piece.u), lengthOf(piece.v));
    const double eachRadian = std::clamp(std::sqrt(radius / 0.008), 12.0, 1000.0);
    return std::max(2, static_cast<int>(std::abs(piece.angleTo - piece.angleFrom) * eachRadian));
}

std::vector<GcGePoint3d> pointsOf(const Curve& curve) {
    std::vector<GcGePoint3d> points{curve.pieces.front().start};
    for (auto& piece : curve.pieces) {
        const int chords = chordsOf(piece);
        for (int i = 1; i <= chords; ++i) points.push_back(piece.at(static_cast<double>(i) / chords));
    }
    return points;
}

// The block that a reference shows. A table whose picture is missing still stands at its point.
Object* definitionOf(Store& drawing, const Object& reference) {
    auto* block = drawing.named("BLOCK_RECORD", nameOf(reference));
    return block && block->members.empty() && reference.type == "ACAD_TABLE" ? nullptr : block;
}

// Of an image, only the part within its boundary is shown: two corners or a polygon, in pixels from the upper left.
std::vector<GcGePoint3d> boundaryOf(const Object& image) {
    const auto pixels = pointOf(image, 13);
    const auto u = pointOf(image, 11) - GcGePoint3d(), v = pointOf(image, 12) - GcGePoint3d();
    std::vector<GcGePoint3d> points;
    for (auto& group : image.groups)
        if (group.restype == 14) points.push_back(pointIn(group));
    if (points.size() < 2 || wholeOf(image, 280, 1) == 0)
        points = {{-0.5, -0.5, 0}, {pixels.x - 0.5, pixels.y - 0.5, 0}};
    if (points.size() == 2)
        points = {points[0], {points[1].x, points[0].y, 0}, points[1], {points[0].x, points[1].y, 0}};
    points.push_back(points.front());
    for (auto& p : points) p = pointOf(image, 10) + u * (p.x + 0.5) + v * (pixels.y - p.y - 0.5);
    return points;
}

// Each line of a multiline runs beside its points: by the first of its numbers there, along the miter.
std::vector<Outline> linesOf(const Object& multiline) {
    std::vector<Outline> lines;
    GcGePoint3d point;
    GcGeVector3d miter;
    std::size_t next = 0;
    bool isFirst = false;
    for (auto& group : multiline.groups) {
        if (group.restype == 11) std::tie(point, next) = std::pair(pointIn(group), 0);
        if (group.restype == 13) miter = pointIn(group) - GcGePoint3d();
        if (group.restype == 41 && isFirst) {
            if (next == lines.size()) lines.emplace_back();
            lines[next++].points.push_back(point + miter * group.rreal());
        }
        isFirst = group.restype == 74;
    }
    if ((wholeOf(multiline, 71) & 2) != 0)  // closed
        for (auto& line : lines) line.points.push_back(line.points.front());
    return lines;
}

std::vector<Outline> leaderAndNote(const Object& leader) {
    Outline line;
    for (auto& group : leader.groups) {
        if (group.restype == 301) break;  // a scale follows, written as a point
        if (group.restype == 10) line.points.push_back(pointIn(group));
    }
    if (wholeOf(leader, 290) == 0) return {std::move(line)};
    const Object note{.type = "MTEXT",
                      .groups = {{10, pointOf(leader, 12)},
                                 {40, realOf(leader, 41, 1)},
                                 {41, realOf(leader, 43)},
                                 {71, wholeOf(leader, 171, 1)},
                                 {1, textOf(leader, 304)},
                                 {210, pointOf(leader, 11, {0, 0, 1})},
                                 {11, pointOf(leader, 13, {1, 0, 0})}}};
    return {std::move(line), {paragraphFrame(note), true}};
}

// Everything but references.
std::vector<Outline> simpleOutlines(const Object& entity) {
    auto corners = [&](std::initializer_list<int> codes) {
        std::vector<GcGePoint3d> points;
        for (int code : codes)
            if (auto* corner = findGroup(entity, code)) points.push_back(Plane(entity).toWorld(pointIn(*corner)));
        return points;
    };
    if (const auto curve = curveOf(entity); !curve.pieces.empty()) return {{.points = pointsOf(curve)}};
    if (entity.type == "TEXT" || entity.type == "ATTRIB" || entity.type == "ATTDEF") return {{textFrame(entity), true}};
    if (entity.type == "MTEXT") return {{paragraphFrame(entity), true}};
    if (isHatch(entity)) {
        std::vector<Outline> outlines;
        for (auto& boundary : boundariesOf(entity)) outlines.push_back({pointsOf(boundary), true});
        return outlines;
    }
    if (entity.type == "SOLID" || entity.type == "TRACE" || entity.type == "3DFACE")
        return {{corners({10, 11, 13, 12, 10}), true}};
    // Who works on a map does not mean the map.
    if (entity.type == "IMAGE" || entity.type == "WIPEOUT") return {{boundaryOf(entity)}};
    if (entity.type == "MLINE") return linesOf(entity);
    if (entity.type == "MULTILEADER") return leaderAndNote(entity);
    if (entity.type == "RAY" || entity.type == "XLINE" || entity.type == "POLYLINE") return {};
    Outline points;
    for (auto& group : entity.groups)
        if (group.restype == 10) points.points.push_back(pointIn(group));
    return {std::move(points)};
}

bool isReference(const Object& entity) {
    return entity.type == "INSERT" || entity.type == "ACAD_TABLE" || isDimension(entity);
}

// What references show of a block.
std::vector<Object*> contentOf(Store& drawing, const Object& block) {
    auto entities = drawing.living(block.members);
    std::erase_if(entities, [](auto* entity) { return isPattern(*entity); });
    return entities;
}

bool isShownAttribute(const Object& part) { return part.type == "ATTRIB" && (wholeOf(part, 70) & 1) == 0; }

// Adds the other columns and rows to the outlines from the first one on. False: they would be too many.
bool repeat(const Array& array, std::size_t first, std::vector<Outline>& all, std::size_t& seen) {
    const auto last = all.size();
    const double copies = static_cast<double>(last - first) * (array.columns * array.rows - 1);
    if (copies > static_cast<double>(kMost)) return false;
    seen += static_cast<std::size_t>(copies);
    for (double row = 0; last > first && row < array.rows; ++row)
        for (double column = row == 0 ? 1 : 0; column < array.columns; ++column)
            for (auto i = first; i < last; ++i) {
                auto copy = all[i];
                for (auto& point : copy.points) point = point + array.right * column + array.up * row;
                all.push_back(std::move(copy));
            }
    return true;
}

// `seen` counts all that was looked at, whether it draws anything or not: blocks in blocks can hold any number.
void addOutlines(Store& drawing, const Object& entity, int depth, std::vector<Outline>& all, std::size_t& seen) {
    ++seen;
    auto* block = isReference(entity) ? definitionOf(drawing, entity) : nullptr;
    if (!block) {
        std::ranges::move(simpleOutlines(entity), std::back_inserter(all));
        return;
    }
    auto addBox = [&] {
        if (auto box = extents(drawing, entity)) {
            auto low = box->minPoint(), high = box->maxPoint();
            all.push_back({frame(low, {high.x - low.x, 0, 0}, {0, high.y - low.y, 0}), false});
        }
    };
    if (seen > kMost || depth > kDeepest) return addBox();
    auto first = all.size();
    for (auto* member : contentOf(drawing, *block)) addOutlines(drawing, *member, depth + 1, all, seen);
    auto place = placingOf(entity, *block);
    for (auto i = first; i < all.size(); ++i) std::ranges::transform(all[i].points, all[i].points.begin(), place);
    if (!repeat(arrayOf(entity), first, all, seen)) {
        all.resize(first);
        return addBox();
    }
    for (auto& part : entity.parts)
        if (isShownAttribute(part)) std::ranges::move(simpleOutlines(part), std::back_inserter(all));
}

void addPiece(GcDbExtents& box, const Piece& piece) {
    box.addPoint(piece.start);
    box.addPoint(piece.end);
    if (!piece.centre) return;
    // A round piece reaches farthest where it runs along an axis.
    for (auto [u, v] :
         {std::pair(piece.u.x, piece.v.x), std::pair(piece.u.y, piece.v.y), std::pair(piece.u.z, piece.v.z)}) {
        double low = std::min(piece.angleFrom, piece.angleTo), high = std::max(piece.angleFrom, piece.angleTo);
        double angle = std::atan2(v, u);
        angle += std::ceil((low - angle) / std::numbers::pi) * std::numbers::pi;
        for (int i = 0; i < 3 && angle <= high; ++i, angle += std::numbers::pi)
            box.addPoint(*piece.centre + piece.u * std::cos(angle) + piece.v * std::sin(angle));
    }
}

std::optional<GcDbExtents> filled(const GcDbExtents& box) {
    return box.minPoint().x <= box.maxPoint().x ? std::optional(box) : std::nullopt;
}

std::optional<GcDbExtents> blockExtents(Store& drawing, const Object& block, int depth);

std::optional<GcDbExtents> entityExtents(Store& drawing, const Object& entity, int depth) {
    GcDbExtents box;
    auto addCurve = [&](const Curve& curve) {
        for (auto& piece : curve.pieces) addPiece(box, piece);
    };
    if (auto* block = isReference(entity) ? definitionOf(drawing, entity) : nullptr) {
        auto content = blockExtents(drawing, *block, depth + 1);
        auto place = placingOf(entity, *block);
        if (content) {
            std::array corners{content->minPoint(), content->maxPoint()};
            const auto array = arrayOf(entity);
            const auto right = array.right * (array.columns - 1), up = array.up * (array.rows - 1);
            for (int i = 0; i < 8; ++i) {
                const auto corner = place({corners[i & 1].x, corners[i >> 1 & 1].y, corners[i >> 2 & 1].z});
                for (auto& step : {GcGeVector3d(), right, up, right + up}) box.addPoint(corner + step);
            }
        }
        for (auto& part : entity.parts)
            if (isShownAttribute(part))
                for (auto& point : textFrame(part)) box.addPoint(point);
    } else if (auto curve = curveOf(entity); !curve.pieces.empty()) {
        addCurve(curve);
    } else if (isHatch(entity)) {
        std::ranges::for_each(boundariesOf(entity), addCurve);
    } else {
        for (auto& outline : simpleOutlines(entity))
            for (auto& point : outline.points) box.addPoint(point);
    }
    if (const double thickness = realOf(entity, 39); thickness != 0 && filled(box)) {
        const auto up = Plane(entity).normal() * thickness;
        for (auto& corner : {box.minPoint() + up, box.maxPoint() + up}) box.addPoint(corner);
    }
    return filled(box);
}

void addBox(GcDbExtents& all, const std::optional<GcDbExtents>& box) {
    if (!box) return;
    all.addPoint(box->minPoint());
    all.addPoint(box->maxPoint());
}

std::optional<GcDbExtents> blockExtents(Store& drawing, const Object& block, int depth) {
    auto& known = drawing.blockBoxes;
    if (known.definitions != drawing.definitions) known = {drawing.definitions, {}};
    if (auto found = known.byHandle.find(block.handle); found != known.byHandle.end()) return found->second;
    if (depth > kDeepest) return {};

    GcDbExtents box;
    for (auto* entity : contentOf(drawing, block)) addBox(box, entityExtents(drawing, *entity, depth));
    return known.byHandle[block.handle] = filled(box);
}

// The box of a symbol, drawn out to its insertion point.
GcDbExtents withPlace(GcDbExtents box, const Object& symbol) {
    box.addPoint(Plane(symbol).toWorld(pointOf(symbol, 10)));
    return box;
}

// Only what has changed is measured again.
const SpaceBoxes& boxesIn(Store& drawing, const Object& space) {
    auto& known = drawing.spaceBoxes;
    if (known.space != space.handle) known = {.space = space.handle};
    if (known.edits == drawing.edits) return known;
    const bool sameDefinitions = known.definitions == drawing.definitions;
    known.edits = drawing.edits;
    known.definitions = drawing.definitions;
    if (known.entities.capacity() < space.members.size()) known.entities.reserve(space.members.size() * 5 / 4);
    known.entities.resize(space.members.size());
    known.all = {};
    for (std::size_t i = 0; i < space.members.size(); ++i) {
        auto& seen = known.entities[i];
        if (seen.handle != space.members[i]) seen = {space.members[i], drawing.find(space.members[i])};
        if (seen.revision != seen.entity->revision || (!sameDefinitions && isReference(*seen.entity))) {
            seen.revision = seen.entity->revision;
            seen.box = seen.entity->erased ? std::nullopt : entityExtents(drawing, *seen.entity, 0);
            seen.isBeside = seen.box && seen.entity->type == "INSERT" && withPlace(*seen.box, *seen.entity) != seen.box;
        }
        addBox(known.all, seen.box);
    }
    return known;
}

}  // namespace

std::optional<GcDbExtents> extents(Store& drawing, const Object& object) {
    if (object.type != "BLOCK_RECORD") return entityExtents(drawing, object, 0);
    if (object.handle != drawing.modelSpace()) return blockExtents(drawing, object, 0);
    return filled(boxesIn(drawing, object).all);
}

std::vector<Object*> entitiesNear(Store& drawing, const Object& space, const GcDbExtents& window) {
    auto low = window.minPoint(), high = window.maxPoint();
    std::vector<Object*> found;
    auto meets = [&](const GcDbExtents& box) {
        return box.minPoint().x <= high.x && box.maxPoint().x >= low.x && box.minPoint().y <= high.y &&
               box.maxPoint().y >= low.y;
    };
    for (auto& seen : boxesIn(drawing, space).entities)
        if (seen.box && (meets(*seen.box) || (seen.isBeside && meets(withPlace(*seen.box, *seen.entity)))))
            found.push_back(seen.entity);
    return found;
}

std::vector<Outline> outlinesOf(Store& drawing, const Object& entity) {
    std::vector<Outline> all;
    std::size_t seen = 0;
    addOutlines(drawing, entity, 0, all, seen);
    return all;
}

}  // namespace host
