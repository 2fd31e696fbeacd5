#pragma once

#include <array>
#include <string>
#include <utility>
#include <variant>

#include "support/selftest.h"
#include "tables.h"

// Room acoustics of a market: how much its finishes absorb, and what its norm demands of a room.
namespace orve_data {

inline constexpr std::array PASMA_HZ = {125, 250, 500, 1000, 2000, 4000};

struct Absorber {
    std::string_view name;
    std::array<double, PASMA_HZ.size()> bands;
};

// What is limited: the reverberation time, that and speech transmission, or the absorption by floor area.
enum class Measure { T, T_STI, AS };
inline constexpr std::pair<int, int> PASMA_OCENA[] = {{1, 5}, {1, 5}, {2, 4}};  // where in PASMA_HZ each is judged

struct ByVolume {
    double limit;         // of a small room, in m³
    double small, large;  // in s
};
struct Formula {
    double (*target)(double V);  // in s, for so many m³
    std::string_view name;
};
struct RoomType {
    std::string_view name;
    Measure rodzaj;
    std::variant<double, ByVolume, Formula> target;
    std::optional<double> STI;  // least speech transmission index
    std::string_view zrodlo;    // the source; a coloured circle in it marks a value that is not final
};

// What a room has to meet.
struct Requirement {
    Measure rodzaj;
    std::pair<int, int> pasma;
    std::string_view zrodlo;
    std::optional<double> STI;
    double cel;  // at most so many seconds, or at least so much absorption by floor area
    std::string cel_opis;
    std::string_view jednostka;
};

struct AcousticsData {
    std::span<const Absorber> MATERIALY;  // absorption coefficients
    std::span<const Absorber> OBIEKTY;    // m² by the piece
    std::span<const RoomType> PROGI;

    std::vector<std::string_view> typy_pomieszczen() const { return column(PROGI, &RoomType::name); }
    std::optional<Requirement> prog_dla(std::string_view typ, double V) const;  // V in m³; nothing for an unknown type
};

extern const AcousticsData acoustics_PL, acoustics_DE;  // RO has none

// How a market words its checks, and the cases that it adds. The log names the passed checks as well.
struct AcousticsTexts {
    std::string_view material, object, room;
};
struct AcousticsCase {
    std::string_view name;
    bool holds;
};
support::SelfTest selftest(const AcousticsData&, const AcousticsTexts&, std::span<const AcousticsCase>);

}  // namespace orve_data
