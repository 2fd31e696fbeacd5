#include "area.h"

#include <algorithm>
#include <set>

#include "host/database.h"
#include "orve_cad_core.h"
#include "orve_downcast_core.h"

namespace orve_count_impl {

using namespace host;

namespace {

constexpr std::string_view WARSTWA = "Defpoints";  // by its name alone, the program never plots it

// The drawing itself tells which letters are taken. After Z, the letters begin again.
std::string nastepna_litera_obszaru(const GcDbBlockTableRecord& space) {
    std::set<std::string> uzyte;
    for (const auto& entity : space.entities())
        if (entity->layer() == WARSTWA)
            if (const auto text = orve_downcast_core::as_text(*entity)) uzyte.insert(text->textString());
    for (char litera = 'A'; litera <= 'Z'; ++litera)
        if (!uzyte.contains(std::string(1, litera))) return std::string(1, litera);
    return "A";
}

}  // namespace

std::optional<std::string> rysuj_obwiednie(const Handles& uchwyty, double h) {
    const auto ramka = orve_cad_core::ramka_obiektow(stillThere(uchwyty));
    const auto space = orve_cad_core::otworz_model_space();
    if (!ramka || !space) return {};
    const bool layout = space->objectId() != gcdbWorkingDatabase()->currentSpaceId();  // has coordinates of its own
    if (layout || !orve_cad_core::zapewnij_warstwe(WARSTWA)) return {};

    const auto litera = nastepna_litera_obszaru(*space);
    const double marg = std::max(ramka->maxx - ramka->minx, ramka->maxy - ramka->miny) * 0.03 + 2 * h;
    const orve_cad_core::Area round{ramka->minx - marg, ramka->miny - marg, ramka->maxx + marg, ramka->maxy + marg};
    const auto frame = orve_cad_core::closedPolyline(orve_cad_core::cornersOf(round));
    frame->setLayer(WARSTWA);
    if (!space->appendGcDbEntity(*frame)) return {};

    const double lit_h = std::max(std::min(round.maxx - round.minx, round.maxy - round.miny) * 0.1, h * 1.6);
    const auto letter = orve_cad_core::addText(*space, {round.minx, round.maxy + 0.4 * lit_h, 0}, litera,
                                               {.height = lit_h, .layer = WARSTWA});
    return letter ? std::optional(litera) : std::nullopt;
}

}  // namespace orve_count_impl
