#include "host/entdata.h"

#include <algorithm>
#include <iterator>

#include "host/classes/opening.h"
#include "host/classes/switches.h"
#include "host/drawing/blocks.h"
#include "host/drawing/native_table.h"
#include "host/entities.h"

namespace host {

namespace {

Object* living(gds_name name) { return host::living(GcDbObjectId{name.drawing, name.handle}); }

std::string firstText(std::span<const resbuf> groups, int code) {
    const auto found = std::ranges::find(groups, code, &resbuf::restype);
    return found == groups.end() ? std::string() : found->rstring();
}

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

AdsStatus gcdbEntMod(std::span<const resbuf> list) {
    if (fault("gcdbEntMod") != Gcad::eOk) return RTFAIL;
    const auto text = [&](int code) { return firstText(list, code); };
    const auto name = gcdbHandEnt(text(5));
    auto* block = store().named("BLOCK_RECORD", text(2));
    auto expected = name ? gcdbEntGet(*name) : std::nullopt;
    if (!block || !expected || expected->front().rstring() != "INSERT") return RTFAIL;
    for (auto& group : *expected)
        if (group.restype == 2) group.setString(text(2));
    if (!std::ranges::equal(*expected, list)) return RTFAIL;  // more than the block was changed

    auto& reference = *living(*name);
    const auto opened = gcdbOpenGcDbEntity({name->drawing, name->handle}, GcDb::kForWrite);
    if (!opened || wouldContainItself(store(), reference.owner, *block)) return RTFAIL;
    putGroup(store().change(reference), {}, {2, nameOf(*block)});
    return RTNORM;
}

std::string textIn(const std::optional<std::vector<resbuf>>& groups, int code) {
    return groups ? firstText(*groups, code) : "";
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
