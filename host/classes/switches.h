#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>

#include "host/testing.h"

// What tests switch; see testing.h.
namespace host {

struct Switches {
    bool present = true, treatAsOpened = false, locked = false;
    std::optional<int> build = 260827;
    std::map<std::string, test::Fault, std::less<>> faults = {};
    std::uint32_t run = 1;
};
Switches& switches();

// What a test ordered for this call: eOk when nothing; throws when it is to throw.
Gcad::ErrorStatus fault(std::string_view call);

}  // namespace host
