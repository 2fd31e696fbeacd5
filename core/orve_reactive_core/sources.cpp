#include "sources.h"

#include <exception>

#include "host/entdata.h"
#include "host/entities.h"
#include "orve_boot.h"
#include "record.h"
#include "support/digest.h"
#include "support/number.h"

namespace orve_reactive_core {

std::optional<std::string> handle_z_oid(GcDbObjectId oid) try {
    if (!host::hostPresent()) return {};
    const auto object = host::gcdbOpenObject(oid, host::GcDb::kForRead);
    return object ? std::optional(object.value->getGcDbHandle()) : std::nullopt;
} catch (const std::exception& error) {
    orve_boot::slad(kModule, "nie udalo sie ustalic trwalego uchwytu obiektu", error);
    return {};
}

std::optional<GcDbObjectId> oid_z_handle(std::string_view hs) {
    if (!host::hostPresent()) return {};
    const auto name = host::gcdbHandEnt(hs);
    const auto oid = name ? host::gcdbGetObjectId(*name) : host::Gcad::eNotFound;
    return oid ? std::optional(oid.value) : std::nullopt;
}

std::string odcisk_obiektu(std::string_view hs) try {
    const auto oid = oid_z_handle(hs);
    if (!oid) return "BRAK";
    const auto entity = host::gcdbOpenGcDbEntity(*oid, host::GcDb::kForRead);
    if (!entity) return "BRAK";
    const auto extents = entity.value->getGeomExtents();
    if (!extents) return "BRAK-EXT";
    const auto low = extents.value.minPoint(), high = extents.value.maxPoint();
    std::string text = support::fixed(low.x, 3);
    for (const double number : {low.y, high.x, high.y}) text += "," + support::fixed(number, 3);
    return text;
} catch (const std::exception& error) {
    orve_boot::slad(kModule, "nie udalo sie odczytac stanu obiektu — opis moze sie nie przeliczyc", error);
    return "BRAK";
}

std::string sygnatura_zrodel(const Handles& handles) {
    std::string all;
    for (const auto& handle : handles) {
        if (!all.empty()) all += '|';
        all.append(handle).append(":").append(odcisk_obiektu(handle));
    }
    return support::md5(all).substr(0, 16);
}

std::string sygnatura_typu(std::string_view typ, const Handles& handles, const Json& params) {
    const auto own = SYGNATURA().find(typ);
    if (own == SYGNATURA().end() || !own->second) return sygnatura_zrodel(handles);
    try {
        return own->second(handles, params);
    } catch (const std::exception& error) {
        orve_boot::slad(kModule, "nie udalo sie policzyc sygnatury zestawienia", error);
        return std::string(kFailedSignature);
    }
}

std::map<std::string, Recompute, std::less<>>& RECOMPUTE() {
    static std::map<std::string, Recompute, std::less<>> functions;
    return functions;
}

std::map<std::string, Signature, std::less<>>& SYGNATURA() {
    static std::map<std::string, Signature, std::less<>> functions;
    return functions;
}

void zarejestruj_recompute(std::string_view typ, Recompute fn) {
    RECOMPUTE().insert_or_assign(std::string(typ), std::move(fn));
}
void zarejestruj_sygnature(std::string_view typ, Signature fn) {
    SYGNATURA().insert_or_assign(std::string(typ), std::move(fn));
}

}  // namespace orve_reactive_core
