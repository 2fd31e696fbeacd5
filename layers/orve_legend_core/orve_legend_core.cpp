#include "orve_legend_core.h"

#include <algorithm>
#include <tuple>

#include "support/format.h"
#include "support/text.h"

namespace orve_legend_core {

using support::fill;

namespace {

bool isIndex(int colour) { return colour >= 1 && colour <= 255; }

// Layers stand in the order of these; the last member is always the name.
using Rank = std::tuple<bool, int, std::string>;
Rank rankOf(const Layer& w, std::string_view klucz) {
    auto nazwa = support::lower(w.nazwa);
    const auto& kolor = w.kolor;
    if (klucz == "szer") return {w.lw < 0, std::max(w.lw, 0), nazwa};
    if (klucz != "kolor") return {w.nazwa != "0", 0, nazwa};
    if (!kolor.isByColor() && isIndex(kolor.colorIndex())) return {false, kolor.colorIndex(), nazwa};
    return {true, kolor.red() << 16 | kolor.green() << 8 | kolor.blue(), nazwa};
}

}  // namespace

std::string lw_mm(int lw) {
    if (lw == -1) return "wg warstwy";
    if (lw == -2) return "wg bloku";
    return lw < 0 ? "domyslna" : fill("%.2f mm", lw / 100.0);
}

std::string_view druk_txt(bool plot) { return plot ? "Tak" : "Nie"; }

std::string kolor_txt(std::optional<int> aci, std::optional<std::array<int, 3>> rgb) {
    if (aci && isIndex(*aci)) return fill("ACI %d", *aci);
    return rgb ? fill("RGB %d,%d,%d", (*rgb)[0], (*rgb)[1], (*rgb)[2]) : "?";
}

std::string kolor_rysunek(const Layer& w) {
    const auto& kolor = w.kolor;
    if (kolor.isByColor()) return fill("%d,%d,%d", kolor.red(), kolor.green(), kolor.blue());
    return isIndex(kolor.colorIndex()) ? std::to_string(kolor.colorIndex()) : "-";
}

std::string wartosc_txt(std::string_view klucz, const Layer& w) {
    if (klucz == "nazwa") return w.nazwa;
    if (klucz == "kolorv") return kolor_rysunek(w);
    if (klucz == "szer") return lw_mm(w.lw);
    if (klucz == "druk") return std::string(druk_txt(w.plot));
    if (klucz == "opis") return std::string(support::cut(w.opis, OPIS_MAX));
    return {};
}

Layout uklad_kolumn(const std::vector<Layer>& warstwy, double th, const Widths& widths) {
    const double pad = widths.pad_th * th, gap = widths.gap_th * th;
    Layout layout;
    double x = 0;
    for (const auto& type : KOLUMNY_DEF) {
        double w = PROBKA_LINII_TH * th;
        if (type.typ != Kind::kLine) {
            double longest = widths.dlugosc(widths.tlumacz(type.naglowek));
            for (const auto& warstwa : warstwy)
                longest = std::max(longest, widths.dlugosc(wartosc_txt(type.klucz, warstwa)));
            w = longest * widths.char_w * th + 2 * pad;
        }
        layout.kolumny.push_back({type, x, w});
        layout.szer = x + w;
        x += w + gap;
    }
    return layout;
}

std::vector<Layer> sortuj_warstwy(std::vector<Layer> warstwy, std::string_view klucz) {
    std::ranges::stable_sort(warstwy, {}, [&](auto& w) { return rankOf(w, klucz); });
    return warstwy;
}

}  // namespace orve_legend_core
