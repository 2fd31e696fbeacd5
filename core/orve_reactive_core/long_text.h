#pragma once

#include <cstddef>
#include <string>
#include <string_view>

#include "host/object.h"

// Extended data hold 16 kB for all applications together; other programs refuse more, or cut it. Of a longer record
// they hold the type alone, "ZLICZ|", and the text behind it lies in the extension dictionary of the object.
namespace orve_reactive_core {

inline constexpr std::size_t kLongest = 8000;  // of a text in extended data, in bytes; each may take two there

host::Gcad::ErrorStatus putLongText(host::GcDbObject& object, std::string_view text);  // in place of an older one
std::string longTextOf(const host::GcDbObject& object);                                // "" when there is none

}  // namespace orve_reactive_core
