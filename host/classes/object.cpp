#include "host/object.h"

#include <algorithm>

#include "host/drawing/store.h"
#include "host/entities.h"

namespace host {

namespace {

std::unique_ptr<Store>& current() {
    static std::unique_ptr<Store> drawing = emptyStore();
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
        if (!object->cells.empty()) closingTable(*current(), *object);
        if (!order.places.empty()) closingSortTable(*current(), *object, order);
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

Result<Open<GcDbObject>> gcdbOpenObject(GcDbObjectId id, GcDb::OpenMode mode) {
    if (auto status = fault("gcdbOpenObject"); status != Gcad::eOk) return status;
    return openAs<GcDbObject>(id, mode, Asked::kById);
}

Result<Open<GcDbEntity>> gcdbOpenGcDbEntity(GcDbObjectId id, GcDb::OpenMode mode) {
    if (auto status = fault("gcdbOpenGcDbEntity"); status != Gcad::eOk) return status;
    auto& drawing = store();
    auto* object = id.drawing == drawing.number ? drawing.find(id.handle) : nullptr;
    if (object && !isEntity(*object)) return Gcad::eWrongKind;
    return openAs<GcDbEntity>(id, mode, Asked::kById);
}

const Object& GcDbObject::read() const {
    if (!opening_) throw HostError("an empty handle has no object");
    if (opening_->closed || (!opening_->fresh && opening_->drawing != store().number))
        throw HostError("the object was closed already");
    return *opening_->object;
}

void GcDbObject::release() noexcept {
    if (opening_) opening_->close();
}

Gcad::ErrorStatus GcDbObject::writable() const {
    read();
    return opening_->mode == GcDb::kForWrite ? Gcad::eOk : Gcad::eReadOnly;
}

Object& GcDbObject::toChange() {
    auto& object = *opening_->object;
    if (!opening_->fresh) return store().change(object);
    ++object.revision;
    return object;
}

std::string GcDbObject::className() const {
    auto& object = read();
    if (!degraded_) return trueClass(object);
    return isEntity(object) ? "GcDbEntity" : "GcDbObject";
}

std::string GcDbObject::isA() const { return trueClass(read()); }

bool GcDbObject::offers(std::string_view kind) const {
    return degraded_ ? kind == "GcDbObject" || (kind == "GcDbEntity" && isEntity(read())) : isKind(kind);
}

bool GcDbObject::isKind(std::string_view kind) const { return isKindOf(read(), kind); }

GcDbObjectId GcDbObject::objectId() const {
    auto& object = read();
    return object.handle == 0 ? GcDbObjectId{} : idOf(object);
}

std::string GcDbObject::getGcDbHandle() const {
    auto handle = read().handle;
    return handle == 0 ? std::string() : handleText(handle);
}

Result<std::string> GcDbObject::getName() const {
    auto& object = read();
    if (isEntity(object)) return Gcad::eWrongKind;
    auto* name = findGroup(object, 2);
    if (!name) return Gcad::eWrongKind;
    return name->rstring();
}

Gcad::ErrorStatus GcDbObject::erase() {
    if (auto status = fault("erase"); status != Gcad::eOk) return status;
    auto status = writable();
    if (status != Gcad::eOk || opening_->fresh) return status;
    if (isFixed(read())) return Gcad::eReadOnly;
    store().erase(*opening_->object);
    return Gcad::eOk;
}

std::vector<resbuf> GcDbObject::xData(std::string_view application) const {
    auto& all = read().xdata;
    auto found = std::ranges::find(all, application, [](auto& entry) -> std::string_view { return entry.first; });
    if (found == all.end()) return {};
    std::vector<resbuf> list{{1001, found->first}};
    list.insert(list.end(), found->second.begin(), found->second.end());
    return list;
}

Gcad::ErrorStatus GcDbObject::setXData(std::span<const resbuf> list) {
    if (auto status = fault("setXData"); status != Gcad::eOk) return status;
    if (list.empty() || list.front().restype != 1001 || !finite(list)) return Gcad::eBadValue;
    return change([&](Object& object) {
        auto& application = list.front().rstring();
        std::erase_if(object.xdata, [&](auto& entry) { return entry.first == application; });
        if (list.size() > 1) object.xdata.emplace_back(application, std::vector(list.begin() + 1, list.end()));
    });
}

GcDbObjectId GcDbObject::extensionDictionary() const {
    auto dictionary = read().extensionDictionary;
    return dictionary == 0 ? GcDbObjectId{} : GcDbObjectId{store().number, dictionary};
}

Gcad::ErrorStatus GcDbObject::createExtensionDictionary() {
    if (auto status = fault("createExtensionDictionary"); status != Gcad::eOk) return status;
    if (read().handle == 0) return Gcad::eWrongKind;
    if (read().extensionDictionary != 0) return Gcad::eTaken;
    return change([](Object& object) {
        Object dictionary{.type = "DICTIONARY", .groups = {{100, "AcDbDictionary"}, {280, 1}, {281, 1}}};
        object.extensionDictionary = store().insert(std::move(dictionary), object.handle).handle;
    });
}

}  // namespace host
