#include "gate.h"
#include "orve_downcast_core.h"

namespace orve_downcast_core {

using host::GcDbCurve;
using host::GcDbEntity;

namespace {

bool allowedOrTold() {
    if (cast_safe()) return true;
    powiedz_o_buildzie();
    return false;
}

}  // namespace

std::optional<GcDbCurve> as_curve(const host::GcDbObject& ent) {
    if (ent.empty()) return {};
    if (auto typed = ent.typed<GcDbCurve>()) return typed;
    return allowedOrTold() ? ent.cast<GcDbCurve>() : std::nullopt;
}

std::optional<GcDbEntity> as_typed(const host::GcDbObject& ent) {
    if (ent.empty()) return {};
    if (ent.className() != GcDbEntity::kClass) return ent.typed<GcDbEntity>();
    if (!allowedOrTold()) return {};
    auto typed = ent.cast<GcDbEntity>();
    return std::ranges::count(KLASY_TYPOWANE, typed->className()) == 1 ? typed : std::nullopt;
}

}  // namespace orve_downcast_core
