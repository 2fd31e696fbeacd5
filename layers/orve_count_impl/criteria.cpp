#include "criteria.h"

#include <algorithm>

#include "orve_texts.h"

namespace orve_count_impl {

using orve_texts::T;

namespace {

struct Type {
    std::string_view dxf, klucz, nazwa;
};
constexpr std::array<Type, 27> TYPY{{
    {"LINE", "Linia", "pola.typ_linia"},
    {"LWPOLYLINE", "Polilinia", "pola.typ_polilinia"},
    {"POLYLINE", "Polilinia", "pola.typ_polilinia"},
    {"CIRCLE", "Okrag", "pola.typ_okrag"},
    {"ARC", "Luk", "pola.typ_luk"},
    {"ELLIPSE", "Elipsa", "pola.typ_elipsa"},
    {"SPLINE", "Splajn", "pola.typ_splajn"},
    {"POINT", "Punkt", "zlicz.typ_punkt"},
    {"TEXT", "Tekst", "zlicz.typ_tekst"},
    {"MTEXT", "Tekst wielowierszowy", "zlicz.typ_mtekst"},
    {"INSERT", "Blok", "zlicz.typ_blok"},
    {"HATCH", "Kreskowanie", "pola.typ_kreskowanie"},
    {"DIMENSION", "Wymiar", "zlicz.typ_wymiar"},
    {"SOLID", "Bryla 2D", "zlicz.typ_solid"},
    {"3DFACE", "Powierzchnia 3D", "zlicz.typ_3dface"},
    {"3DSOLID", "Bryla 3D", "zlicz.typ_3dsolid"},
    {"REGION", "Region", "pola.typ_region"},
    {"LEADER", "Odnosnik", "zlicz.typ_leader"},
    {"MLEADER", "Odnosnik wielokr.", "zlicz.typ_mleader"},
    {"MULTILEADER", "Odnosnik wielokr.", "zlicz.typ_mleader"},  // so files call it
    {"MLINE", "Multilinia", "zlicz.typ_mline"},
    {"XLINE", "Prosta", "zlicz.typ_xline"},
    {"RAY", "Poluprosta", "zlicz.typ_ray"},
    {"ATTDEF", "Def. atrybutu", "zlicz.typ_attdef"},
    {"WIPEOUT", "Przeslona", "zlicz.typ_wipeout"},
    {"IMAGE", "Obraz", "zlicz.typ_image"},
    {"ACAD_TABLE", "Tabela", "zlicz.typ_table"},
}};

}  // namespace

std::string_view etykieta(std::string_view tryb) {
    const auto* found = std::ranges::find(TRYBY, tryb, &Criterion::tryb);
    return T(found == TRYBY.end() ? "zlicz.etyk_fallback" : found->etykieta);
}

std::string_view typ_pl(std::string_view dxftyp) {
    const auto* found = std::ranges::find(TYPY, dxftyp, &Type::dxf);
    return found == TYPY.end() ? dxftyp : found->klucz;
}

std::string_view typ_out(std::string_view k) {
    const auto* found = std::ranges::find(TYPY, k, &Type::klucz);
    return found == TYPY.end() ? k : T(found->nazwa);
}

}  // namespace orve_count_impl
