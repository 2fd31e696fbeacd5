#include <algorithm>
#include <array>
#include <cmath>
#include <map>

#include "host/geometry.h"
#include "orve_geoportal_core.h"
#include "support/error.h"
#include "support/number.h"

// A segment is cut wherever it meets the outline of a parcel; no piece between two cuts crosses it, so the middle of
// the piece decides for all of it. Places on a segment go from 0 to 1.
namespace orve_geoportal_core {
namespace {

constexpr double kNothing = 1e-9;  // of a segment, or in metres
constexpr double kCounts = 1e-6;   // metres in a parcel, for each segment

struct Segment {
    GcGePoint2d a, b;
    GcGePoint2d at(double place) const { return a + (b - a) * place; }
};
std::vector<Segment> segments(std::span<const GcGePoint2d> pts) {
    std::vector<Segment> all;
    for (std::size_t i = 1; i < pts.size(); ++i) all.push_back({pts[i - 1], pts[i]});
    return all;
}

// Both ends, and where the segment meets the outline.
std::vector<double> cuts(const Segment& segment, const Ring& ring) {
    std::vector<double> places{0, 1};
    for (std::size_t i = 0; i < ring.size(); ++i)
        if (const auto place = crossing(segment.a, segment.b, ring[i], ring[(i + 1) % ring.size()]))
            places.push_back(*place);
    std::ranges::sort(places);
    places.erase(std::ranges::unique(places).begin(), places.end());
    return places;
}

struct Piece {
    double from, to;
};
std::vector<Piece> inside(const Segment& segment, const Ring& ring) {
    std::vector<Piece> pieces;
    const auto places = cuts(segment, ring);
    for (std::size_t i = 1; i < places.size(); ++i) {
        const Piece piece{places[i - 1], places[i]};
        const bool counts = piece.to - piece.from >= kNothing;
        if (counts && isInside(segment.at((piece.from + piece.to) / 2), ring)) pieces.push_back(piece);
    }
    return pieces;
}

double lengthInside(const Segment& segment, const Ring& ring) {
    const double length = lengthOf(segment.b - segment.a);
    double sum = 0;
    if (length >= kNothing)
        for (const auto& piece : inside(segment, ring)) sum += (piece.to - piece.from) * length;
    return sum;
}

struct Box {
    double west = HUGE_VAL, south = HUGE_VAL, east = -HUGE_VAL, north = -HUGE_VAL;

    explicit Box(std::span<const GcGePoint2d> points) {
        for (const auto& [x, y] : points) {
            west = std::min(west, x), east = std::max(east, x);
            south = std::min(south, y), north = std::max(north, y);
        }
    }
    bool meets(const Box& other) const {
        return west <= other.east && other.west <= east && south <= other.north && other.south <= north;
    }
};

struct Crossed {
    const RegisterParcel* dzialka;
    double dlugosc;
};
// The parcels in the order in which the line gets to them; a corner of less than a micrometre does not count.
std::vector<Crossed> crossed(const std::vector<Segment>& line, std::span<const RegisterParcel> dzialki) {
    std::vector<Box> boxes;  // most parcels lie far from a segment
    for (const auto& dzialka : dzialki) boxes.emplace_back(dzialka.ring);
    std::vector<double> sums(dzialki.size());
    std::vector<std::size_t> order;
    for (const auto& segment : line) {
        const Box around(std::array{segment.a, segment.b});
        for (std::size_t i = 0; i < dzialki.size(); ++i) {
            if (!boxes[i].meets(around)) continue;
            const double length = lengthInside(segment, dzialki[i].ring);
            if (length <= kCounts) continue;
            if (sums[i] == 0) order.push_back(i);
            sums[i] += length;
        }
    }
    std::vector<Crossed> found;
    for (const auto i : order) found.push_back({&dzialki[i], sums[i]});
    return found;
}

// The number of the segment, and the place on it.
std::pair<std::size_t, double> entry(const std::vector<Segment>& line, const Ring& ring) {
    for (std::size_t i = 0; i < line.size(); ++i)
        if (const auto pieces = inside(line[i], ring); !pieces.empty()) return {i, pieces.front().from};
    return {line.size(), 0};
}

std::vector<Length> named(const std::vector<Crossed>& parcels) {
    std::vector<Length> lengths;
    for (const auto& [dzialka, dlugosc] : parcels) lengths.push_back({dzialka->numer, dlugosc});
    return lengths;
}

}  // namespace

std::vector<Length> dlugosc_w_dzialkach_klip(std::span<const GcGePoint2d> pts,
                                             std::span<const RegisterParcel> dzialki) {
    return named(crossed(segments(pts), dzialki));
}

std::vector<Length> kolejnosc_na_trasie(std::span<const GcGePoint2d> pts, std::span<const RegisterParcel> dzialki) {
    const auto line = segments(pts);
    auto found = crossed(line, dzialki);
    std::map<const RegisterParcel*, std::pair<std::size_t, double>> entries;
    for (const auto& [dzialka, dlugosc] : found) entries[dzialka] = entry(line, dzialka->ring);
    std::ranges::stable_sort(found, {}, [&](const Crossed& its) { return entries[its.dzialka]; });
    return named(found);
}

std::vector<Row> tabela_zajetosci_klip(std::span<const Element> elementy, std::span<const RegisterParcel> dzialki) {
    std::map<std::pair<std::string, std::string>, double> sums;
    for (const auto& [grupa, pts] : elementy)
        for (const auto& [dzialka, dlugosc] : dlugosc_w_dzialkach_klip(pts, dzialki)) sums[{dzialka, grupa}] += dlugosc;
    std::vector<Row> wiersze;
    for (const auto& [key, dlugosc] : sums) wiersze.push_back({key.first, key.second, support::rounded(dlugosc, 2)});
    return wiersze;
}

std::vector<Polyline> kawalki_trasy(std::span<const GcGePoint2d> pts, double max_dl) {
    std::vector<Polyline> pieces;
    for (const auto& [a, b] : segments(pts)) {
        if (max_dl == 0) throw support::ZeroDivisionError("pieces of no length");
        const double n = std::max(1.0, std::ceil(lengthOf(b - a) / max_dl));
        const auto cut = [&, a = a, b = b](double k) {
            return GcGePoint2d{(b.x - a.x) * k / n + a.x, (b.y - a.y) * k / n + a.y};
        };
        for (double k = 0; k < n; ++k) pieces.push_back({cut(k), cut(k + 1)});
    }
    return pieces;
}

}  // namespace orve_geoportal_core
