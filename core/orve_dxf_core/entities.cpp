#include "host/entdata.h"
#include "orve_boot.h"
#include "orve_dxf_core.h"
#include "support/text.h"

namespace orve_dxf_core {

std::optional<gds_name> ename_z_encji(const host::GcDbObject& ent) {
    return host::hostPresent() ? ename_z_uchwytu(ent.getGcDbHandle()) : std::nullopt;
}

std::optional<gds_name> ename_z_uchwytu(std::string_view h) {
    return host::hostPresent() ? host::gcdbHandEnt(h) : std::nullopt;
}

Groups czytaj(std::optional<gds_name> en) try {
    Groups groups;
    if (!en || !host::hostPresent()) return groups;
    for (const auto& group : host::gcdbEntGet(*en).value_or(std::vector<host::resbuf>())) {
        const auto* text = std::get_if<std::string>(&group.value);
        const auto* real = std::get_if<double>(&group.value);
        const auto* whole = std::get_if<std::int64_t>(&group.value);
        switch (group.restype) {
            case G_TYP:
                if (text) groups.typ = *text;
                break;
            case G_40:
            case G_KAT1:
            case G_KAT2:
                if (real) groups.dane[group.restype] = *real;
                break;
            case G_FLAGI:
            case G_NWIERZ:
                if (whole) groups.dane[group.restype] = static_cast<double>(*whole);
                break;
            default: break;
        }
    }
    return groups;
} catch (const std::exception& error) {
    orve_boot::slad("orve_dxf_core", "nie udalo sie pobrac danych obiektu — obiekt zostanie pominiety", error);
    return {};
}

std::vector<GcGePoint2d> punkty_krzywej(std::optional<gds_name> en) {
    czytaj(en);
    return {};
}

std::optional<bool> zamknieta(std::optional<gds_name> en) {
    const auto groups = czytaj(en);
    if (support::upper(groups.typ) == "CIRCLE") return true;
    const auto flags = groups.dane.find(G_FLAGI);
    if (groups.typ.empty() || flags == groups.dane.end()) return {};
    return static_cast<std::int64_t>(flags->second) % 2 != 0;
}

}  // namespace orve_dxf_core
