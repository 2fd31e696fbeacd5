#include <algorithm>
#include <cmath>

#include "classes.h"
#include "support/format.h"

namespace orve_road_core {

using support::fill;

double pole_ziemne(Punkty punkty, Kierunek kierunek, double H) {
    const double ground = kierunek == Kierunek::nasyp ? -H : H;
    double area = 0;
    for (std::size_t i = 1; i < punkty.size(); ++i) {
        const auto a = punkty[i - 1], b = punkty[i];
        area += ((a.y - ground) + (b.y - ground)) / 2 * (b.x - a.x);
    }
    return std::abs(area);
}

std::vector<Pozycja> pozycje_przedmiaru(std::string_view klasa, int pasy, const Zakres& zakres) {
    const double length = std::max(zakres.dlugosc, 0.0), width = szer_jezdni(klasa, pasy, zakres.trudne);
    std::vector<Pozycja> items;
    for (const auto& [name, thickness] : layersOr(zakres.warstwy)) {
        const double volume = width * thickness;
        items.push_back({fill("Nawierzchnia: %s (gr. %.0f cm)", name, thickness * 100), "m3", volume, volume * length});
    }
    if (!zakres.punkty.empty()) {
        const double volume = pole_ziemne(zakres.punkty, zakres.kierunek, zakres.H);
        const auto* const kind = zakres.kierunek == Kierunek::nasyp ? "nasyp" : "wykop";
        items.push_back({fill("Roboty ziemne — %s", kind), "m3", volume, volume * length});
    }
    if (const auto& culvert = zakres.przepust) {
        if (culvert->dlugosc_przep != 0)
            items.push_back({fill("Przepust %s — dlugosc", culvert->typ), "m", {}, culvert->dlugosc_przep});
        items.push_back({fill("Przepust %s (swiatlo %.2f m2)", culvert->typ, culvert->pole_swiatla), "szt", {}, 1.0});
    }
    return items;
}

double przedmiar_suma(std::span<const Pozycja> pozycje, std::string_view jm) {
    double sum = 0;
    for (const auto& item : pozycje)
        if (item.jm == jm) sum += item.ilosc;
    return sum;
}

}  // namespace orve_road_core
