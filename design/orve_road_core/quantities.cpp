#include <algorithm>
#include <cmath>

#include "classes.h"
#include "support/format.h"

namespace orve_road_core {

using support::fill;

double pole_ziemne(Points punkty, Earthwork kierunek, double H) {
    const double ground = kierunek == Earthwork::kEmbankment ? -H : H;
    double area = 0;
    for (std::size_t i = 1; i < punkty.size(); ++i) {
        const auto a = punkty[i - 1], b = punkty[i];
        area += ((a.y - ground) + (b.y - ground)) / 2 * (b.x - a.x);
    }
    return std::abs(area);
}

std::vector<QuantityItem> pozycje_przedmiaru(std::string_view klasa, int pasy, const QuantityScope& scope) {
    const double length = std::max(scope.dlugosc, 0.0), width = szer_jezdni(klasa, pasy, scope.trudne);
    std::vector<QuantityItem> items;
    for (const auto& [name, thickness] : layersOr(scope.warstwy)) {
        const double volume = width * thickness;
        items.push_back({fill("Nawierzchnia: %s (gr. %.0f cm)", name, thickness * 100), "m3", volume, volume * length});
    }
    if (!scope.punkty.empty()) {
        const double volume = pole_ziemne(scope.punkty, scope.kierunek, scope.H);
        const auto* const kind = scope.kierunek == Earthwork::kEmbankment ? "nasyp" : "wykop";
        items.push_back({fill("Roboty ziemne — %s", kind), "m3", volume, volume * length});
    }
    if (const auto& culvert = scope.przepust) {
        if (culvert->dlugosc_przep != 0)
            items.push_back({fill("Przepust %s — dlugosc", culvert->typ), "m", {}, culvert->dlugosc_przep});
        items.push_back({fill("Przepust %s (swiatlo %.2f m2)", culvert->typ, culvert->pole_swiatla), "szt", {}, 1.0});
    }
    return items;
}

double przedmiar_suma(std::span<const QuantityItem> pozycje, std::string_view jm) {
    double sum = 0;
    for (const auto& item : pozycje)
        if (item.jm == jm) sum += item.ilosc;
    return sum;
}

}  // namespace orve_road_core
