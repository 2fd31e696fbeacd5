#pragma once

#include <array>
#include <optional>
#include <span>

#include "acoustics_data.h"

// How long a sound lingers in a room, by octave bands: the absorption of the surfaces, the furniture and the air is
// summed up, and the time follows from the sum and the volume by Sabine's formula or, in a strongly damped room, by
// Eyring's. Volumes are in m³, surfaces and absorption in m², times in s.
namespace orve_acoustics_core {

using orve_data::PASMA_HZ;
using Bands = std::array<double, PASMA_HZ.size()>;                 // a value for each band
using Times = std::array<std::optional<double>, PASMA_HZ.size()>;  // nothing where no formula holds

struct Surface {
    double S;
    Bands alfy;  // the share of the sound that it absorbs
};

// How much the air takes from the sound on every metre, at 20 °C and 50 % humidity.
inline constexpr Bands M_POWIETRZE_20C_50RH = {0.0001, 0.0002, 0.0005, 0.0011, 0.0027, 0.0082};

enum class Method {
    automatic,  // Eyring when more than a fifth of the sound is absorbed in any band, else Sabine
    sabine,
    eyring
};

struct Options {
    Method metoda = Method::automatic;
    Bands chlonnosc_dodatkowa = {};  // of people and furniture; Eyring's formula leaves it out
    bool uwzglednij_powietrze = true;
};
struct Reverberation {
    Times rt;
    Method metoda;  // the one that was used
    double V, S_total;
    Bands A;  // of the surfaces alone
    Bands alfa_sred;
    std::optional<Bands> powietrze;  // absorption by the air, where it counts
};
Reverberation rt60(double V, std::span<const Surface> powierzchnie, const Options& options = {});

// Its steps.
struct MeanAbsorption {
    Bands mean;
    double S_total;
};
Bands chlonnosc_pasma(std::span<const Surface> powierzchnie);
MeanAbsorption alfa_srednie(std::span<const Surface> powierzchnie);  // all zero for a room without surfaces
Bands chlonnosc_powietrza(double V, const Bands& m_pasma = M_POWIETRZE_20C_50RH);
Times rt60_sabine(double V, const Bands& A_pasma, const Bands& chlonnosc_dodatkowa = {});
Times rt60_eyring(double V, double S_total, const Bands& alfa_sred_pasma, const Bands& powietrze = {});

}  // namespace orve_acoustics_core
