#pragma once

#include <array>
#include <optional>
#include <span>

#include "acoustics_data.h"

// How long a sound lingers in a room, by octave bands. Volumes are in m³, surfaces and absorption in m², times in s.
namespace orve_acoustics_core {

using orve_data::PASMA_HZ;
using Pasma = std::array<double, PASMA_HZ.size()>;                 // a value for each band
using Czasy = std::array<std::optional<double>, PASMA_HZ.size()>;  // nothing where no formula holds

struct Powierzchnia {
    double S;
    Pasma alfy;  // the share of the sound that it absorbs
};

// How much the air takes from the sound on every metre, at 20 °C and 50 % humidity.
inline constexpr Pasma M_POWIETRZE_20C_50RH = {0.0001, 0.0002, 0.0005, 0.0011, 0.0027, 0.0082};

enum class Metoda {
    automatic,  // Eyring when more than a fifth of the sound is absorbed in any band, else Sabine
    sabine,
    eyring
};

struct Opcje {
    Metoda metoda = Metoda::automatic;
    Pasma chlonnosc_dodatkowa = {};  // of people and furniture; Eyring's formula leaves it out
    bool uwzglednij_powietrze = true;
};
struct Poglos {
    Czasy rt;
    Metoda metoda;  // the one that was used
    double V, S_total;
    Pasma A;  // of the surfaces alone
    Pasma alfa_sred;
    std::optional<Pasma> powietrze;  // absorption by the air, where it counts
};
Poglos rt60(double V, std::span<const Powierzchnia> powierzchnie, const Opcje& opcje = {});

// Its steps.
struct Srednie {
    Pasma alfa;
    double S_total;
};
Pasma chlonnosc_pasma(std::span<const Powierzchnia> powierzchnie);
Srednie alfa_srednie(std::span<const Powierzchnia> powierzchnie);  // all zero for a room without surfaces
Pasma chlonnosc_powietrza(double V, const Pasma& m_pasma = M_POWIETRZE_20C_50RH);
Czasy rt60_sabine(double V, const Pasma& A_pasma, const Pasma& chlonnosc_dodatkowa = {});
Czasy rt60_eyring(double V, double S_total, const Pasma& alfa_sred_pasma, const Pasma& powietrze = {});

}  // namespace orve_acoustics_core
