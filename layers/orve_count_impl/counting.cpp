#include "counting.h"

#include <algorithm>
#include <array>

#include "criteria.h"
#include "host/database.h"
#include "host/entdata.h"
#include "orve_boot.h"
#include "orve_cad_core.h"
#include "orve_reactive_core.h"

namespace orve_count_impl {

using namespace host;

namespace {

// The name of the block that the user inserted. Each variant of a dynamic block is an anonymous block of its own.
std::string nazwa_efektywna(gds_name en, std::string nazwa) try {
    static constexpr std::array<std::string_view, 6> ANON_PRZEDROSTKI{"*U", "*u", "G$", "g$", "A$", "a$"};
    if (std::ranges::none_of(ANON_PRZEDROSTKI, [&](auto prefix) { return nazwa.starts_with(prefix); })) return nazwa;
    const GcDbDynBlockReference reference(*gcdbGetObjectId(en));
    if (!reference.isDynamicBlock()) return nazwa;
    auto definition = gcdbOpenObject(reference.dynamicBlockTableRecord(), GcDb::kForRead);
    auto original = definition ? definition->getName() : definition.status;
    return original && !original->empty() ? *original : nazwa;
} catch (const std::exception& error) {
    orve_boot::slad(kModule, "nie doszedlem do nazwy oryginalu bloku dynamicznego — licze pod nazwa z rysunku", error);
    return nazwa;
}

// Whether it is a table or a text with a record of the add-on. Lines with one count, such as the samples in legends.
bool nasza_encja(gds_name en, std::string_view dxftyp) {
    static constexpr std::array<std::string_view, 3> TYPY_RAPORTU{"ACAD_TABLE", "TEXT", "MTEXT"};
    return std::ranges::count(TYPY_RAPORTU, dxftyp) > 0 && orve_reactive_core::czytaj_sygnature(*gcdbGetObjectId(en));
}

// Under what an object is counted; nothing when it is not.
std::string klucz(gds_name en, const std::optional<std::vector<resbuf>>& dane, std::string_view tryb) {
    const auto dxftyp = textIn(dane, 0);
    if (!dane || nasza_encja(en, dxftyp)) return {};
    if (tryb == "warstwa") {
        const auto warstwa = textIn(dane, 8);
        return warstwa.empty() ? "0" : warstwa;
    }
    if (tryb == "blok") return dxftyp == "INSERT" ? nazwa_efektywna(en, textIn(dane, 2)) : "";
    return dxftyp.empty() ? "?" : std::string(typ_pl(dxftyp));
}

// False when the object is not counted.
bool add(Count& count, gds_name en, std::string_view tryb) try {
    const auto dane = gcdbEntGet(en);  // the groups of the file are the same for new and for opened drawings
    const auto key = klucz(en, dane, tryb);
    if (key.empty()) return false;
    ++count.liczniki[key];
    count.uchwyty.push_back(textIn(dane, 5));
    return true;
} catch (const std::exception& error) {
    orve_boot::slad(kModule, "nie udalo sie odczytac danych obiektu — obiekt nie wejdzie do zestawienia", error);
    return false;
}

}  // namespace

Count zlicz(std::span<const gds_name> objects, std::string_view tryb) {
    Count count;
    for (const auto en : objects)
        if (!add(count, en, tryb)) ++count.pominiete;
    return count;
}

std::vector<gds_name> modelSpaceObjects() {
    Handles handles;
    if (const auto space = orve_cad_core::otworz_model_space_tryb(GcDb::kForRead))
        for (const auto& entity : space->entities()) handles.push_back(entity->getGcDbHandle());
    return stillThere(handles);
}

std::vector<gds_name> stillThere(const Handles& handles) {
    std::vector<gds_name> living;
    for (const auto& handle : handles)
        if (const auto en = gcdbHandEnt(handle)) living.push_back(*en);
    return living;
}

}  // namespace orve_count_impl
