#include "rings.h"

#include <algorithm>
#include <cmath>

#include "host/geometry.h"
#include "support/number.h"
#include "support/text.h"

namespace orve_geoportal_core {
namespace {

// Nothing when a number cannot be read: part of an outline is worse than none.
Ring ring_z_tekstu(std::string_view tekst) {
    Ring ring;
    for (const auto piece : support::split(tekst, ',')) {
        const auto numbers = support::words(piece);
        if (numbers.size() < 2) continue;
        const auto x = support::readTyped(numbers[0]), y = support::readTyped(numbers[1]);
        if (!x || !y) return {};
        ring.push_back({*x, *y});
    }
    return ring;
}

// The type word and what follows, in capitals.
std::string withoutSrid(std::string_view wkt) {
    auto text = support::upper(support::trim(wkt));
    const auto end = text.find(';');
    if (text.starts_with("SRID=") && end != text.npos) text.erase(0, end + 1);
    return text;
}

// The rings go to the polygons in their order: a ring closes at the third parenthesis, a polygon opens at the second.
std::vector<Polygon> grouped(std::string_view multipolygon, std::vector<Ring>& all) {
    std::vector<Polygon> polygons;
    auto ring = all.begin();
    int depth = 0;
    for (const char c : multipolygon) {
        if (c == '(' && ++depth == 2) polygons.emplace_back();
        if (c == ')' && depth-- == 3 && ring != all.end()) polygons.back().push_back(std::move(*ring++));
    }
    std::erase_if(polygons, [](auto& polygon) { return polygon.empty(); });
    return polygons;
}

}  // namespace

std::vector<Ring> rings(std::string_view wkt) {
    std::vector<Ring> all;
    std::optional<std::size_t> begin;
    for (std::size_t i = 0; i < wkt.size(); ++i) {
        if (wkt[i] == '(') begin = i + 1;
        if (wkt[i] != ')') continue;
        if (begin)
            if (auto ring = ring_z_tekstu(wkt.substr(*begin, i - *begin)); !ring.empty())
                all.push_back(std::move(ring));
        begin.reset();
    }
    return all;
}

std::vector<Polygon> rings_poly(std::string_view wkt) {
    auto all = rings(wkt);
    if (all.empty()) return {};
    const auto text = withoutSrid(wkt);
    if (text.starts_with("POLYGON")) return {std::move(all)};
    if (text.starts_with("MULTIPOLYGON"))
        if (auto polygons = grouped(text, all); !polygons.empty()) return polygons;
    // Where the type does not say which rings are holes, none is.
    std::vector<Polygon> polygons;
    for (auto& ring : all) polygons.push_back({std::move(ring)});
    return polygons;
}

double pole_netto(const std::vector<Polygon>& polygons) {
    double sum = 0;
    for (const auto& polygon : polygons)
        for (const auto& ring : polygon) sum += (&ring == &polygon.front() ? 1 : -1) * std::abs(host::area(ring));
    return sum;
}

}  // namespace orve_geoportal_core
