#pragma once

#include <array>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "host/values.h"
#include "support/text.h"

// What a legend of layers says about each of them, in which order, and how wide its columns are. No drawing is
// involved.
namespace orve_legend_core {

struct Layer {
    std::string nazwa;
    host::GcCmColor kolor = {};  // an indexed or a true colour; anything else is unknown
    int lw = -3;                 // hundredths of a millimetre; below zero, one of the host's special lineweights
    bool plot = true;
    std::string opis = {};
    double patternLength = 0;  // the length of its linetype's pattern, 0 for a continuous line
    std::string h = {};        // its handle
};

enum class Kind { kText, kColour, kLine };  // what the cells of a column show: texts, the colour, a sample of the line
struct ColumnType {
    std::string_view klucz, naglowek;  // its heading is a key of the catalogue
    Kind typ;
};
inline constexpr std::array<ColumnType, 6> KOLUMNY_DEF{{{"nazwa", "legenda.hdr_warstwa", Kind::kText},
                                                        {"kolorv", "legenda.hdr_kolor", Kind::kColour},
                                                        {"linia", "legenda.hdr_typ_linii", Kind::kLine},
                                                        {"szer", "legenda.hdr_szer", Kind::kText},
                                                        {"druk", "legenda.hdr_druk", Kind::kText},
                                                        {"opis", "legenda.hdr_opis", Kind::kText}}};

inline constexpr std::size_t OPIS_MAX = 80;  // characters of a description; the rest is left out

std::string lw_mm(int lw);  // "0.25 mm", "wg warstwy"
std::string_view druk_txt(bool plot);
std::string kolor_txt(std::optional<int> aci, std::optional<std::array<int, 3>> rgb = {});  // "ACI 3", "RGB 10,20,30"
std::string kolor_rysunek(const Layer& w);                                                  // "3", "10,20,30"
std::string wartosc_txt(std::string_view klucz, const Layer& w);  // the cell of a column; samples of lines have no text

// Lengths are in drawing units, those of the options in text heights.
inline constexpr double CHAR_W = 0.72, PROBKA_LINII_TH = 11;
struct Widths {
    double char_w = CHAR_W;
    double pad_th = 1.2;  // on both sides of a text
    double gap_th = 1;    // between two columns
    // How many characters wide a text is drawn.
    std::function<double(std::string_view)> dlugosc = support::length;
    // Gives the heading of a key.
    std::function<std::string_view(std::string_view)> tlumacz = std::identity();
};
struct Column : ColumnType {
    double x, w;  // from the left edge of the legend
};
struct Layout {
    std::vector<Column> kolumny = {};
    double szer = 0;  // of them all
};
Layout uklad_kolumn(const std::vector<Layer>& warstwy, double th, const Widths& = {});  // no text is cut

// By "nazwa", with layer 0 first; by "szer", the special lineweights last; by "kolor", indexed colours first.
std::vector<Layer> sortuj_warstwy(std::vector<Layer> warstwy, std::string_view klucz = "nazwa");

}  // namespace orve_legend_core
