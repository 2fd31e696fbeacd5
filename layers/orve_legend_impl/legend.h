#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "host/database.h"
#include "orve_legend_core.h"

// A legend of the drawing's layers: lines and texts, or one native table. All its pieces carry what is needed to draw
// it again.
namespace orve_legend_impl {

using orve_legend_core::Layer;
using Layers = std::vector<Layer>;
using Pieces = std::vector<host::GcDbObjectId>;

inline constexpr std::string_view kModule = "ORVE_LEGW";  // in the log
inline constexpr std::string_view TYP_XD = "LEGW";        // the type of its records

struct Legend {
    std::string ident = {};
    host::GcGePoint2d pt = {};  // its upper left corner, below the title
    double th = 2.5;            // text height
    bool tylko_uzyte = false;   // not all layers, but those in use
    std::string klucz = "nazwa";
    bool natywna = false;
};
// As text: "FE8BE07B;100.000000;200.000000;2.500000;1;nazwa;0". Drawings are full of such texts, so their form never
// changes.
std::string params_pack(const Legend&);
std::optional<Legend> params_unpack(std::string_view s);

Layers zbierz_warstwy(bool tylko_uzyte);

host::Open<host::GcDbBlockTableRecord> modelSpace();  // to draw into; throws when the drawing is locked

// These draw the layers in their order.
Pieces rysuj_legende(const Legend&, const Layers&);
Pieces rysuj_legende_natywna(const Legend&, const Layers&);  // none when the drawing refuses the table

// Sorts the layers, draws the legend and records it on each piece; how many pieces have their record.
int wstaw_legende(const Legend&, const Layers&);

void refresh();  // draws all legends of the drawing anew, with the layers as they are now

// The scale at which six patterns of the layer's linetype fill a sample.
double patternScale(const Layer& w, double dlugosc, double withoutPattern);
std::string nazwa_blok_probki(std::string_view nazwa_warstwy, std::string_view rodzaj);

}  // namespace orve_legend_impl
