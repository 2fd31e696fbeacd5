#include <algorithm>
#include <cmath>

#include "orve_stairs_core.h"
#include "support/error.h"
#include "support/number.h"

namespace orve_stairs_core {

std::string fmt(double x) { return support::trimmed(std::abs(x) < 1e-6 ? 0 : x, 2); }

Steps auto_stopnie(double wys, double h_max, const StairsData::Blondel& blondel, const StairsData::Limits& progi,
                   std::optional<double> s_pref) {
    constexpr double kRounding = 1e-9;  // a height of whole risers costs no further one
    constexpr int kTried = 40;
    const double needed = std::ceil(wys / h_max - kRounding);
    if (!(std::abs(needed) < 1e6)) throw support::ValueError("no number of risers makes this height");

    const int fewest = std::max(1, static_cast<int>(needed));
    const auto steps = [&](int n) { return Steps{n, wys / n, blondel.cel - 2 * (wys / n)}; };
    const auto fits = [&](const Steps& candidate) {
        return candidate.h >= progi.h_min_auto && candidate.h <= h_max + kRounding && candidate.s >= progi.s_auto_min &&
               candidate.s <= progi.s_auto_max;
    };
    const auto isNearer = [&](const Steps& a, const Steps& b) {
        return s_pref && std::abs(a.s - *s_pref) < std::abs(b.s - *s_pref);
    };
    std::optional<Steps> best;
    for (int n = fewest; n < fewest + kTried; ++n)
        if (const auto tried = steps(n); fits(tried) && (!best || isNearer(tried, *best))) best = tried;
    if (best) return *best;
    const auto [n, h, s] = steps(fewest);
    return {n, h, std::max(s, progi.s_auto_min)};
}

}  // namespace orve_stairs_core
