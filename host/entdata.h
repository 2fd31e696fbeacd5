#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "host/values.h"

namespace host {

// One group of an object, as the drawing file holds it: a code and a value. Reading a value of another kind throws.
struct resbuf {
    int restype = 0;
    std::variant<std::string, double, std::int64_t, GcGePoint2d, GcGePoint3d> value = {};

    const std::string& rstring() const { return read<std::string>("text"); }
    double rreal() const { return read<double>("real"); }
    std::int64_t rint() const { return read<std::int64_t>("whole number"); }
    void setString(std::string text) { value = std::move(text); }
    bool operator==(const resbuf&) const = default;

private:
    template <class T> const T& read(const char* wanted) const {
        if (auto* found = std::get_if<T>(&value)) return *found;
        throw HostError("group " + std::to_string(restype) + " holds no " + wanted);
    }
};

// All groups of an entity, the same for new and for opened drawings: 0 type, 5 handle, 8 layer, 2 block name, 1 text
// and so on, without extended data. Angles are in degrees. Nothing for an erased entity.
std::optional<std::vector<resbuf>> gcdbEntGet(gds_name);

// The first text of that code, "" when there is none: textIn(gcdbEntGet(name), 8) is the layer.
std::string textIn(const std::optional<std::vector<resbuf>>& groups, int code);

// Applies a changed group 2 (the block that a reference shows); the entity is found by group 5. Any other change, or an
// unknown block, gives RTFAIL and changes nothing.
AdsStatus gcdbEntMod(std::span<const resbuf> list);

std::optional<gds_name> gcdbHandEnt(std::string_view handle);  // a living object; any rubbish is just not found
Result<GcDbObjectId> gcdbGetObjectId(gds_name);

}  // namespace host
