#include "host/entdata.h"

#include <iterator>

#include "host/store.h"

namespace host {

namespace {

Object* living(gds_name name) { return host::living(GcDbObjectId{name.drawing, name.handle}); }

}  // namespace

std::optional<std::vector<resbuf>> gcdbEntGet(gds_name name) {
    auto* object = living(name);
    if (!object || fault("gcdbEntGet") != Gcad::eOk) return {};
    std::vector<resbuf> all;
    all.reserve(object->groups.size() + 3);
    all.push_back({0, object->type});
    all.push_back({5, handleText(object->handle)});
    all.push_back({330, handleText(object->owner)});
    if (object->cells.empty())
        all.insert(all.end(), object->groups.begin(), object->groups.end());
    else
        std::ranges::move(allGroups(*object), std::back_inserter(all));
    return all;
}

std::optional<gds_name> gcdbHandEnt(std::string_view handle) {
    gds_name name{store().number, readHandle(handle).value_or(0)};
    return living(name) ? std::optional(name) : std::nullopt;
}

Result<GcDbObjectId> gcdbGetObjectId(gds_name name) {
    if (!living(name)) return Gcad::eNotFound;
    return GcDbObjectId{name.drawing, name.handle};
}

}  // namespace host
