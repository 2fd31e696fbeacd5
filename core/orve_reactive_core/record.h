#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "orve_reactive_core.h"

// The record as text: TYPE|signature|handle;handle|parameters. Drawings are full of such texts, so their form never
// changes.
namespace orve_reactive_core {

inline constexpr std::string_view kModule = "orve_reactive_core";  // in the log

inline constexpr std::string_view APP = "ORVEREAKT";  // whose extended data it is
inline constexpr int kRegApp = 1001, kStr = 1000;     // groups of the application's name and of the text
inline constexpr char SEP = '|', SEP_H = ';';

std::string enc_params(const Json& params);  // "" when there are none
Json dec_params(std::string_view b64);       // an empty object when there are none
std::string payload_str(std::string_view sig, const Handles& handles, const Json& params);  // what follows "TYPE|"

struct Parsed : Record {
    std::string params = {};  // encoded
};
std::optional<Parsed> parse(const std::optional<std::string>& text);

std::optional<std::string> tresc_z_xdata(const host::GcDbObject& obj);
std::optional<std::string> contentOf(GcDbObjectId oid, std::string_view co);  // `co` goes to the log if it breaks

}  // namespace orve_reactive_core
