#include "drawing.h"

#include <algorithm>
#include <cmath>

#include "orve_cad_core.h"
#include "support/clock.h"
#include "support/number.h"

namespace orve_xyz_impl {
namespace {

constexpr double ROWNE_WYSOKOSCI[] = {0.1, 0.2, 0.25, 0.5,  0.75, 1.0,  1.2,  1.5,  2.0,  2.5,  3.0,  3.5,  4.0,
                                      5.0, 6.0, 7.5,  10.0, 12.5, 15.0, 20.0, 25.0, 30.0, 40.0, 50.0, 75.0, 100.0};

// The name of a file, also of one that was named on Windows, in the letters that the names of groups allow.
std::string stemOf(std::string_view path) {
    if (const auto end = path.find_last_of("/\\"); end != path.npos) path.remove_prefix(end + 1);
    if (path.size() > 1 && path[1] == ':') path.remove_prefix(2);
    const auto name = path.find_first_not_of('.');
    if (const auto dot = path.rfind('.'); dot != path.npos && name < dot) path = path.substr(0, dot);

    const auto allowed = [](char c) {
        return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '-' || c == '_';
    };
    std::string stem;
    for (bool gap = false; const char c : path) {
        if (allowed(c))
            stem += c;
        else if (!gap)
            stem += '_';
        gap = !allowed(c);
    }
    stem.erase(0, stem.find_first_not_of('_'));
    stem.erase(stem.find_last_not_of('_') + 1);
    return stem.empty() ? "IMPORT" : stem.substr(0, 40);
}

}  // namespace

double rowna_wysokosc(double h) {
    if (h <= 0) return 2.5;
    if (h > 100) return support::rounded(h / 10) * 10;
    return *std::ranges::min_element(ROWNE_WYSOKOSCI, {}, [h](double w) { return std::abs(w - h); });
}

double labelHeight(const std::vector<Point>& punkty) {
    const auto extent = [&](double Point::*axis) {
        const auto [low, high] = std::ranges::minmax_element(punkty, {}, axis);
        return (*high).*axis - (*low).*axis;
    };
    const double span = std::max(extent(&Point::a), extent(&Point::b));
    return rowna_wysokosc(span > 1e-6 ? span * 0.02 : 2.5);
}

Inserted insertPoints(host::GcDbBlockTableRecord& space, const std::vector<Point>& punkty, bool swap) {
    const double txtH = labelHeight(punkty), off = txtH * 0.6;
    Inserted inserted;
    for (const auto& [label, a, b, z] : punkty) {
        const double x = swap ? b : a, y = swap ? a : b;
        auto point = host::GcDbPoint::make({x, y, z});
        if (auto added = space.appendGcDbEntity(*point)) {
            inserted.punkty.push_back(*added);
            inserted.all.push_back(*added);
        }
        if (auto added = orve_cad_core::addText(space, {x + off, y + off, z}, label, {.height = txtH}))
            inserted.all.push_back(*added);
    }
    return inserted;
}

std::string nazwa_grupy(const host::GcDbDictionary& groups, std::string_view path) {
    auto base = "PIKIETY_" + support::localTime("%Y-%m-%d") + "_" + stemOf(path);
    if (!groups.has(base)) return base;
    for (int i = 2; i < 100; ++i)
        if (auto nazwa = base + "_" + std::to_string(i); !groups.has(nazwa)) return nazwa;
    return base + "_" + support::localTime("%H%M%S");
}

}  // namespace orve_xyz_impl
