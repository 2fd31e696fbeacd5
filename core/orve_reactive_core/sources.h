#pragma once

#include <map>
#include <string>
#include <string_view>

#include "orve_reactive_core.h"

// How the sources of a description are now, in one short text that changes when they do: each source gives a
// fingerprint, its handle with its extents, and all of these together are digested with MD5.
namespace orve_reactive_core {

std::optional<GcDbObjectId> oid_z_handle(std::string_view hs);
// The extents of the object in plan, "10.000,-2.500,12.250,4.000"; "BRAK" when it is gone or no entity, "BRAK-EXT" when
// there is nothing to measure.
std::string odcisk_obiektu(std::string_view hs);

std::string sygnatura_zrodel(const Handles& handles);  // 16 hexadecimal digits
// The same by the type's own function, if the type has one.
std::string sygnatura_typu(std::string_view typ, const Handles& handles, const Json& params);
inline constexpr std::string_view kFailedSignature = "BLAD-SYG";  // of a function that failed

std::map<std::string, Recompute, std::less<>>& RECOMPUTE();
std::map<std::string, Signature, std::less<>>& SYGNATURA();

}  // namespace orve_reactive_core
