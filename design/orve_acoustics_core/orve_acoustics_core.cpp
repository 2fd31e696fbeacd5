#include "orve_acoustics_core.h"

#include <algorithm>
#include <cmath>

namespace orve_acoustics_core {
namespace {

constexpr double kSabine = 0.161;        // s/m: 24 ln 10 by the speed of sound
constexpr double kStronglyDamped = 0.2;  // above this mean absorption Sabine's times come out too long

Pasma sum(const Pasma& a, const Pasma& b) {
    Pasma result;
    std::ranges::transform(a, b, result.begin(), std::plus());
    return result;
}

std::optional<double> time(double V, double absorption) {
    if (!(absorption > 0)) return {};
    return kSabine * V / absorption;
}

}  // namespace

Pasma chlonnosc_pasma(std::span<const Powierzchnia> powierzchnie) {
    Pasma A = {};
    for (const auto& [S, alfy] : powierzchnie)
        for (std::size_t band = 0; band < A.size(); ++band) A[band] += S * alfy[band];
    return A;
}

Srednie alfa_srednie(std::span<const Powierzchnia> powierzchnie) {
    double S_total = 0;
    for (const auto& powierzchnia : powierzchnie) S_total += powierzchnia.S;
    if (S_total <= 0) return {};
    Pasma alfa = chlonnosc_pasma(powierzchnie);
    for (double& a : alfa) a /= S_total;
    return {alfa, S_total};
}

Pasma chlonnosc_powietrza(double V, const Pasma& m_pasma) {
    Pasma A;
    std::ranges::transform(m_pasma, A.begin(), [&](double m) { return 4 * m * V; });
    return A;
}

Czasy rt60_sabine(double V, const Pasma& A_pasma, const Pasma& chlonnosc_dodatkowa) {
    Czasy rt;
    std::ranges::transform(sum(A_pasma, chlonnosc_dodatkowa), rt.begin(), [&](double A) { return time(V, A); });
    return rt;
}

Czasy rt60_eyring(double V, double S_total, const Pasma& alfa_sred_pasma, const Pasma& powietrze) {
    Czasy rt;
    for (std::size_t band = 0; band < rt.size(); ++band) {
        const double alfa = alfa_sred_pasma[band];
        if (alfa > 0 && alfa < 1) rt[band] = time(V, -S_total * std::log(1 - alfa) + powietrze[band]);
    }
    return rt;
}

Poglos rt60(double V, std::span<const Powierzchnia> powierzchnie, const Opcje& opcje) {
    const auto A = chlonnosc_pasma(powierzchnie);
    const auto [alfa, S_total] = alfa_srednie(powierzchnie);
    const auto powietrze = opcje.uwzglednij_powietrze ? std::optional(chlonnosc_powietrza(V)) : std::nullopt;
    const auto counted = powietrze.value_or(Pasma());
    auto metoda = opcje.metoda;
    if (metoda == Metoda::automatic)
        metoda = std::ranges::max(alfa) > kStronglyDamped ? Metoda::eyring : Metoda::sabine;
    const auto rt = metoda == Metoda::eyring ? rt60_eyring(V, S_total, alfa, counted)
                                             : rt60_sabine(V, A, sum(opcje.chlonnosc_dodatkowa, counted));
    return {rt, metoda, V, S_total, A, alfa, powietrze};
}

}  // namespace orve_acoustics_core
