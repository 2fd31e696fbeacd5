#include "drawing.h"

#include <ranges>
#include <unordered_map>
#include <vector>

#include "host/database.h"
#include "host/dictionary.h"
#include "orve_boot.h"
#include "orve_downcast_core.h"

namespace orve_draworder_impl {

using namespace host;
using orve_downcast_core::as_klasa;

namespace {

constexpr std::string_view SORTENTS_KEY = "ACAD_SORTENTS";

Open<GcDbBlockTableRecord> open_active_space() {
    auto space = gcdbWorkingDatabase()->getCurrentSpace(GcDb::kForWrite);
    if (space) return std::move(*space);
    orve_boot::slad("ORVE_KOL", "brak przestrzeni", statusText(space.status));
    return {};
}

// One pass for all layers, since drawings are large.
std::unordered_map<std::string, std::vector<GcDbObjectId>> objectsByLayer(const GcDbBlockTableRecord& space) {
    std::unordered_map<std::string, std::vector<GcDbObjectId>> members;
    for (const auto& entity : space.entities()) members[entity->layer()].push_back(entity->objectId());
    return members;
}

Open<GcDbObject> newTable(GcDbDictionary& dictionary, GcDbObjectId space) try {
    auto made = GcDbSortentsTable::make();
    made->setBlockId(space);
    if (!dictionary.setAt(SORTENTS_KEY, *made)) return {};
    return made;
} catch (const HostError& error) {
    orve_boot::slad("ORVE_KOL", "nie udalo sie zalozyc tabeli kolejnosci rysowania", error);
    return {};
}

// The table that holds the order, open for write; made when the space has none.
Open<GcDbObject> sortents_table(GcDbBlockTableRecord& space) try {
    if (space.extensionDictionary().isNull()) space.createExtensionDictionary();
    auto opened = gcdbOpenObject(space.extensionDictionary(), GcDb::kForWrite);
    auto dictionary = opened ? as_klasa<GcDbDictionary>(**opened) : std::nullopt;
    if (!dictionary) return {};
    if (!dictionary->has(SORTENTS_KEY)) return newTable(*dictionary, space.objectId());
    auto present = dictionary->getAt(SORTENTS_KEY, GcDb::kForWrite);
    return present ? std::move(*present) : Open<GcDbObject>();
} catch (const HostError& error) {
    orve_boot::slad("ORVE_KOL", "nie udalo sie przygotowac kolejnosci rysowania obiektow", error);
    return {};
}

}  // namespace

Layers lista_warstw() {
    auto layers = gcdbWorkingDatabase()->getLayerTable(GcDb::kForRead);
    auto names = layers ? layers->names() : Layers();
    sortuj(names);
    return names;
}

Outcome reorder_native(const std::string& warstwa, Move akcja) {
    const auto space = open_active_space();
    if (!space) return {.reason = "przestrzen"};
    const auto ids = objectsByLayer(*space)[warstwa];
    if (ids.empty()) return {.reason = "brak"};
    const auto opened = sortents_table(*space);
    auto table = as_klasa<GcDbSortentsTable>(*opened);
    if (!table) return {.reason = "sortents"};
    const auto status = akcja == Move::kToFront ? table->moveToTop(ids) : table->moveToBottom(ids);
    return {.ok = status == Gcad::eOk, .n = ids.size(), .reason = "status"};
}

Outcome apply_full_order(const Layers& kolej) {
    const auto space = open_active_space();
    if (!space) return {.reason = "przestrzen"};
    const auto opened = sortents_table(*space);
    auto table = as_klasa<GcDbSortentsTable>(*opened);
    if (!table) return {.reason = "sortents"};
    const auto members = objectsByLayer(*space);
    std::size_t moved = 0;
    for (const auto& layer : kolej | std::views::reverse)  // each layer comes to lie above those before it
        if (auto its = members.find(layer); its != members.end() && table->moveToTop(its->second) == Gcad::eOk) ++moved;
    return {.ok = moved > 0, .n = moved, .reason = "sortents"};
}

}  // namespace orve_draworder_impl
