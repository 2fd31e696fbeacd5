#include "orve_anonblock_core.h"

#include <algorithm>
#include <cmath>
#include <tuple>

#include "support/format.h"
#include "support/text.h"

namespace orve_anonblock_core {

namespace {

constexpr int CYFRY_ZNACZACE = 4;
constexpr std::string_view ZNAKI_ZAKAZANE = "<>/\\\":;?*|,=`";

double kwant(double x) {
    if (!std::isnormal(x)) return 0;
    const double step = std::pow(10.0, std::floor(std::log10(std::abs(x))) - (CYFRY_ZNACZACE - 1));
    return std::nearbyint(x / step) * step;
}
std::optional<double> kwant(std::optional<double> x) { return x ? std::optional(kwant(*x)) : std::nullopt; }

}  // namespace

bool czy_anonim(std::string_view nazwa) { return nazwa.starts_with("*U") || nazwa.starts_with("*u"); }

Odcisk odcisk(const Definicja& definicja) {
    double suma = 0;
    for (const auto& miara : definicja.encje) suma += miara.value_or(0);
    return {definicja.encje.size(), kwant(definicja.bbox.dx), kwant(definicja.bbox.dy), kwant(suma)};
}

std::vector<Grupa> pogrupuj(const std::map<std::string, Definicja>& definicje) {
    std::map<Odcisk, std::vector<std::string>> names;
    for (const auto& [nazwa, definicja] : definicje)
        if (czy_anonim(nazwa)) names[odcisk(definicja)].push_back(nazwa);
    std::vector<Grupa> grupy;
    for (auto& [ksztalt, nazwy] : names) grupy.push_back({ksztalt, std::move(nazwy)});
    uporzadkuj(grupy);
    return grupy;
}

void uporzadkuj(std::vector<Grupa>& grupy) {
    std::ranges::sort(grupy, [](const Grupa& a, const Grupa& b) {
        return std::tuple(b.nazwy.size(), std::string_view(a.nazwy.front())) <
               std::tuple(a.nazwy.size(), std::string_view(b.nazwy.front()));
    });
}

std::string oczysc_rdzen(std::string_view tekst, std::string_view domyslny) {
    auto rdzen = support::upper(tekst);
    for (char& c : rdzen)
        if (c == '_' || ZNAKI_ZAKAZANE.find(c) != ZNAKI_ZAKAZANE.npos) c = ' ';
    rdzen = support::join(support::words(rdzen), "_");
    return rdzen.empty() ? std::string(domyslny) : rdzen;
}

std::string nazwa_dla_grupy(std::size_t i, const std::set<std::string>& uzyte, std::string_view rdzen) {
    for (;; ++i)
        if (auto nazwa = support::fill("%s_%02d", rdzen, i); !uzyte.contains(nazwa)) return nazwa;
}

std::pair<std::size_t, std::size_t> liczby(const std::vector<Grupa>& grupy) {
    std::size_t definitions = 0;
    for (const auto& grupa : grupy) definitions += grupa.nazwy.size();
    return {definitions, grupy.size()};
}

}  // namespace orve_anonblock_core
