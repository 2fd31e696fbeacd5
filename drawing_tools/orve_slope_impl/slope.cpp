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

constexpr double kStopien = std::numbers::pi / 180;

// Longer words come before those that they begin with.
constexpr std::array<std::pair<std::string_view, Jednostka>, 8> kZnaki{{{"promil", Jednostka::kPromil},
                                                                        {"‰", Jednostka::kPromil},
                                                                        {"stopnie", Jednostka::kStopnie},
                                                                        {"stopni", Jednostka::kStopnie},
                                                                        {"st", Jednostka::kStopnie},
                                                                        {"°", Jednostka::kStopnie},
                                                                        {"deg", Jednostka::kStopnie},
                                                                        {"%", Jednostka::kProcent}}};

std::optional<double> quotient(double a, double b) {
    const double ratio = a / b;
    return std::isfinite(ratio) ? std::optional(ratio) : std::nullopt;
}

std::optional<double> ratioOf(double v, Jednostka jed) {
    switch (jed) {
        case Jednostka::kPromil: return v / 1000;
        case Jednostka::kStopnie: return std::tan(v * kStopien);
        case Jednostka::kUkos: return quotient(1, v);
        default: return v / 100;
    }
}

// One decimal, and none when it would hardly tell anything.
std::string krotko(double x) {
    const double whole = support::rounded(x);
    return std::abs(x - whole) < 0.05 ? support::fixed(whole + 0.0, 0) : support::fixed(x, 1);  // never "-0"
}

GcGePoint2d plan(host::GcGePoint3d point) { return {point.x, point.y}; }

// At national coordinates the run of an upright line is seldom exactly zero: rounding leaves some billionths.
std::optional<Spadek> measured(double rise, double run, GcGePoint2d gora, GcGePoint2d dol) {
    if (host::distance(gora, dol) < kNajkrotsza || run <= std::max(1e-9, 1e-7 * rise)) return {};
    return Spadek{rise / run, gora, dol};
}

}  // namespace

std::string_view znak(Jednostka jed) {
    constexpr std::array<std::string_view, 4> znaki = {"%", "‰", "°", "1:n"};
    return znaki.at(static_cast<std::size_t>(jed));
}

std::optional<double> parse_ratio(std::string_view typed, Jednostka jed) {
    auto text = support::lower(typed);
    if (const auto colon = text.find(':'); colon != text.npos) {
        const auto a = support::readTyped(text.substr(0, colon)), b = support::readTyped(text.substr(colon + 1));
        return a && b ? quotient(*a, *b) : std::nullopt;
    }
    std::optional<Jednostka> written;
    for (const auto& [word, unit] : kZnaki) {
        if (written.value_or(unit) != unit || text.find(word) == text.npos) continue;
        text = support::replaceAll(text, word, "");
        written = unit;
    }
    const auto v = support::readTyped(text);
    return v ? ratioOf(*v, written.value_or(jed)) : std::nullopt;
}

std::string fmt(double ratio, Jednostka jed) {
    switch (jed) {
        case Jednostka::kPromil: return krotko(1000 * ratio) + "‰";
        case Jednostka::kStopnie: return krotko(std::atan(ratio) / kStopien) + "°";
        case Jednostka::kUkos: return std::abs(ratio) < 1e-9 ? "0" : "1:" + krotko(1 / ratio);
        default: return krotko(100 * ratio) + "%";
    }
}

std::string fmt_wszystkie(double ratio) {
    return support::fill("%.2f%%  /  %.1f‰  /  %.2f°  /  %s", 100 * ratio, 1000 * ratio, std::atan(ratio) / kStopien,
                         ratio > 1e-9 ? fmt(ratio, Jednostka::kUkos) : "1:∞");
}

std::optional<Spadek> spadek_z_koncow(const Konce& linia) {
    const auto& [a, b] = linia;
    const auto [dx, dy, dz] = b - a;
    const bool inSpace = std::abs(dz) > 1e-9;
    const double rise = inSpace ? dz : dy, run = inSpace ? std::hypot(dx, dy) : dx;
    return rise <= 0 ? measured(-rise, std::abs(run), plan(a), plan(b))
                     : measured(rise, std::abs(run), plan(b), plan(a));
}

std::optional<Spadek> spadek_wzgl_bazowej(const Konce& bazowa, const Konce& linia) {
    const auto from = plan(bazowa.a), a = plan(linia.a), b = plan(linia.b);
    const auto base = plan(bazowa.b) - from;
    const double length = host::lengthOf(base);
    if (length < kNajkrotsza) return {};
    const auto along = base * (1 / length);
    const auto off = [&](GcGePoint2d point) { return std::abs(host::cross(along, point - from)); };
    const double rise = std::abs(host::cross(along, b - a)), run = std::abs(host::dot(along, b - a));
    return off(a) >= off(b) ? measured(rise, run, a, b) : measured(rise, run, b, a);
}

}  // namespace orve_slope_impl
