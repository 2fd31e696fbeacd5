#include <algorithm>
#include <cmath>
#include <limits>

#include "host/geometry.h"
#include "orve_pipe_core.h"

namespace orve_pipe_core {

using host::distance, host::GcGePoint2d;

namespace {

// Points as near as this are one place. At national coordinates a shorter piece would have no direction, only rounding.
constexpr double kSame = 1e-6;

}  // namespace

double dlugosc_lamanej(const Points& trasa) { return host::lengthOf(trasa); }

std::optional<double> dystans_wzdluz(const Points& trasa, GcGePoint2d pkt) {
    if (trasa.size() < 2) return {};
    double nearest = std::numeric_limits<double>::infinity(), station = 0, before = 0;
    for (std::size_t i = 1; i < trasa.size(); ++i) {
        const auto from = trasa[i - 1];
        const auto along = trasa[i] - from;
        const double square = dot(along, along);
        if (square < kSame * kSame) continue;
        const auto foot = from + along * std::clamp(dot(pkt - from, along) / square, 0.0, 1.0);
        if (const double away = distance(pkt, foot); away < nearest) {
            nearest = away;
            station = before + distance(from, foot);
        }
        before += std::sqrt(square);
    }
    return station;
}

std::optional<GcGePoint2d> punkt_na_dystansie(const Points& trasa, double s) {
    if (trasa.empty()) return {};
    if (s <= 0) return trasa.front();
    double before = 0;
    for (std::size_t i = 1; i < trasa.size(); ++i) {
        const auto along = trasa[i] - trasa[i - 1];
        const double length = lengthOf(along);
        if (before + length >= s - 1e-9) return trasa[i - 1] + along * (length < 1e-12 ? 0 : (s - before) / length);
        before += length;
    }
    return trasa.back();
}

Points wycinek(const Points& trasa, Stretch stretch) {
    if (trasa.empty()) return {};
    const auto [low, high] = std::minmax(stretch.from, stretch.to);
    Points part{*punkt_na_dystansie(trasa, low)};
    const auto add = [&](GcGePoint2d point) {
        if (distance(part.back(), point) > kSame) part.push_back(point);
    };
    double station = 0;
    for (std::size_t i = 1; i < trasa.size(); ++i) {
        station += distance(trasa[i - 1], trasa[i]);
        if (low + kSame < station && station < high - kSame) add(trasa[i]);
    }
    add(*punkt_na_dystansie(trasa, high));
    return part;
}

}  // namespace orve_pipe_core
