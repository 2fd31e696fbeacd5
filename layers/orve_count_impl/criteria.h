#pragma once

#include <array>
#include <string_view>

// What objects are counted by.
namespace orve_count_impl {

inline constexpr std::string_view kModule = "ORVE_ZLICZ";  // in the log

// The words stand in the recipes of drawn tables; the rest are keys of texts.
struct Criterion {
    std::string_view tryb, etykieta, word, option;
};
inline constexpr std::array<Criterion, 3> TRYBY{{
    {"warstwa", "zlicz.etyk_warstwa", "zlicz.kw_warstwa", "zlicz.gui_kr_warstwa"},
    {"blok", "zlicz.etyk_blok", "zlicz.kw_blok", "zlicz.gui_kr_blok"},
    {"typ", "zlicz.etyk_typ", "zlicz.kw_typ", "zlicz.gui_kr_typ"},
}};
std::string_view etykieta(std::string_view tryb);  // heads the column of what was counted

// The name under which objects of a type of the drawing file are counted, the same in every market: "LINE" -> "Linia".
// A type without one is counted under its own.
std::string_view typ_pl(std::string_view dxftyp);
std::string_view typ_out(std::string_view k);  // how the active market calls it: "Linia" -> "Linie"

}  // namespace orve_count_impl
