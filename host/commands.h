#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <variant>

#include "host/values.h"

namespace host {

// A command of the add-on, started by either name. One run is one step of undo, and whatever `run` throws is caught.
struct Command {
    std::string_view local_name, global_name, group_name;
    std::function<void()> run;
};
void command(const Command&);  // called from the module's NAME_load(); a taken name is refused with a message

// Types the text after the running command has ended, before anything that the user types; "\n" is Enter.
bool sendStringToExecute(std::string_view text);

using SysValue = std::variant<std::string, double, std::int64_t>;
std::optional<SysValue> gcedGetVar(std::string_view name);
AdsStatus gcedSetVar(std::string_view name, const SysValue&);  // RTFAIL: unknown, not to be set, or of the wrong type

}  // namespace host
