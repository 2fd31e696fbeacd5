#include "orve_buildings3d_core.h"

#include <algorithm>
#include <exception>

#include "citygml.h"
#include "orve_geoportal_core.h"
#include "packages.h"
#include "support/error.h"
#include "support/format.h"
#include "support/text.h"
#include "support/zip.h"

namespace orve_buildings3d_core {
namespace {

using orve_geoportal_core::PL_1992;
using orve_geoportal_core::przelicz;
using support::fill;

constexpr std::size_t kMostOfMember = std::size_t{4} << 30;

Area boxOf(const std::vector<GcGePoint2d>& points) {
    const auto [left, right] = std::ranges::minmax(points, {}, &GcGePoint2d::x);
    const auto [low, high] = std::ranges::minmax(points, {}, &GcGePoint2d::y);
    return {left.x, low.y, right.x, high.y};
}

bool bbox_przecina(const Obstacle& building, const Area& area) {
    const auto box = boxOf(building.obrys);
    return box.maxE >= area.minE && box.minE <= area.maxE && box.maxN >= area.minN && box.minN <= area.maxN;
}

// In PL-1992, where the model lies. The grids are turned against each other, so that all four corners count.
Area widened(const Area& area, const Query& query) {
    const double m = query.margines;
    std::vector<GcGePoint2d> corners;
    for (const double E : {area.minE - m, area.maxE + m})
        for (const double N : {area.minN - m, area.maxN + m}) corners.push_back(przelicz({E, N}, query.srid, PL_1992));
    return boxOf(corners);
}

bool isModel(std::string_view name) {
    const auto lower = support::lower(name);
    return lower.ends_with(".gml") || lower.ends_with(".xml");
}

std::vector<Obstacle> read(const support::ZipReader& archive, const std::string& member, const Area& area) {
    CityGml model;
    archive.readPieces(
        member, [&](std::string_view piece) { model.feed(piece); }, kMostOfMember);
    auto buildings = model.finish();
    std::erase_if(buildings, [&](const Obstacle& building) { return !bbox_przecina(building, area); });
    return buildings;
}

// Nothing when the archive holds no model. A damaged member is passed over; but when none can be read, that is told,
// since people rely on it that a site has no buildings.
std::optional<std::vector<Obstacle>> buildings(const std::filesystem::path& package, const Area& area) {
    const support::ZipReader archive(package);
    std::optional<std::vector<Obstacle>> found;
    std::exception_ptr damage;
    for (const auto& name : archive.names()) {
        if (!isModel(name)) continue;
        try {
            auto more = read(archive, name, area);
            if (!found) found.emplace();
            std::ranges::move(more, std::back_inserter(*found));
        } catch (const std::exception&) {
            damage = std::current_exception();
        }
    }
    if (!found && damage) std::rethrow_exception(damage);
    return found;
}

void convert(std::vector<Obstacle>& buildings, int srid) {
    try {
        for (auto& building : buildings)
            for (auto& point : building.obrys) point = przelicz(point, PL_1992, srid);
    } catch (const std::exception& error) {
        throw support::RuntimeError(fill("Pobrano dane, ale transform 2180->%d niedostepny: %s", srid, error.what()));
    }
}

}  // namespace

std::vector<Obstacle> pobierz_budynki(const Area& area, const Query& query) {
    const auto box = widened(area, query);
    const GcGePoint2d centre{(box.minE + box.maxE) / 2, (box.minN + box.maxN) / 2};
    const auto package = link_powiatu(centre, query);
    auto found = package ? buildings(pobierz_zip_powiatu(*package, query), box) : std::nullopt;
    if (!found)
        throw support::RuntimeError(
            fill("GUGiK ModeleBudynkow3D: brak modelu LOD1 %d w tym punkcie (EPSG:2180 E=%.1f N=%.1f). Sprawdz "
                 "rok/pokrycie albo czy rysunek jest w ukladzie PL (2000/1992).",
                 query.rok, centre.x, centre.y));
    convert(*found, query.srid);
    return *std::move(found);
}

}  // namespace orve_buildings3d_core
