/*
 * Groups anonymous block definitions by rounded measures and makes names for the groups.
 * `pogrupuj` filters by name, uses the fingerprint as a map key and hands the groups to
 * `sortByCount`. The naming functions keep no state: the caller passes in the names already taken.
 */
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

// Rounds to CYFRY_ZNACZACE digits: 59.504 has a step of 0.01, so 5950.4 steps become 5950 and the
// result 59.5.
double kwant(double x) {
    // Zero has no logarithm, and NaN would break the order of the map that uses fingerprints as
    // keys.
    if (!std::isnormal(x)) return 0;
    const double step = std::pow(10.0, std::floor(std::log10(std::abs(x))) - (CYFRY_ZNACZACE - 1));
    return std::nearbyint(x / step) * step;
}
std::optional<double> kwant(std::optional<double> x) { return x ? std::optional(kwant(*x)) : std::nullopt; }

}  // namespace

bool czy_anonim(std::string_view nazwa) { return nazwa.starts_with("*U") || nazwa.starts_with("*u"); }

Fingerprint odcisk(const Definition& definicja) {
    double diagonals = 0;
    // An entity without a diagonal adds nothing here but still counts in the number of entities.
    for (const auto& diagonal : definicja.encje) diagonals += diagonal.value_or(0);
    return {definicja.encje.size(), kwant(definicja.bbox.dx), kwant(definicja.bbox.dy), kwant(diagonals)};
}

std::vector<Group> pogrupuj(const std::map<std::string, Definition>& definicje) {
    std::map<Fingerprint, std::vector<std::string>> names;
    // The map yields names in order, so each group's list is sorted without further work.
    for (const auto& [nazwa, definicja] : definicje)
        if (czy_anonim(nazwa)) names[odcisk(definicja)].push_back(nazwa);
    std::vector<Group> grupy;
    for (auto& [fingerprint, nazwy] : names) grupy.push_back({fingerprint, std::move(nazwy)});
    sortByCount(grupy);
    return grupy;
}

void sortByCount(std::vector<Group>& grupy) {
    std::ranges::sort(grupy, [](const Group& a, const Group& b) {
        // Sizes are swapped between the sides to put large groups first, names are not. `front`
        // needs groups that are not empty.
        return std::tuple(b.nazwy.size(), std::string_view(a.nazwy.front())) <
               std::tuple(a.nazwy.size(), std::string_view(b.nazwy.front()));
    });
}

std::string oczysc_rdzen(std::string_view tekst, std::string_view domyslny) {
    auto rdzen = support::upper(tekst);
    // The characters replaced are ASCII, so no byte inside a longer UTF-8 letter matches.
    for (char& c : rdzen)
        if (c == '_' || ZNAKI_ZAKAZANE.find(c) != ZNAKI_ZAKAZANE.npos) c = ' ';
    // Splitting and joining again shrinks runs of gaps to one underscore and drops those at the
    // ends.
    rdzen = support::join(support::words(rdzen), "_");
    return rdzen.empty() ? std::string(domyslny) : rdzen;
}

std::string nazwa_dla_grupy(std::size_t i, const std::set<std::string>& uzyte, std::string_view rdzen) {
    // Two digits are a minimum: 99 is followed by 100.
    for (;; ++i)
        if (auto nazwa = support::fill("%s_%02d", rdzen, i); !uzyte.contains(nazwa)) return nazwa;
}

std::pair<std::size_t, std::size_t> liczby(const std::vector<Group>& grupy) {
    std::size_t definitions = 0;
    for (const auto& group : grupy) definitions += group.nazwy.size();
    return {definitions, grupy.size()};
}

}  // namespace orve_anonblock_core
