#include "host/classes/opening.h"

#include <iterator>

#include "host/classes/switches.h"
#include "host/drawing/native_table.h"
#include "host/dxf/build.h"

namespace host {

namespace {

std::unique_ptr<Store>& current() {
    static std::unique_ptr<Store> drawing = dxf::emptyStore();
    return drawing;
}

bool isContainer(const Object& object) {
    return object.type == "TABLE" || object.type == "BLOCK_RECORD" || object.type == "DICTIONARY";
}

bool onLockedLayer(Store& drawing, const Object& entity) {
    auto* layer = drawing.named("LAYER", textOf(entity, 8));
    return layer && (wholeOf(*layer, 70) & 4) != 0;
}

}  // namespace

Store& store() {
    if (!switches().present) throw HostError("there is no drawing program");
    return *current();
}

void replaceStore(std::unique_ptr<Store> drawing) { current() = std::move(drawing); }

void Opening::close() noexcept {
    if (closed || !object) return;
    closed = true;
    if (fresh || drawing != current()->number) return;
    if (mode == GcDb::kForWrite) {
        if (!object->cells.empty()) showTable(*current(), *object);
        if (!order.places.empty()) writeOrder(*current(), *object, order);
        object->writer = false;
    }
    --current()->opened;
}

Result<std::shared_ptr<Opening>> openShared(GcDbObjectId id, GcDb::OpenMode mode) {
    auto& drawing = store();
    auto* object = id.drawing == drawing.number ? drawing.find(id.handle) : nullptr;
    if (!object) return Gcad::eNotFound;
    if (object->erased) return Gcad::eErased;
    if (mode == GcDb::kForWrite) {
        if (object->writer) return Gcad::eInUse;
        if (switches().locked && isContainer(*object)) return Gcad::eDrawingLocked;
        if (isEntity(*object) && onLockedLayer(drawing, *object)) return Gcad::eOnLockedLayer;
        object->writer = true;
    }
    ++drawing.opened;
    auto opening = std::make_shared<Opening>();
    opening->object = object;
    opening->drawing = drawing.number;
    opening->mode = mode;
    return opening;
}

bool handedOutDegraded(const Object& object) { return object.fromFile || switches().treatAsOpened; }

Object& adopt(GcDbObject& view, std::uint64_t owner) {
    auto& opening = *view.opening();
    auto& drawing = store();
    opening.object = &drawing.insert(std::move(opening.fresh), owner);
    opening.drawing = drawing.number;
    opening.object->writer = true;
    ++drawing.opened;
    return *opening.object;
}

bool isNew(const GcDbObject& view) {
    view.read();
    return view.opening()->fresh != nullptr;
}

GcDbObjectId idOf(const Object& object) { return {store().number, object.handle}; }

Object* living(GcDbObjectId id) { return id.drawing == store().number ? store().living(id.handle) : nullptr; }
Object* living(GcDbObjectId id, std::string_view type) {
    auto* object = living(id);
    return object && object->type == type ? object : nullptr;
}

Object newEntity(std::string_view type, std::vector<resbuf> groups) {
    std::string layer = "0";
    if (switches().present)
        if (auto* current = store().variable("$CLAYER"); current && !current->empty())
            layer = current->front().rstring();
    Object entity{.type = std::string(type), .groups = {{100, "AcDbEntity"}, {8, std::move(layer)}}};
    entity.groups.insert(entity.groups.end(), std::make_move_iterator(groups.begin()),
                         std::make_move_iterator(groups.end()));
    return entity;
}

std::string currentTextStyle() {
    auto* style = hostPresent() ? store().variable("$TEXTSTYLE") : nullptr;
    return style && !style->empty() ? style->front().rstring() : "Standard";
}

Result<std::string> textStyleName(GcDbObjectId id) {
    auto* style = living(id, "STYLE");
    if (!style) return Gcad::eNotFound;
    return nameOf(*style);
}

}  // namespace host
