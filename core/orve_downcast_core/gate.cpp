#include "gate.h"

#include <exception>
#include <regex>
#include <string>
#include <utility>
#include <variant>

#include "host/variables.h"
#include "orve_boot.h"
#include "orve_downcast_core.h"
#include "orve_ui_core.h"

namespace orve_downcast_core {
namespace {

std::optional<int> readBuild() try {
    const auto version = host::gcedGetVar("VERNUM");
    return version ? build_z_vernum(std::get<std::string>(*version)) : std::nullopt;
} catch (const std::exception&) {
    return {};
}

}  // namespace

std::optional<int> build_z_vernum(std::string_view s) {
    static const std::regex build(R"(BUILD\s+(\d{5,7}))", std::regex::icase);
    std::match_results<std::string_view::const_iterator> found;
    if (!std::regex_search(s.begin(), s.end(), found, build)) return {};
    return std::stoi(found[1]);
}

std::optional<int> build_num() {
    auto& build = gate().build;
    if (!build) build = readBuild();
    return *build;
}

bool cast_safe() {
    const auto build = build_num();
    if (!build)
        orve_boot::slad(kModule, "nie odczytalem numeru buildu GstarCAD — nie rzutuje, zeby nie ryzykowac sesja");
    return build >= CAST_SAFE_BUILD;
}

void powiedz_o_buildzie() {
    if (std::exchange(gate().told, true) || !host::hostPresent()) return;
    using orve_ui_core::say;
    const auto build = build_num();
    if (build)
        say("wspolne.msg_stary_build", {*build, CAST_SAFE_BUILD});
    else
        say("wspolne.msg_build_nieznany", {CAST_SAFE_BUILD});
}

}  // namespace orve_downcast_core
