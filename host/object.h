#pragma once

#include <concepts>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "host/entdata.h"
#include "host/values.h"

namespace host {

struct Object;   // what the drawing stores; see drawing/groups.h
struct Opening;  // one opened object; see drawing/store.h
class GcDbEntity;

// What every object of a drawing can do. The classes below it are views on an open object: they copy cheaply, hold
// nothing themselves, and throw HostError when they are used after the object was closed.
class GcDbObject {
public:
    static constexpr std::string_view kClass = "GcDbObject";

    // The class that the object offers. One that came from an opened file is handed out degraded: it says "GcDbEntity",
    // or "GcDbObject" if it is no entity, until it is cast.
    std::string className() const;
    std::string isA() const;  // always the true class

    // The same open object as a T: `typed` only when it offers that already, `cast` also when it is degraded.
    // Neither opens or closes anything. Only the casting module calls them.
    template <class T> std::optional<T> typed() const { return view<T>(offers(T::kClass), degraded_); }
    template <class T> std::optional<T> cast() const { return view<T>(isKind(T::kClass), false); }

    GcDbObjectId objectId() const;      // null until the object belongs to a drawing
    std::string getGcDbHandle() const;  // "2A", the same after saving and opening
    Result<std::string> getName() const;
    Gcad::ErrorStatus erase();

    // Extended data of one application: group 1001 with its name, then its values. Texts may have any length.
    std::vector<resbuf> xData(std::string_view application) const;
    Gcad::ErrorStatus setXData(std::span<const resbuf> list);  // replaces that of the application in group 1001

    GcDbObjectId extensionDictionary() const;  // null until it was created
    Gcad::ErrorStatus createExtensionDictionary();

    // For the host itself.
    GcDbObject() = default;
    explicit GcDbObject(std::shared_ptr<Opening> opening, bool degraded = false)
        : opening_(std::move(opening)), degraded_(degraded) {}
    const std::shared_ptr<Opening>& opening() const { return opening_; }
    template <class T> T as() const {  // whatever it is
        T view;
        static_cast<GcDbObject&>(view) = *this;
        return view;
    }
    const Object& read() const;  // throws HostError when closed
    bool empty() const { return !opening_; }
    void release() noexcept;  // closes the object

protected:
    // Runs edit(Object&) when the object is open for write, after its state was kept for undo.
    template <class Edit> Gcad::ErrorStatus change(Edit&& edit) {
        auto status = writable();
        if (status == Gcad::eOk) edit(toChange());
        return status;
    }
    Gcad::ErrorStatus writable() const;

    // Names a record, and one of the drawing together with all that refers to it. The classes of records offer it.
    Gcad::ErrorStatus setName(std::string_view);

private:
    Object& toChange();
    bool offers(std::string_view kind) const;
    bool isKind(std::string_view kind) const;
    template <class T> std::optional<T> view(bool possible, bool degraded) const {
        return possible ? std::optional(GcDbObject(opening_, degraded).as<T>()) : std::nullopt;
    }

    std::shared_ptr<Opening> opening_;
    bool degraded_ = false;
};

// An open object: closes it at the end of the scope, or earlier by close(). What T::make gives is new and in no drawing
// yet; closed without having been added, it is gone.
template <class T> class [[nodiscard]] Open {
public:
    Open() = default;
    explicit Open(T view) : view_(std::move(view)) {}
    Open(Open&& other) noexcept : view_(std::exchange(other.view_, T())) {}
    template <std::derived_from<T> Derived>
    requires(!std::same_as<Derived, T>) Open(Open<Derived>&& other) : view_(other.take()) {}
    Open& operator=(Open&& other) noexcept {
        if (this != &other) {
            close();
            view_ = std::exchange(other.view_, T());
        }
        return *this;
    }
    ~Open() { close(); }

    explicit operator bool() const { return !view_.empty(); }
    T* operator->() const { return &view_; }
    T& operator*() const { return view_; }
    void close() noexcept { view_.release(); }

    T take() { return std::exchange(view_, T()); }  // for the host itself

private:
    mutable T view_;
};

// Opens any object, and an entity with all calls of GcDbEntity. Reading is always possible; writing refuses what is
// open for write already, and entities on locked layers. The second call refuses whatever is no entity.
Result<Open<GcDbObject>> gcdbOpenObject(GcDbObjectId, GcDb::OpenMode);
Result<Open<GcDbEntity>> gcdbOpenGcDbEntity(GcDbObjectId, GcDb::OpenMode);

}  // namespace host
