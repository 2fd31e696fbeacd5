#include "host/object.h"

#include <algorithm>

#include "host/classes/opening.h"
#include "host/classes/switches.h"
#include "host/drawing/native_table.h"
#include "host/entities.h"

namespace host {

namespace {

bool validName(std::string_view name, bool anonymousAllowed) {
    if (anonymousAllowed && name.starts_with('*')) name.remove_prefix(1);
    return !name.empty() && name.size() <= 255 && name.find_first_of("<>/\\\":;?*|=`") == name.npos &&
           std::ranges::none_of(name, [](char c) { return static_cast<unsigned char>(c) < 0x20 || c == 0x7f; });
}

}  // namespace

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

Gcad::ErrorStatus GcDbObject::setName(std::string_view name) {
    if (auto status = writable(); status != Gcad::eOk) return status;
    if (auto status = fault("setName"); status != Gcad::eOk) return status;
    auto& record = read();
    if (!validName(name, record.type == "BLOCK_RECORD")) return Gcad::eBadValue;
    if (isNew(*this)) return change([&](Object& fresh) { putName(fresh, name); });
    if (isFixed(record)) return Gcad::eReadOnly;
    auto* taken = store().named(record.type, name);
    if (taken && taken != &record) return Gcad::eTaken;
    store().rename(*opening()->object, name);
    return Gcad::eOk;
}

Gcad::ErrorStatus GcDbObject::erase() {
    if (auto status = fault("erase"); status != Gcad::eOk) return status;
    auto status = writable();
    if (status != Gcad::eOk || opening_->fresh) return status;
    if (isFixed(read())) return Gcad::eReadOnly;
    auto& object = *opening_->object;
    store().erase(object);
    if (object.type == "ACAD_TABLE") erasePicture(store(), object);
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
