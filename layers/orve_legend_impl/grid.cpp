#include <algorithm>

#include "legend.h"
#include "orve_cad_core.h"
#include "orve_table_core.h"
#include "orve_texts.h"
#include "support/error.h"
#include "support/format.h"
#include "support/text.h"

namespace orve_legend_impl {

using namespace host;
using orve_legend_core::Kind;
using orve_texts::T;

namespace {

// Draws into model space. What is given no layer lies on layer 0.
struct Pen {
    Open<GcDbBlockTableRecord> space = modelSpace();
    Pieces drawn = {};

    void text(GcGePoint2d at, std::string_view text, double height, std::string_view layer = "0") {
        keep(orve_cad_core::addText(*space, {at.x, at.y, 0}, text, {.height = height, .layer = layer}));
    }
    void line(GcGePoint2d from, GcGePoint2d to, std::string_view layer = "0", double ltscale = 1) {
        const auto line = orve_cad_core::ent_z_op(orve_cad_core::Poly{{from, to}});
        line->setLayer(layer);
        line->setLinetypeScale(ltscale);
        keep(space->appendGcDbEntity(*line));
    }
    void keep(const Result<GcDbObjectId>& added) {
        if (added) drawn.push_back(added.value);
    }
};

// The colour and the sample lie on the layer itself: they change with that layer.
void drawCell(Pen& pen, GcGePoint2d at, double th, const orve_legend_core::Column& column, const Layer& w) {
    if (column.typ == Kind::kLine) {
        const double y = at.y + 0.45 * th, length = 9.5 * th;
        return pen.line({at.x, y}, {at.x + length, y}, w.nazwa, patternScale(w, length, 0.5 * th));
    }
    const auto text = orve_legend_core::wartosc_txt(column.klucz, w);
    if (!text.empty()) pen.text(at, text, th, column.typ == Kind::kColour ? w.nazwa : "0");
}

// In characters. The margin behind a text has room for a few capitals; more of them need a wider column.
double roomFor(std::string_view text) {
    return std::max(static_cast<double>(support::length(text)), orve_table_core::wcell(text) - 1.5);
}

}  // namespace

Open<GcDbBlockTableRecord> modelSpace() {
    auto space = orve_cad_core::otworz_model_space();
    if (!space) throw support::RuntimeError("model space cannot be opened");
    return space;
}

Pieces rysuj_legende(const Legend& legend, const Layers& warstwy) {
    const double th = legend.th, rowh = 1.9 * th, pad = 1.2 * th, left = legend.pt.x;
    const auto heading = [](auto klucz) { return T(klucz); };
    const auto layout = orve_legend_core::uklad_kolumn(
        warstwy, th, {.pad_th = 1.2, .gap_th = 0, .dlugosc = roomFor, .tlumacz = heading});
    const double right = left + layout.szer;
    const auto top = [&](std::size_t row) { return legend.pt.y - static_cast<double>(row) * rowh; };
    const auto baseline = [&](std::size_t row) { return top(row + 1) + (rowh - th) / 2; };
    const auto rows = warstwy.size() + 1;  // the first one holds the headings

    Pen pen;
    pen.text({left, top(0) + 0.9 * th}, support::fill(T("legw.legenda_tytul"), warstwy.size()), 1.3 * th);
    for (const auto& column : layout.kolumny) pen.text({left + column.x + pad, baseline(0)}, T(column.naglowek), th);
    for (std::size_t row = 1; row < rows; ++row)
        for (const auto& column : layout.kolumny)
            drawCell(pen, {left + column.x + pad, baseline(row)}, th, column, warstwy[row - 1]);

    for (std::size_t row = 0; row <= rows; ++row) pen.line({left, top(row)}, {right, top(row)});
    for (const auto& column : layout.kolumny) pen.line({left + column.x, top(0)}, {left + column.x, top(rows)});
    pen.line({right, top(0)}, {right, top(rows)});
    return std::move(pen.drawn);
}

}  // namespace orve_legend_impl
