#include <algorithm>
#include <cmath>
#include <set>
#include <unordered_map>

#include "host/commandline.h"
#include "host/commands.h"
#include "orve_boot.h"
#include "orve_cad_core.h"
#include "support/number.h"

namespace orve_cad_core {

using namespace host;

namespace {

Result<Open<GcDbEntity>> open(gds_name en) {
    auto id = gcdbGetObjectId(en);
    if (!id) return id.status;
    return gcdbOpenGcDbEntity(*id, GcDb::kForRead);
}

}  // namespace

std::optional<std::string> handle_z_en(gds_name en) {
    auto handle = hostPresent() ? textIn(gcdbEntGet(en), 5) : "";
    return handle.empty() ? std::nullopt : std::optional(handle);
}

int podswietl(Names enames) { return hostPresent() ? gcedSSSetFirst(enames) : 0; }

int podswietl_wprost(Names enames, bool wlacz) {
    if (!hostPresent()) return 0;
    auto redrawn = [&](gds_name en) { return gcedRedraw(en, wlacz ? 3 : 4) == RTNORM; };
    return static_cast<int>(std::ranges::count_if(enames, redrawn));
}

std::vector<BlockUse> wstawienia_blokow(bool pomijaj_anonimy) {
    std::vector<BlockUse> uses;
    if (!hostPresent()) return uses;
    std::unordered_map<std::string, std::size_t> places;
    for (auto en : gcedSSGet("_X").value) {
        auto groups = gcdbEntGet(en);
        if (textIn(groups, 0) != "INSERT") continue;
        auto name = textIn(groups, 2);
        if (pomijaj_anonimy && name.starts_with('*')) continue;
        auto [place, isNew] = places.try_emplace(name, uses.size());
        if (isNew) uses.push_back({name, {}});
        uses[place->second].references.push_back(en);
    }
    return uses;
}

std::vector<std::string> warstwy_zablokowane(Names enames) {
    if (!hostPresent()) return {};
    std::set<std::string> used;
    for (auto en : enames) used.insert(textIn(gcdbEntGet(en), 8));
    auto layers = gcdbWorkingDatabase()->getLayerTable(GcDb::kForRead);
    if (!layers) return {};
    std::erase_if(used, [&](auto& name) {
        auto layer = layers->getAt(name, GcDb::kForRead);
        return !layer || !layer->isLocked();
    });
    return {used.begin(), used.end()};
}

std::optional<Area> ramka_obiektow(Names enames) {
    if (!hostPresent()) return {};
    auto space = gcdbWorkingDatabase()->currentSpaceId();
    GcDbExtents all;
    for (auto en : enames) {
        auto entity = open(en);
        if (!entity || entity->blockId() != space) continue;  // a layout has coordinates of its own
        auto box = entity->getGeomExtents();
        if (!box) continue;
        all.addPoint(box->minPoint());
        all.addPoint(box->maxPoint());
    }
    auto low = all.minPoint(), high = all.maxPoint();
    return low.x > high.x ? std::nullopt : std::optional(Area{low.x, low.y, high.x, high.y});
}

std::array<GcGePoint2d, 4> cornersOf(const Area& area) {
    return {{{area.minx, area.miny}, {area.maxx, area.miny}, {area.maxx, area.maxy}, {area.minx, area.maxy}}};
}

std::optional<Area> zasieg_rysunku() {
    if (!hostPresent()) return {};
    auto low = gcdbWorkingDatabase()->extmin(), high = gcdbWorkingDatabase()->extmax();
    return Area{low.x, low.y, high.x, high.y};
}

bool pokaz_obszar(const Area& ramka, double zapas) {
    double margin = std::max(ramka.maxx - ramka.minx, ramka.maxy - ramka.miny) * zapas + 1;
    std::string typed = "_.ZOOM\n_W\n";
    for (auto [x, y] :
         {GcGePoint2d{ramka.minx - margin, ramka.miny - margin}, {ramka.maxx + margin, ramka.maxy + margin}}) {
        if (!std::isfinite(x) || !std::isfinite(y)) return false;
        typed += support::fixed(x, 4) + "," + support::fixed(y, 4) + "\n";
    }
    if (hostPresent() && sendStringToExecute(typed)) return true;
    orve_boot::slad("orve_cad_core", "kolejka komend nie przyjela zoomu");
    return false;
}

int pokaz_obiekty(Names enames, double zapas) {
    int selected = podswietl(enames);
    if (auto ramka = ramka_obiektow(enames)) pokaz_obszar(*ramka, zapas);
    return selected;
}

}  // namespace orve_cad_core
