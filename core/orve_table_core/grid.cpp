#include <algorithm>

#include "drawing.h"
#include "layout.h"
#include "orve_boot.h"
#include "support/format.h"
#include "support/text.h"

namespace orve_table_core {

using namespace host;

namespace {

// What does not fit ends in dots: single texts do not wrap.
std::string shortened(std::string text, int most) {
    if (most == 0 || support::length(text) <= static_cast<std::size_t>(most)) return text;
    return std::string(support::cut(text, std::max(most - 1, 1))) + "…";
}

}  // namespace

bool rysuj_tabele_siatka(GcGePoint2d corner, const Table& table) {
    const auto u = uklad(table);
    const auto space = orve_cad_core::otworz_model_space();
    if (!space) return false;

    int drawn = 0, refused = 0;
    const auto count = [&](const auto& added) { ++(added.status == Gcad::eOk ? drawn : refused); };
    const auto line = [&](double x1, double y1, double x2, double y2) {
        count(space->appendGcDbEntity(
            *GcDbLine::make({corner.x + x1, corner.y - y1, 0}, {corner.x + x2, corner.y - y2, 0})));
    };

    if (!table.tytul.empty())
        count(orve_cad_core::addText(*space, above(corner, table.h), norm_jedn(table.tytul), {.height = table.h}));
    for (int i = 0; i <= u.n_rows; ++i) line(0, i * u.row_h, u.W, i * u.row_h);
    for (const double x : u.lewe) line(x, 0, x, u.Htab);
    line(u.W, 0, u.W, u.Htab);
    for (int i = 0; i < u.n_rows; ++i) {
        const double baseline = corner.y - (i + 0.5) * u.row_h - 0.5 * table.h;
        for (std::size_t j = 0; j < table.kolumny.size(); ++j)
            count(orve_cad_core::addText(*space, {corner.x + u.lewe[j] + u.inset, baseline},
                                         shortened(cellText(table.kolumny[j][i]), limitOf(table.max_znaki, j)),
                                         {.height = table.h}));
    }
    if (drawn > 0 && refused > 0)
        orve_boot::slad(kModule, "tabela jest niepelna", support::fill("odrzucone obiekty: %d", refused));
    return drawn > 0;
}

}  // namespace orve_table_core
