#pragma once

#include <compare>
#include <cstddef>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

// Which anonymous blocks have the same shape, and how they can be called. Each definition gets a fingerprint: the
// number of its entities, the size of the frame round them and the sum of their diagonals, rounded to a few digits.
// Those with equal fingerprints make a group, and each group gets a name. No drawing is involved.
namespace orve_anonblock_core {

// "*U12". Pictures of dimensions ("*D1") and other blocks that the drawing program makes for itself are none.
bool czy_anonim(std::string_view nazwa);

struct Definition {
    std::vector<std::optional<double>> encje;  // the diagonals of its entities; none for one that cannot be measured
    struct Size {
        std::optional<double> dx = {}, dy = {};
    } bbox = {};  // of the frame round all of them
};

// Equal for definitions of the same shape and size, whatever noise their coordinates have picked up on the way. Some
// that differ have an equal one, too: a shape and its mirror image, or two labels.
struct Fingerprint {
    std::size_t ile = 0;
    std::optional<double> dx = {}, dy = {};
    double diagonals = 0;  // their sum
    auto operator<=>(const Fingerprint&) const = default;
};
Fingerprint odcisk(const Definition& definicja);

struct Group {
    Fingerprint odcisk;
    std::vector<std::string> nazwy;  // sorted
};
std::vector<Group> pogrupuj(const std::map<std::string, Definition>& definicje);  // of the anonymous ones
void sortByCount(std::vector<Group>& grupy);                                      // those of many names first

inline constexpr std::string_view RDZEN_DOMYSLNY = "SYMBOL";

// What a person typed as the first part of block names: "oprawa awaryjna" -> "OPRAWA_AWARYJNA". The default when
// nothing is left of it.
std::string oczysc_rdzen(std::string_view tekst, std::string_view domyslny = RDZEN_DOMYSLNY);
// "SYMBOL_01", or the first free name after it. Letter case counts.
std::string nazwa_dla_grupy(std::size_t i, const std::set<std::string>& uzyte, std::string_view rdzen = RDZEN_DOMYSLNY);

std::pair<std::size_t, std::size_t> liczby(const std::vector<Group>& grupy);  // definitions and shapes

}  // namespace orve_anonblock_core
