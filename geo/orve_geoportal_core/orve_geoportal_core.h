#pragma once

#include <functional>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "host/geometry.h"

// Where on earth a drawing lies. Grids go by their EPSG codes: 2176 to 2179 are the zones 5 to 8 of PL-2000, 2180 is
// PL-1992, 25832 and 25833 are ETRS89/UTM 32N and 33N. In every point x is the easting and y the northing, in metres.
namespace orve_geoportal_core {

using host::GcGePoint2d;
using Polyline = std::vector<GcGePoint2d>;
using Ring = Polyline;  // closed, whether or not it repeats its first point at the end

inline constexpr int PL_1992 = 2180;  // the grid that every Polish service knows

// The same place in another grid. Throws a KeyError that names the code of a grid that is not known, and a ValueError
// where a grid has no such place. A point that stays in its grid comes back as it is, whatever the grid.
GcGePoint2d przelicz(GcGePoint2d point, int z_srid, int na_srid);
GcGePoint2d do_1992(GcGePoint2d point, int z_srid);

// Services answer about any point, with a white picture or with nothing when the point lies outside their country; so
// look first.
struct Verdict {
    std::optional<int> srid;  // the Polish grid in which the point makes sense
    std::string powod;        // without one: a sentence for the user that says why
};
// This and what follows throws ValueError for a point that is not finite.
Verdict ocen_punkt(GcGePoint2d point);

// A line for the command line that stops a tool, "\n[TAG] sentence"; nothing when its query may be sent.
std::optional<std::string> powod_zamiany_osi(GcGePoint2d point, std::string_view tag);  // northing and easting swapped
std::optional<std::string> bramka_punktu(GcGePoint2d point, std::string_view tag);      // swapped, or in no grid at all

// The grids in which services are to be asked about a point, the best first; never empty.
std::vector<int> srid_candidates(GcGePoint2d point);
std::string uklad_nazwa(int srid);  // "PL-2000 str.7 (21E)"; "EPSG:3844" when it is none of the seven

// Where the national services are. What is set here holds from the next request on.
struct ServiceAddresses {
    std::string ULDK = "https://uldk.gugik.gov.pl/";         // parcels and buildings at a point
    std::string NMT = "https://services.gugik.gov.pl/nmt/";  // heights of the ground
    std::string WFS_EGIB = "https://mapy.geoportal.gov.pl/wss/service/PZGIK/EGIB/WFS/UslugaZbiorcza";  // land register
};
ServiceAddresses& serviceAddresses();

// Every request waits for its server. Unless told otherwise, a failed one throws HttpError, or IndexError for a reply
// cut short.

struct ParcelText {
    std::string wkt;    // empty: there is no parcel
    std::string numer;  // within its precinct, such as "123/4"
};
using ParcelQuery = std::function<ParcelText(GcGePoint2d sent, int srid)>;  // asks with a point exactly as it is given

struct Parcel {
    std::string numer;
    std::vector<Ring> rings;  // the outline first, then holes and further parts
    int srid;                 // the grid in which it was found, and in which the rings are
    bool axis_normal;         // found with the easting first
};
// The parcel in which the point lies, in whatever grid and order of its numbers the service finds it.
std::optional<Parcel> dzialka_centralna(GcGePoint2d point, const ParcelQuery& uldk = {});

// The height of a text that labels a parcel, from its outline or its area; 3 when neither is known.
double wysokosc_opisu(std::span<const GcGePoint2d> ring = {}, double pole = 0);
double wysokosc_w_punkcie(GcGePoint2d point);  // from the parcel there; never throws
inline constexpr double NAGLOWEK = 1.5;        // a heading above such texts is so many times as high

// Tools: they ask about a point, draw what they find on a layer of their own, and print one line.
std::optional<GcGePoint2d> pick(std::string_view prompt);
void do_dzialki(GcGePoint2d point);   // the parcel, with its number and area
void do_budynki(GcGePoint2d point);   // the building
void do_wysokosc(GcGePoint2d point);  // the height of the ground

// Parcels along a route.
struct RegisterParcel {
    std::string numer;  // the full identifier in the land register
    Ring ring;
};
struct Element {
    std::string grupa;
    Polyline pts;
};
// Those round the lines, in one request to the land register; the first point decides the grid. None when anything
// fails. The service cuts long answers short, so ask about a long route in pieces. `http` answers in its place.
std::vector<RegisterParcel> wfs_znajdz_dzialki(std::span<const Element> elementy,
                                               const std::function<std::string(const std::string& address)>& http = {});

struct Length {
    std::string dzialka;
    double dlugosc;
};
// How much of a line lies in each parcel that the line crosses: in the order of its segments, and in the exact order in
// which the line first enters the parcels. What runs along the border of two parcels counts for one of them.
std::vector<Length> dlugosc_w_dzialkach_klip(std::span<const GcGePoint2d> pts, std::span<const RegisterParcel> dzialki);
std::vector<Length> kolejnosc_na_trasie(std::span<const GcGePoint2d> pts, std::span<const RegisterParcel> dzialki);

struct Row {
    std::string dzialka, grupa;
    double dlugosc;  // of all lines of the group, to the centimetre
};
std::vector<Row> tabela_zajetosci_klip(std::span<const Element> elementy,
                                       std::span<const RegisterParcel> dzialki);  // sorted

// A route in pieces that are no longer than `max_dl`, so that a request about each stays small.
std::vector<Polyline> kawalki_trasy(std::span<const GcGePoint2d> pts, double max_dl = 150);

}  // namespace orve_geoportal_core
