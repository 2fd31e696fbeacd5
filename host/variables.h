#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <variant>

#include "host/values.h"

namespace host {

using SysValue = std::variant<std::string, double, std::int64_t>;
std::optional<SysValue> gcedGetVar(std::string_view name);
AdsStatus gcedSetVar(std::string_view name, const SysValue&);  // RTFAIL: unknown, not to be set, or of the wrong type
bool canBeSet(std::string_view name);

}  // namespace host
