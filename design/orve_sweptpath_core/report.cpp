/*
 * Places distance marks along a path and turns a swept-path result into a report with a verdict.
 * The report adds off-tracking to the vehicle's width, compares the sum with the corridor found
 * under the vehicle's name, and then measures the envelope and the bodies against the obstacles.
 * One failed comparison makes the whole verdict false.
 */
#include <algorithm>
#include <cmath>

#include "support/format.h"
#include "tracking.h"

namespace orve_sweptpath_core {

using support::fill;

std::vector<StationMark> pikietaz(std::span<const GcGePoint2d> punkty, double co_m) {
    constexpr double kTolerance = 1e-9, kMostMarks = 1e6;
    const double whole = dlugosc_sciezki(punkty);
    // Negated so that NaN is turned away too, along with a spacing that would give more than about
    // a million marks.
    if (!(co_m > whole / kMostMarks)) return {};

    std::vector<StationMark> marks;
    double walked = 0, next = 0;
    for (std::size_t i = 1; i < punkty.size(); ++i) {
        const auto segment = punkty[i] - punkty[i - 1];
        const double length = lengthOf(segment);
        if (length < kTolerance) continue;
        // `next` runs on across corners, so the spacing follows the whole path. The tolerance
        // keeps the last mark despite rounding: 100 m at 25 m gives 0, 25, 50, 75 and 100.
        for (; next <= std::min(walked + length, whole) + kTolerance; next += co_m) {
            const auto place = punkty[i - 1] + segment * ((next - walked) / length);
            marks.push_back({.point = place, .chainage = next, .kat = std::atan2(segment.y, segment.x)});
        }
        walked += length;
    }
    return marks;
}

Report raport_zgodnosci(const Swept& s, double margines, std::span<const Trace> przeszkody) {
    const double taken = s.pojazd.szer + s.off_tracking;
    const auto ring = obwiednia_polygon(s);
    Report report{
        .ok = true,
        .lines = {
            fill("Pojazd: %s", s.pojazd.nazwa), fill("Off-tracking (sciecie zakretu): %.2f m", s.off_tracking),
            fill("Szer. pasa zajetosci ~ %.2f m (nadwozie %.2f + off %.2f)", taken, s.pojazd.szer, s.off_tracking)}};
    const auto tell = [&](bool ok, const std::string& line) {
        report.ok = report.ok && ok;
        report.lines.push_back(line);
    };
    if (const auto corridor = szerokosc_korytarza(s.pojazd.nazwa)) {
        // The car is 1.85 m wide and its corridor 2.90 m, so up to 1.05 m of off-tracking passes.
        // A vehicle without a corridor gets no line here, and the verdict stays as it was.
        const double spare = *corridor - taken;
        tell(spare >= 0, fill("Oficjalny korytarz Zal.1: %.2f m -> zapas %.2f m %s", *corridor, spare,
                              spare >= 0 ? "(OK)" : "(PRZEKROCZENIE)"));
    }
    tell(true, fill("Pole zajetosci: %.1f m2", pole_wielokata(ring)));
    if (przeszkody.empty()) return report;

    // The ring follows the corners of the first unit. In a bend the sides of the bodies reach farther in.
    auto found = kolizja(ring, przeszkody, margines);
    // The bodies count only when the ring is not hit, and replace its result only if they are hit
    // or come nearer.
    if (found.kolizje.empty()) {
        const auto bodies = collisionOfBodies(s, przeszkody, margines);
        if (!bodies.kolizje.empty() || bodies.min_odleg < found.min_odleg) found = bodies;
    }
    if (!found.kolizje.empty())
        tell(false, fill("KOLIZJA z przeszkoda w %d pkt!", found.kolizje.size()));
    else
        tell(found.ok, fill("Przeswit do przeszkod: %.2f m %s", found.min_odleg,
                            found.ok ? "(OK)" : fill("(< margines %.2f)", margines)));
    return report;
}

}  // namespace orve_sweptpath_core
