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
using Linia = std::vector<GcGePoint2d>;
using Punkty = std::span<const GcGePoint2d>;

struct Klasa {
    std::string_view kod;
    double pas, pas_tr;  // width of a lane, also in difficult conditions
    double spadek;       // of the carriageway, outwards
    double pobocze;      // width of the shoulder
    double awaryjny;     // width of the emergency lane; 0 without one
    int Vp;              // design speed, km/h
};
struct Pochylenie {
    int Vp, zwykle, trudne;  // the steepest grade at a design speed, also in difficult conditions
};
struct Warstwa {
    std::string_view nazwa;
    double grubosc;
};
extern const std::array<Klasa, 7> KLASY;
extern const std::array<Pochylenie, 12> POCHYLENIE_MAX;
extern const std::array<Warstwa, 4> WARSTWY_NAWIERZCHNI;  // from the top down
inline constexpr double POBOCZE_SPADEK = 8.0, ROW_GLEBOKOSC = 0.5, ROW_DNO = 0.4;
struct Scianka {
    double rura, ramka;  // thickness, of a pipe and of a box
};
inline constexpr Scianka PRZEPUST_SCIANKA{0.12, 0.25};

enum class Kierunek { nasyp, wykop };  // embankment, cutting

// An unknown code of a class throws. `pasy` counts the lanes of both directions, and there are at least two.
std::vector<std::string_view> klasy_lista();
double skarpa_n(std::string_view klasa, double H);  // the slope is 1:n; any code has one
double szer_jezdni(std::string_view klasa, int pasy, bool trudne = false);

struct Ocena {
    bool ok;
    int limit;
};
// A design speed that is not in the table counts as the nearest one, the lower one in the middle between two.
Ocena pochylenie_ok(double Vp, double pochylenie_proc, bool trudne = false);

struct Ksztalt {
    bool trudne = false;
    double H_skarpy = 1.0;  // from the edge of the road, or of the ditch in a cutting, to the end of the slope
    bool z_pas_awaryjnym = false, z_poboczem = true, z_rowem = false;
    Kierunek kierunek = Kierunek::nasyp;
};
struct Etykieta {
    GcGePoint2d punkt;
    std::string tekst;
};
struct Przekroj {
    Linia punkty;
    std::vector<Etykieta> ety;
};
Przekroj polprzekroj(std::string_view klasa, int pasy, const Ksztalt& = {});     // right half, from the axis outwards
Przekroj przekroj_pelny(std::string_view klasa, int pasy, const Ksztalt& = {});  // from left to right

// The top of the carriageway from left to right: crowned, or with `przechylka` falling to the right all over.
Linia nawierzchnia_gorna(std::string_view klasa, int pasy, bool trudne = false, std::optional<double> przechylka = {});

struct Pasmo {
    std::string_view nazwa;
    Linia punkty;  // closed
    double grubosc;
    double y_srodek;  // on the axis
};
// Without layers those of WARSTWY_NAWIERZCHNI.
std::vector<Pasmo> warstwy_konstrukcyjne(Punkty gorna, std::span<const Warstwa> warstwy = {});
double grubosc_nawierzchni(std::span<const Warstwa> warstwy = {});

// Between the outline and level ground, `H` below the crown of an embankment or above that of a cutting. Where the
// outline passes through the ground, what lies beyond is taken off.
double pole_ziemne(Punkty punkty, Kierunek, double H);

struct Przepust {
    struct Kolo {
        GcGePoint2d srodek;
        double r;
    };
    std::string_view typ;                // "rura" or "ramka"
    std::optional<Kolo> swiatlo, obrys;  // of a pipe: inside and outside
    Linia swiatlo_ring, obrys_ring;      // closed
    double pole_swiatla, dno_y, gora_y;
    double dlugosc_przep = 0;  // along the culvert, for the quantities; 0 when it is not known
};
double pole_kola(double r);
// Sizes that are not above zero throw ValueError.
Przepust przepust_rura(double cx, double cy, double Dn, double scianka = PRZEPUST_SCIANKA.rura);
Przepust przepust_ramka(double cx, double cy_dno, double B, double H, double scianka = PRZEPUST_SCIANKA.ramka);

struct Pozycja {
    std::string opis;
    std::string_view jm;
    std::optional<double> na_mb;  // for a metre of road, if it depends on its length
    double ilosc;
};
struct Zakres {
    bool trudne = false;
    Kierunek kierunek = Kierunek::nasyp;
    double H = 1.0;
    Punkty punkty = {};  // the outline for the earthworks; without it there are none
    std::span<const Warstwa> warstwy = {};
    std::optional<Przepust> przepust = {};
    double dlugosc = 1.0;  // of the road
};
std::vector<Pozycja> pozycje_przedmiaru(std::string_view klasa, int pasy, const Zakres& = {});
double przedmiar_suma(std::span<const Pozycja> pozycje, std::string_view jm);

// The ground across the axis.
struct Teren {
    struct Probka {
        double odsuniecie;        // from the axis, to the left
        std::optional<double> z;  // nothing outside the survey
    };
    std::string_view blad = {};  // why there is no line
    std::vector<Probka> linia = {};
    double km = 0;  // the place on the axis, in metres from its beginning: never before that, nor behind the end
    double dlugosc_osi = 0;
    std::optional<double> z_os = {};
    std::size_t poza_obrysem = 0;  // samples without a height
};
Teren teren_poprzeczny(const orve_geo_core::Tin&, Punkty sciezka, double km, double polszer, double ds = 1.0);

}  // namespace orve_road_core
