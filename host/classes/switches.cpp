#include "host/classes/switches.h"

namespace host {

Switches& switches() {
    static Switches all;
    return all;
}

Gcad::ErrorStatus fault(std::string_view call) {
    auto& faults = switches().faults;
    if (faults.empty()) return Gcad::eOk;
    auto found = faults.find(call);
    if (found == faults.end()) return Gcad::eOk;
    auto ordered = found->second;
    if (ordered.nth > 1) {
        --found->second.nth;
        return Gcad::eOk;
    }
    if (ordered.nth == 1) faults.erase(found);
    if (ordered.throws) throw HostError(std::string(call) + " was ordered to fail");
    return Gcad::eFailed;
}

}  // namespace host
