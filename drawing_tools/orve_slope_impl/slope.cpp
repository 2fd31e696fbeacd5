#include "slope.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>
#include <utility>

#include "host/geometry.h"
#include "support/format.h"
#include "support/number.h"
#include "support/text.h"

namespace orve_slope_impl {

using host::GcGePoint2d;

namespace {

constexpr double kDegree = std::numbers::pi / 180;

// Longer words come before those that they begin with.
constexpr std::array<std::pair<std::string_view, Unit>, 8> kSigns{{{"promil", Unit::kPermille},
                                                                   {"‰", Unit::kPermille},
                                                                   {"stopnie", Unit::kDegrees},
                                                                   {"stopni", Unit::kDegrees},
                                                                   {"st", Unit::kDegrees},
                                                                   {"°", Unit::kDegrees},
                                                                   {"deg", Unit::kDegrees},
                                                                   {"%", Unit::kPercent}}};

std::optional<double> quotient(double a, double b) {
    const double ratio = a / b;
    return std::isfinite(ratio) ? std::optional(ratio) : std::nullopt;
}

std::optional<double> ratioOf(double v, Unit jed) {
    switch (jed) {
        case Unit::kPermille: return v / 1000;
        case Unit::kDegrees: return std::tan(v * kDegree);
        case Unit::kRatio: return quotient(1, v);
        default: return v / 100;
    }
}

// One decimal, and none when it would hardly tell anything.
std::string withFewDecimals(double x) {
    const double whole = support::rounded(x);
    return std::abs(x - whole) < 0.05 ? support::fixed(whole + 0.0, 0) : support::fixed(x, 1);  // never "-0"
}

GcGePoint2d plan(host::GcGePoint3d point) { return {point.x, point.y}; }

// At national coordinates the run of an upright line is seldom exactly zero: rounding leaves some billionths.
std::optional<Slope> measured(double rise, double run, GcGePoint2d gora, GcGePoint2d dol) {
    if (host::distance(gora, dol) < kShortest || run <= std::max(1e-9, 1e-7 * rise)) return {};
    return Slope{rise / run, gora, dol};
}

}  // namespace

std::string_view signOf(Unit jed) {
    constexpr std::array<std::string_view, 4> signs = {"%", "‰", "°", "1:n"};
    return signs.at(static_cast<std::size_t>(jed));
}

std::optional<double> parse_ratio(std::string_view typed, Unit jed) {
    auto text = support::lower(typed);
    if (const auto colon = text.find(':'); colon != text.npos) {
        const auto a = support::readTyped(text.substr(0, colon)), b = support::readTyped(text.substr(colon + 1));
        return a && b ? quotient(*a, *b) : std::nullopt;
    }
    std::optional<Unit> written;
    for (const auto& [word, unit] : kSigns) {
        if (written.value_or(unit) != unit || text.find(word) == text.npos) continue;
        text = support::replaceAll(text, word, "");
        written = unit;
    }
    const auto v = support::readTyped(text);
    return v ? ratioOf(*v, written.value_or(jed)) : std::nullopt;
}

std::string fmt(double ratio, Unit jed) {
    switch (jed) {
        case Unit::kPermille: return withFewDecimals(1000 * ratio) + "‰";
        case Unit::kDegrees: return withFewDecimals(std::atan(ratio) / kDegree) + "°";
        case Unit::kRatio: return std::abs(ratio) < 1e-9 ? "0" : "1:" + withFewDecimals(1 / ratio);
        default: return withFewDecimals(100 * ratio) + "%";
    }
}

std::string fmt_wszystkie(double ratio) {
    return support::fill("%.2f%%  /  %.1f‰  /  %.2f°  /  %s", 100 * ratio, 1000 * ratio, std::atan(ratio) / kDegree,
                         ratio > 1e-9 ? fmt(ratio, Unit::kRatio) : "1:∞");
}

std::optional<Slope> spadek_z_koncow(const Ends& linia) {
    const auto& [a, b] = linia;
    const auto [dx, dy, dz] = b - a;
    const bool inSpace = std::abs(dz) > 1e-9;
    const double rise = inSpace ? dz : dy, run = inSpace ? std::hypot(dx, dy) : dx;
    return rise <= 0 ? measured(-rise, std::abs(run), plan(a), plan(b))
                     : measured(rise, std::abs(run), plan(b), plan(a));
}

std::optional<Slope> spadek_wzgl_bazowej(const Ends& bazowa, const Ends& linia) {
    const auto from = plan(bazowa.a), a = plan(linia.a), b = plan(linia.b);
    const auto base = plan(bazowa.b) - from;
    const double length = host::lengthOf(base);
    if (length < kShortest) return {};
    const auto along = base * (1 / length);
    const auto off = [&](GcGePoint2d point) { return std::abs(host::cross(along, point - from)); };
    const double rise = std::abs(host::cross(along, b - a)), run = std::abs(host::dot(along, b - a));
    return off(a) >= off(b) ? measured(rise, run, a, b) : measured(rise, run, b, a);
}

}  // namespace orve_slope_impl
