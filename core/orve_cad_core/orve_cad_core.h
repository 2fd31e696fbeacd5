#pragma once

#include <array>
#include <filesystem>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "host/database.h"
#include "orve_market.h"
#include "orve_xlsx_core.h"

namespace support {
class Window;
enum class Shown;
}  // namespace support

// What nearly every command does to the current drawing. When the drawing refuses, or there is no drawing program, the
// answer is empty, false or 0, and nothing was changed. A breakdown of the program is thrown.
namespace orve_cad_core {

// Model space, to draw into: if (auto space = otworz_model_space()) space->appendGcDbEntity(*line);
host::Open<host::GcDbBlockTableRecord> otworz_model_space();
host::Open<host::GcDbBlockTableRecord> otworz_model_space_tryb(host::GcDb::OpenMode);

struct Layer {
    int kolor_idx = 7;
    std::optional<std::array<int, 3>> rgb = {};  // a true colour in place of the index
    std::optional<double> lw_mm = {};            // one of the lineweights that exist; another one changes nothing
    bool przekoloruj = false;                    // give these properties to a layer that exists, too
};
// Whether the drawing has the layer now. When not, the user is told, once for each name: what was to lie on it comes to
// lie on the current layer.
bool zapewnij_warstwe(std::string_view nazwa, const Layer& = {});

// The text style of all that the add-on writes. The style is made at its first use; what the user has changed in it
// since stays.
inline constexpr std::string_view STYL_PL = "ORVE_PL";
std::optional<host::GcDbObjectId> styl_pl();

// Gives a text, or a whole table, that style. When the drawing refuses the style, the text keeps its own.
template <class Text> void nadaj_styl_pl(Text& napis) {
    if (auto styl = styl_pl()) napis.setTextStyle(*styl);
}

// Writes a text in that style into an open space.
struct TextLook {
    double height;
    double rotation = 0;          // radians
    std::string_view layer = {};  // none: the current one
};
host::Result<host::GcDbObjectId> addText(host::GcDbBlockTableRecord& space, host::GcGePoint3d at, std::string_view text,
                                         const TextLook&);
double textHeight();  // the one of the drawing

// Geometry as plain values, in drawing units and radians.
struct Line {
    host::GcGePoint2d from, to;
    double ltscale = 0;  // 0: the usual one
};
struct Poly {
    std::vector<host::GcGePoint2d> vertices;
    double szer = 0;  // the width of all segments
};
struct Arc {
    host::GcGePoint2d centre;
    double radius, from, to;  // counter-clockwise
};
struct Circle {
    host::GcGePoint2d centre;
    double radius;
};
using Op = std::variant<Line, Poly, Arc, Circle>;
host::Open<host::GcDbEntity> ent_z_op(const Op&);                                        // in no drawing yet
host::Open<host::GcDbPolyline> closedPolyline(std::span<const host::GcGePoint2d> ring);  // the same

struct Block {
    host::GcGePoint2d baza = {};
    std::string_view warstwa_geom = "0";
};
// The block definition of that name. One that exists is taken as it is; a new one is filled with the geometry.
std::optional<host::GcDbObjectId> zapewnij_blok(std::string_view nazwa, const std::vector<Op>& ops_local,
                                                const Block& = {});

struct Reference {
    host::GcGePoint2d pos;
    double rot = 0;
    std::string_view warstwa = {};  // none: the current one
    double skala = 1;
};
bool wstaw_ref(host::GcDbBlockTableRecord& space, host::GcDbObjectId blkId, const Reference&);

// Objects of the drawing are known by their names on the command line, as selections give them.
using Names = std::span<const host::gds_name>;

int podswietl(Names enames);                            // makes them the selection, with grips; how many there are
int podswietl_wprost(Names enames, bool wlacz = true);  // lights them up, or no longer, while a command runs as well

struct BlockUse {
    std::string name;
    std::vector<host::gds_name> references;
};
// The references to every block in model space and all layouts, in the order in which they were drawn. Anonymous blocks
// are what the program itself makes, such as the picture of a dimension.
std::vector<BlockUse> wstawienia_blokow(bool pomijaj_anonimy = true);

std::vector<std::string> warstwy_zablokowane(Names enames);  // the locked layers on which they lie, sorted

struct Area {
    double minx, miny, maxx, maxy;
    bool operator==(const Area&) const = default;
};
std::array<host::GcGePoint2d, 4> cornersOf(const Area&);  // counter-clockwise from the lower left one
std::optional<Area> ramka_obiektow(Names enames);         // round those in the space that the user works in
std::optional<Area> zasieg_rysunku();                     // of model space; when it is empty, numbers of 1e20

// Zooms when the running command has ended; `zapas` is the margin, as a share of the longer side.
bool pokaz_obszar(const Area& ramka, double zapas = 0.25);
int pokaz_obiekty(Names enames, double zapas = 0.25);  // selects them as well; how many there are

std::optional<std::string> sysvar(std::string_view name);  // a system variable that is a text, and not an empty one
double sysvar(std::string_view name, double otherwise);    // one that is a number above zero
std::optional<std::string> handle_z_en(host::gds_name en);

// A number as it stands in the drawing, with the decimal separator of the market, the active one unless another is
// given. What is no number is a dash.
std::string fmt_liczba(std::optional<double> v, int nd = 2, std::optional<orve_market::Market> rynek = {});
std::string_view sep_dziesietny(std::optional<orve_market::Market> rynek = {});

// A table that was drawn, as a workbook beside the drawing. Each column begins with its heading.
using Columns = std::vector<orve_xlsx_core::Row>;
struct Workbook {
    std::string_view baza;  // of the file's name, behind that of the drawing
    std::string_view tytul = {}, stopka = {};
};
extern bool EKSPORT_ARKUSZA;  // whether the user is asked at all
std::optional<std::filesystem::path> zaproponuj_arkusz(const Columns& kolumny, const Workbook&);   // asks first
std::optional<std::filesystem::path> zapisz_zestawienie(const Columns& kolumny, const Workbook&);  // the file written
// Where a new file can lie: beside the drawing or, when that is not possible, among the user's documents.
std::filesystem::path sciezka_obok_rysunku(std::string_view baza, std::string_view rozszerzenie = ".xlsx");

// Puts a window in the middle of the screen before it is shown; gives its size and place, as in "400x300+200+150".
struct Size {
    std::optional<int> w = {}, h = {};  // none: as large as its widgets need
};
std::string centruj_okno(support::Window& okno, Size = {});
// Puts the buttons `.ok` and `.anuluj` below a window of options, whose widgets lie on a grid, shows it and waits.
struct Buttons {
    std::string_view ok, anuluj = {};  // none: the usual word
    bool okFirst = false;              // and both in the middle; otherwise `ok` stands in the right corner
};
support::Shown askOptions(support::Window& okno, const Buttons&);

// Tells the loader, once, in which program the add-on runs: for its log and for reports.
void zapisz_kontekst_cad() noexcept;

}  // namespace orve_cad_core
