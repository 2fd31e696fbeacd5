#pragma once

#include <array>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "orve_geo_core.h"

// Cross-sections of roads by their class: outline, pavement, earthworks, culverts, quantities, and the ground across
// the axis. Lengths are in metres, slopes in percent. In a cross-section x runs to the right from the axis, and y up
// from the crown of the carriageway.
namespace orve_road_core {

using host::GcGePoint2d;
using Line = std::vector<GcGePoint2d>;
using Points = std::span<const GcGePoint2d>;

struct RoadClass {
    std::string_view code;
    double pas, pas_tr;  // width of a lane, also in difficult conditions
    double spadek;       // of the carriageway, outwards
    double pobocze;      // width of the shoulder
    double awaryjny;     // width of the emergency lane; 0 without one
    int Vp;              // design speed, km/h
};
struct SteepestGrade {
    int Vp, usual, trudne;  // the steepest grade at a design speed, also in difficult conditions
};
struct PavementLayer {
    std::string_view nazwa;
    double grubosc;
};
extern const std::array<RoadClass, 7> KLASY;
extern const std::array<SteepestGrade, 12> POCHYLENIE_MAX;
extern const std::array<PavementLayer, 4> WARSTWY_NAWIERZCHNI;  // from the top down
inline constexpr double POBOCZE_SPADEK = 8.0, ROW_GLEBOKOSC = 0.5, ROW_DNO = 0.4;
struct WallThickness {
    double rura, ramka;  // thickness, of a pipe and of a box
};
inline constexpr WallThickness PRZEPUST_SCIANKA{0.12, 0.25};

enum class Earthwork { kEmbankment, kCutting };

// An unknown code of a class throws. `pasy` counts the lanes of both directions, and there are at least two.
std::vector<std::string_view> klasy_lista();
double skarpa_n(std::string_view klasa, double H);  // the slope is 1:n; any code has one
double szer_jezdni(std::string_view klasa, int pasy, bool trudne = false);

struct GradeVerdict {
    bool ok;
    int limit;
};
// A design speed that is not in the table counts as the nearest one, the lower one in the middle between two.
GradeVerdict pochylenie_ok(double Vp, double pochylenie_proc, bool trudne = false);

struct SectionShape {
    bool trudne = false;
    double H_skarpy = 1.0;  // from the edge of the road, or of the ditch in a cutting, to the end of the slope
    bool z_pas_awaryjnym = false, z_poboczem = true, z_rowem = false;
    Earthwork kierunek = Earthwork::kEmbankment;
};
struct Label {
    GcGePoint2d point;
    std::string text;
};
struct CrossSection {
    Line punkty;
    std::vector<Label> ety;
};
// The right half, from the axis outwards; and the whole, from left to right.
CrossSection polprzekroj(std::string_view klasa, int pasy, const SectionShape& = {});
CrossSection przekroj_pelny(std::string_view klasa, int pasy, const SectionShape& = {});

// The top of the carriageway from left to right: crowned, or with `przechylka` falling to the right all over.
Line nawierzchnia_gorna(std::string_view klasa, int pasy, bool trudne = false, std::optional<double> przechylka = {});

struct PavementBand {
    std::string_view nazwa;
    Line punkty;  // closed
    double grubosc;
    double y_srodek;  // on the axis
};
// Without layers those of WARSTWY_NAWIERZCHNI.
std::vector<PavementBand> warstwy_konstrukcyjne(Points gorna, std::span<const PavementLayer> warstwy = {});
double grubosc_nawierzchni(std::span<const PavementLayer> warstwy = {});

// Between the outline and level ground, `H` below the crown of an embankment or above that of a cutting. Where the
// outline passes through the ground, what lies beyond is taken off.
double pole_ziemne(Points punkty, Earthwork, double H);

struct Culvert {
    struct Circle {
        GcGePoint2d centre;
        double r;
    };
    std::string_view typ;                  // "rura" or "ramka"
    std::optional<Circle> swiatlo, obrys;  // of a pipe: inside and outside
    Line swiatlo_ring, obrys_ring;         // closed
    double pole_swiatla, dno_y, gora_y;
    double dlugosc_przep = 0;  // along the culvert, for the quantities; 0 when it is not known
};
double pole_kola(double r);
// Sizes that are not above zero throw ValueError.
Culvert przepust_rura(double cx, double cy, double Dn, double scianka = PRZEPUST_SCIANKA.rura);
Culvert przepust_ramka(double cx, double cy_dno, double B, double H, double scianka = PRZEPUST_SCIANKA.ramka);

struct QuantityItem {
    std::string opis;
    std::string_view jm;
    std::optional<double> na_mb;  // for a metre of road, if it depends on its length
    double ilosc;
};
struct QuantityScope {
    bool trudne = false;
    Earthwork kierunek = Earthwork::kEmbankment;
    double H = 1.0;
    Points punkty = {};  // the outline for the earthworks; without it there are none
    std::span<const PavementLayer> warstwy = {};
    std::optional<Culvert> przepust = {};
    double dlugosc = 1.0;  // of the road
};
std::vector<QuantityItem> pozycje_przedmiaru(std::string_view klasa, int pasy, const QuantityScope& = {});
double przedmiar_suma(std::span<const QuantityItem> pozycje, std::string_view jm);

// The ground across the axis.
struct GroundProfile {
    struct Sample {
        double offset;            // from the axis, to the left
        std::optional<double> z;  // nothing outside the survey
    };
    std::string_view blad = {};  // why there is no line
    std::vector<Sample> linia = {};
    double km = 0;  // the place on the axis, in metres from its beginning: never before that, nor behind the end
    double dlugosc_osi = 0;
    std::optional<double> z_os = {};
    std::size_t poza_obrysem = 0;  // samples without a height
};
GroundProfile teren_poprzeczny(const orve_geo_core::Tin&, Points sciezka, double km, double polszer, double ds = 1.0);

}  // namespace orve_road_core
