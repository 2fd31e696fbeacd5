#include <utility>
#include <vector>

#include "host/variables.h"
#include "orve_boot.h"
#include "orve_cad_core.h"
#include "orve_downcast_core.h"
#include "support/text.h"

namespace orve_cad_core {

using host::gcedGetVar;
using host::hostPresent;

double sysvar(std::string_view name, double otherwise) {
    const auto value = hostPresent() ? gcedGetVar(name) : std::nullopt;
    const auto* number = value ? std::get_if<double>(&*value) : nullptr;
    return number && *number > 0 ? *number : otherwise;
}

std::optional<std::string> sysvar(std::string_view name) {
    if (!hostPresent()) return {};
    auto value = gcedGetVar(name);
    auto* text = value ? std::get_if<std::string>(&*value) : nullptr;
    return text && !text->empty() ? std::optional(*text) : std::nullopt;
}

void zapisz_kontekst_cad() noexcept try {
    struct Told {
        bool context = false;
    };
    if (!host::hostPresent() || std::exchange(host::thisRun<Told>().context, true)) return;
    std::vector<std::string> parts;
    for (auto* name : {"PRODUCT", "ACADVER", "VERNUM"})
        if (auto value = sysvar(name)) parts.push_back(*value);
    if (auto value = sysvar("LOCALE")) parts.push_back("loc=" + *value);
    orve_boot::ustaw_kontekst_cad(support::join(parts, " "));
    orve_boot::ustaw_build_gs(orve_downcast_core::build_num());
} catch (const std::exception& error) {
    orve_boot::slad("orve_cad_core", "nie zapisalem kontekstu programu", error);
}

}  // namespace orve_cad_core
