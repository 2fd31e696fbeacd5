#include "host/geometry.h"
#include "orve_pipe_core.h"

namespace orve_pipe_core {
namespace {

using host::GcGePoint2d, host::GcGeVector2d;

// How far the edge may run out at a sharp bend, in half widths. Sharper ones are cut off and make the pipe narrower.
constexpr double MITER_MAX = 4;

// From a corner of the axis to that of its left edge, in half widths: across the middle between the two directions, and
// so far out that the edge keeps its distance from both pieces.
GcGeVector2d miter(GcGeVector2d incoming, GcGeVector2d outgoing) {
    auto middle = unit(incoming + outgoing);
    if (middle == GcGeVector2d{}) middle = incoming;  // the axis turns back on itself
    const double cosine = dot(middle, incoming);
    return leftOf(middle) * (cosine > 1 / MITER_MAX ? 1 / cosine : MITER_MAX);
}

}  // namespace

Edges krawedzie(const Points& os, double szerokosc) {
    if (os.size() < 2 || !(szerokosc > 0)) return {};
    Edges edges;
    const auto direction = [&](std::size_t i) { return unit(os[i] - os[i - 1]); };  // in which the axis reaches point i
    for (std::size_t i = 0; i < os.size(); ++i) {
        const auto offset = i == 0               ? leftOf(direction(1))
                            : i + 1 == os.size() ? leftOf(direction(i))
                                                 : miter(direction(i), direction(i + 1));
        edges.lewa.push_back(os[i] + offset * (szerokosc / 2));
        edges.prawa.push_back(os[i] + offset * (-szerokosc / 2));
    }
    return edges;
}

std::vector<Segment> zaslepki(const Edges& edges) {
    const auto& [lewa, prawa] = edges;
    if (lewa.empty() || prawa.empty()) return {};
    return {{lewa.front(), prawa.front()}, {lewa.back(), prawa.back()}};
}

Pipe buduj(const Points& trasa, GcGePoint2d A, GcGePoint2d B, double szerokosc, bool zamknieta) {
    const auto from = dystans_wzdluz(trasa, A), to = dystans_wzdluz(trasa, B);
    return from && to ? buduj(trasa, {*from, *to}, szerokosc, zamknieta) : Pipe();
}

Pipe buduj(const Points& trasa, Stretch stretch, double szerokosc, bool zamknieta) {
    auto os = wycinek(trasa, stretch);
    auto edges = krawedzie(os, szerokosc);
    if (edges.lewa.empty()) return {};
    const double length = dlugosc_lamanej(os);
    auto caps = zamknieta ? zaslepki(edges) : std::vector<Segment>();
    return {std::move(os), std::move(edges.lewa), std::move(edges.prawa), std::move(caps), length};
}

}  // namespace orve_pipe_core
