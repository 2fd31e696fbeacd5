#include <algorithm>
#include <cmath>
#include <optional>
#include <string>
#include <vector>

#include "host/commandline.h"
#include "host/database.h"
#include "orve_ui_core.h"

// Finds what lies off the plane of a flat drawing, and selects it for the next command.
namespace orve_zaudit_impl {

using namespace host;
using orve_ui_core::say, orve_ui_core::sayFailed;

namespace {

constexpr double TOL_Z = 1e-06;
constexpr std::size_t MAX_LIST = 15;

struct OffPlane {
    gds_name entity;
    std::string type;
    double zmin, zmax;
};

std::optional<OffPlane> offPlane(const GcDbEntity& entity) {
    const auto box = entity.getGeomExtents();
    if (!box) return {};
    const double zmin = box.value.minPoint().z, zmax = box.value.maxPoint().z;
    if (std::abs(zmin) <= TOL_Z && std::abs(zmax) <= TOL_Z) return {};
    return OffPlane{gcdbHandEnt(entity.getGcDbHandle()).value_or(gds_name()), entity.isA(), zmin, zmax};
}

void select(const std::vector<OffPlane>& found) {
    std::vector<gds_name> names;
    for (const auto& item : found) names.push_back(item.entity);
    gcedSSSetFirst(names);
}

void tell(const OffPlane& item) {
    if (std::abs(item.zmin - item.zmax) < TOL_Z)
        gcutPrintf(support::fill("\n  - %-24s Z=%.4f", item.type, item.zmin));
    else
        say("audytz.wiersz_3d", {item.type, item.zmin, item.zmax});
}

void audytz() {
    const auto blocks = gcdbWorkingDatabase()->getBlockTable(GcDb::kForRead);
    if (!blocks) return sayFailed("audytz.msg_brak_tabeli_blokow");
    const auto model = blocks.value->getAt(GCDB_MODEL_SPACE, GcDb::kForRead);
    if (!model) return sayFailed("audytz.msg_brak_modelu");

    int scanned = 0;
    std::vector<OffPlane> found;
    for (auto& entity : model.value->entities()) {
        ++scanned;
        if (auto item = offPlane(*entity)) found.push_back(std::move(*item));
    }

    say("audytz.raport_naglowek");
    say("audytz.msg_przeskanowano", {scanned});
    if (found.empty()) return say("audytz.msg_czysto");
    select(found);
    say("audytz.msg_poza_z", {found.size()});
    for (std::size_t i = 0; i < std::min(found.size(), MAX_LIST); ++i) tell(found[i]);
    if (found.size() > MAX_LIST) say("audytz.msg_oraz_wiecej", {found.size() - MAX_LIST});
    say("audytz.msg_jak_splaszczyc");
    say("audytz.msg_esc_hint");
}

}  // namespace
}  // namespace orve_zaudit_impl

extern "C" void orve_zaudit_impl_load() {
    orve_ui_core::add({"ORVE_AUDYTZ", "ORVE_AUDITZ", &orve_zaudit_impl::audytz, "audytz.msg_blad"});
}
