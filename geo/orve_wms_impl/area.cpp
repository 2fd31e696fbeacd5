#include "area.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "download.h"
#include "orve_geoportal_core.h"
#include "orve_texts.h"
#include "support/error.h"
#include "support/format.h"
#include "support/number.h"

namespace orve_wms_impl {

using orve_geoportal_core::PL_1992;
using orve_market::Market;
using orve_texts::T;
using support::fill;

namespace {

constexpr int UTM_32N = 25832, UTM_33N = 25833, STEREO_70 = 3844;
constexpr double kEastEnd = 510000;  // of Germany, in UTM 33N

// Whether there were any.
bool skipBlanks(std::string_view& rest) {
    const auto size = rest.size();
    rest.remove_prefix(std::min(rest.find_first_not_of(" \t\r\n\f\v"), size));
    return rest.size() < size;
}
bool skip(std::string_view& rest, std::string_view expected) {
    skipBlanks(rest);
    if (!rest.starts_with(expected)) return false;
    rest.remove_prefix(expected.size());
    return true;
}

// Reads " minx = 571190.5;", where digits begin and end the number.
std::optional<double> valueOf(std::string_view name, std::string_view& rest) {
    if (!skipBlanks(rest) || !skip(rest, name) || !skip(rest, "=")) return {};
    skipBlanks(rest);
    const auto number = rest.substr(0, rest.find_first_not_of("-.0123456789"));
    rest.remove_prefix(number.size());
    if (number.starts_with('.') || number.starts_with("-.") || number.ends_with('.')) return {};
    const auto value = support::readReal(number);
    return value && skip(rest, ";") ? value : std::nullopt;
}

// The value of the next declaration "var NAME = ...;" on a page, which is shortened up to there.
std::optional<double> declared(std::string_view name, std::string_view& page) {
    for (auto at = page.find("var"); at != page.npos; at = page.find("var", at + 1)) {
        auto rest = page.substr(at + 3);
        if (const auto value = valueOf(name, rest)) {
            page = rest;
            return value;
        }
    }
    return {};
}

std::optional<Area> viewOn(std::string_view page) {
    std::array<double, 4> found{};
    for (std::size_t i = 0; const auto* name : {"minx", "miny", "maxx", "maxy"}) {
        const auto value = declared(name, page);
        if (!value) return {};
        found.at(i++) = *value;
    }
    return Area{found[0], found[1], found[2], found[3]};
}

}  // namespace

std::optional<int> marketGrid(const Selection& wybor, double easting) {
    const auto* first = wybor.services.empty() ? nullptr : wybor.services.front();
    const auto rynek = first ? first->rynek : orve_market::rynek();
    if (rynek == Market::PL) return {};
    if (rynek == Market::RO) return STEREO_70;
    // One of them decides, wherever it stands: Nordrhein-Westfalen is chosen until the user takes it away. A drawing of
    // the west can go on behind their border, though.
    return easting < kEastEnd && std::ranges::any_of(wybor.services, &Service::isEast) ? UTM_33N : UTM_32N;
}

Grid uklad_rysunku(const Selection& wybor) {
    const auto extent = orve_cad_core::zasieg_rysunku();
    const bool isBlank = !extent || std::max(std::abs(extent->minx), std::abs(extent->miny)) > 1e9;
    if (const auto srid = marketGrid(wybor, isBlank ? 0 : extent->maxx)) return {*srid, isBlank};
    if (isBlank) return {PL_1992, true};
    // A stray object near the origin spoils one corner, but not the other.
    for (const auto corner : {host::GcGePoint2d{extent->minx, extent->miny}, {extent->maxx, extent->maxy}})
        if (const auto srid = orve_geoportal_core::ocen_punkt(corner).srid) return {*srid, false};
    return {orve_geoportal_core::srid_candidates({extent->minx, extent->miny}).front(), false};
}

ViewArea obszar_z_zakladki(const std::string& address, int srid_rysunku) {
    try {
        const auto page = http_bytes(address, {.patience = std::chrono::seconds(30), .plainToo = true});
        const auto view = viewOn(page);
        if (!view) return {.reason = std::string(T("wms.zakladka_bez_zakresu"))};
        if (view->maxx <= view->minx || view->maxy <= view->miny)
            return {.reason = std::string(T("wms.zakladka_pusta"))};
        return {.area = boxInGrid(*view, PL_1992, srid_rysunku)};
    } catch (const support::Error& error) {
        return {.reason = fill(T("wms.zakladka_nie_otwiera"), error.kind())};
    }
}

std::optional<Area> obszar_od_prostokata() {
    const auto a = orve_geoportal_core::pick(T("wms.pierwszy_naroznik"));
    if (!a) return {};
    const auto b = orve_geoportal_core::pick(T("wms.drugi_naroznik"));
    if (!b) return {};
    return Area{std::min(a->x, b->x), std::min(a->y, b->y), std::max(a->x, b->x), std::max(a->y, b->y)};
}

Area obszar_od_srodka(host::GcGePoint2d centre, double bok) {
    return {centre.x - bok / 2, centre.y - bok / 2, centre.x + bok / 2, centre.y + bok / 2};
}

}  // namespace orve_wms_impl
