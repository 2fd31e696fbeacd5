#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "host/drawing/order.h"
#include "host/drawing/store.h"
#include "host/object.h"

// The current drawing and its open objects: how the classes of the headers in host/ get at what they show.
namespace host {

struct Curve;  // see drawing/curves.h

Store& store();                             // the current drawing; throws HostError when the host is off
void replaceStore(std::unique_ptr<Store>);  // by another drawing, ready to be used

// One opened object, shared by all views on it. A new object belongs to its opening until a drawing takes it.
struct Opening {
    Object* object = nullptr;
    std::unique_ptr<Object> fresh = {};
    std::uint32_t drawing = 0;
    GcDb::OpenMode mode = GcDb::kForRead;
    bool closed = false;
    struct {
        std::shared_ptr<const Curve> shape;
        std::uint32_t revision;
    } curve = {};  // as it was asked for last
    DrawOrder order = {};

    Opening() = default;
    Opening(const Opening&) = delete;
    Opening& operator=(const Opening&) = delete;
    ~Opening() { close(); }
    void close() noexcept;
};

enum class Asked { kById, kByName };  // what is asked for by name is never degraded

// Opens an object as T; the caller knows that it is one.
Result<std::shared_ptr<Opening>> openShared(GcDbObjectId, GcDb::OpenMode);
bool handedOutDegraded(const Object&);
template <class T> Result<Open<T>> openAs(GcDbObjectId id, GcDb::OpenMode mode, Asked asked) {
    auto opening = openShared(id, mode);
    if (!opening) return opening.status;
    const bool degraded = asked == Asked::kById && handedOutDegraded(*opening.value->object);
    return Open<T>(GcDbObject(std::move(opening.value), degraded).as<T>());
}
// A new object that is in no drawing yet.
template <class T> Open<T> makeNew(Object object) {
    auto opening = std::make_shared<Opening>();
    opening->fresh = std::make_unique<Object>(std::move(object));
    opening->object = opening->fresh.get();
    opening->mode = GcDb::kForWrite;
    return Open<T>(GcDbObject(std::move(opening)).as<T>());
}
// Moves a new object into the drawing; its views stay valid, and it stays open for write.
Object& adopt(GcDbObject&, std::uint64_t owner);
bool isNew(const GcDbObject&);

GcDbObjectId idOf(const Object&);
Object* living(GcDbObjectId);  // null for what was erased, or belongs to another drawing
Object* living(GcDbObjectId, std::string_view type);

// An entity of the current layer, as new ones are: `type` "LINE", `groups` behind the markers of its classes.
Object newEntity(std::string_view type, std::vector<resbuf> groups);
std::string currentTextStyle();
Result<std::string> textStyleName(GcDbObjectId);

}  // namespace host
