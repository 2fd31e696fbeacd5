#include <algorithm>
#include <ranges>

#include "classes.h"
#include "support/format.h"

namespace orve_road_core {

using support::fill;

namespace {

// Draws outwards from the axis.
class Pen {
public:
    void line(double out, double up) {
        at_ = {at_.x + out, at_.y + up};
        drawn.punkty.push_back(at_);
    }
    void label(double out, double up, std::string text) {
        drawn.ety.push_back({{at_.x + out, at_.y + up}, std::move(text)});
    }

    CrossSection drawn{.punkty = {{0, 0}}, .ety = {}};

private:
    GcGePoint2d at_;
};

void drawRoad(Pen& pen, const RoadClass& road, int lanes, const SectionShape& shape) {
    const double half = std::max(lanes, 2) / 2.0, lane = shape.trudne ? road.pas_tr : road.pas;
    const double width = half * lane, fall = road.spadek / 100.0;
    pen.label(width / 2, -width / 2 * fall, fill("%.0f x %.2f m, %.1f%%", half, lane, road.spadek));
    pen.line(width, -width * fall);
    if (shape.z_pas_awaryjnym && road.awaryjny > 0) {
        pen.label(road.awaryjny / 2, 0, fill("pas awar. %.2f m", road.awaryjny));
        pen.line(road.awaryjny, -road.awaryjny * fall);
    }
    if (shape.z_poboczem) {
        const double drop = road.pobocze * POBOCZE_SPADEK / 100.0;
        pen.label(road.pobocze / 2, -drop, fill("pobocze %.2f m", road.pobocze));
        pen.line(road.pobocze, -drop);
    }
}

void drawDitchBottom(Pen& pen) {
    pen.label(ROW_DNO / 2, 0, fill("rów h=%.2f 🔴approx", ROW_GLEBOKOSC));
    pen.line(ROW_DNO, 0);
}

void drawSlope(Pen& pen, double n, double out, double up) {
    pen.label(out / 2, up / 2, fill("skarpa 1:%.1f", n));
    pen.line(out, up);
}

}  // namespace

CrossSection polprzekroj(std::string_view klasa, int pasy, const SectionShape& shape) {
    Pen pen;
    drawRoad(pen, roadClassOf(klasa), pasy, shape);
    const double height = shape.H_skarpy, n = skarpa_n(klasa, height);
    if (shape.kierunek == Earthwork::kCutting) {
        if (shape.z_rowem) {
            pen.line(ROW_GLEBOKOSC, -ROW_GLEBOKOSC);
            drawDitchBottom(pen);
            pen.line(ROW_GLEBOKOSC, ROW_GLEBOKOSC);
        }
        drawSlope(pen, n, height * n, height);
    } else {
        drawSlope(pen, n, height * n, -height);
        if (shape.z_rowem) {
            pen.line(0, -ROW_GLEBOKOSC);
            drawDitchBottom(pen);
        }
    }
    return pen.drawn;
}

CrossSection przekroj_pelny(std::string_view klasa, int pasy, const SectionShape& shape) {
    const auto right = polprzekroj(klasa, pasy, shape);
    const auto mirrored = [](GcGePoint2d p) { return GcGePoint2d{-p.x, p.y}; };
    CrossSection whole;
    for (const auto point : right.punkty | std::views::drop(1) | std::views::reverse)
        whole.punkty.push_back(mirrored(point));
    whole.punkty.insert(whole.punkty.end(), right.punkty.begin(), right.punkty.end());
    for (const auto& [point, text] : right.ety) whole.ety.push_back({mirrored(point), text});
    whole.ety.insert(whole.ety.end(), right.ety.begin(), right.ety.end());
    return whole;
}

Line nawierzchnia_gorna(std::string_view klasa, int pasy, bool trudne, std::optional<double> przechylka) {
    const double half = szer_jezdni(klasa, pasy, trudne) / 2;
    const double drop = half * przechylka.value_or(roadClassOf(klasa).spadek) / 100.0;
    if (przechylka) return {{-half, drop}, {half, -drop}};
    return {{-half, -drop}, {0, 0}, {half, -drop}};
}

std::vector<PavementBand> warstwy_konstrukcyjne(Points gorna, std::span<const PavementLayer> warstwy) {
    std::vector<PavementBand> bands;
    double depth = 0;
    for (const auto& [name, thickness] : layersOr(warstwy)) {
        Line ring;
        for (const auto point : gorna) ring.push_back({point.x, point.y - depth});
        for (const auto point : gorna | std::views::reverse) ring.push_back({point.x, point.y - (depth + thickness)});
        if (!ring.empty()) ring.push_back(ring.front());
        bands.push_back({name, ring, thickness, -(depth + thickness / 2)});
        depth += thickness;
    }
    return bands;
}

double grubosc_nawierzchni(std::span<const PavementLayer> warstwy) {
    double sum = 0;
    for (const auto& layer : layersOr(warstwy)) sum += layer.grubosc;
    return sum;
}

}  // namespace orve_road_core
