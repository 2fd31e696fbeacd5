#include "orve_acoustics_core.h"

#include <algorithm>
#include <cmath>

namespace orve_acoustics_core {
namespace {

constexpr double kSabine = 0.161;        // s/m: 24 ln 10 by the speed of sound
constexpr double kStronglyDamped = 0.2;  // above this mean absorption Sabine's times come out too long

Bands sum(const Bands& a, const Bands& b) {
    Bands result;
    std::ranges::transform(a, b, result.begin(), std::plus());
    return result;
}

std::optional<double> time(double V, double absorption) {
    if (!(absorption > 0)) return {};
    return kSabine * V / absorption;
}

}  // namespace

Bands chlonnosc_pasma(std::span<const Surface> powierzchnie) {
    Bands A = {};
    for (const auto& [S, alfy] : powierzchnie)
        for (std::size_t band = 0; band < A.size(); ++band) A[band] += S * alfy[band];
    return A;
}

MeanAbsorption alfa_srednie(std::span<const Surface> powierzchnie) {
    double S_total = 0;
    for (const auto& surface : powierzchnie) S_total += surface.S;
    if (S_total <= 0) return {};
    Bands mean = chlonnosc_pasma(powierzchnie);
    for (double& a : mean) a /= S_total;
    return {mean, S_total};
}

Bands chlonnosc_powietrza(double V, const Bands& m_pasma) {
    Bands A;
    std::ranges::transform(m_pasma, A.begin(), [&](double m) { return 4 * m * V; });
    return A;
}

Times rt60_sabine(double V, const Bands& A_pasma, const Bands& chlonnosc_dodatkowa) {
    Times rt;
    std::ranges::transform(sum(A_pasma, chlonnosc_dodatkowa), rt.begin(), [&](double A) { return time(V, A); });
    return rt;
}

Times rt60_eyring(double V, double S_total, const Bands& alfa_sred_pasma, const Bands& powietrze) {
    Times rt;
    for (std::size_t band = 0; band < rt.size(); ++band) {
        const double mean = alfa_sred_pasma[band];
        if (mean > 0 && mean < 1) rt[band] = time(V, -S_total * std::log(1 - mean) + powietrze[band]);
    }
    return rt;
}

Reverberation rt60(double V, std::span<const Surface> powierzchnie, const Options& options) {
    const auto A = chlonnosc_pasma(powierzchnie);
    const auto [mean, S_total] = alfa_srednie(powierzchnie);
    const auto powietrze = options.uwzglednij_powietrze ? std::optional(chlonnosc_powietrza(V)) : std::nullopt;
    const auto counted = powietrze.value_or(Bands());
    auto metoda = options.metoda;
    if (metoda == Method::automatic)
        metoda = std::ranges::max(mean) > kStronglyDamped ? Method::eyring : Method::sabine;
    const auto rt = metoda == Method::eyring ? rt60_eyring(V, S_total, mean, counted)
                                             : rt60_sabine(V, A, sum(options.chlonnosc_dodatkowa, counted));
    return {rt, metoda, V, S_total, A, mean, powietrze};
}

}  // namespace orve_acoustics_core
