#include <array>
#include <cmath>
#include <numbers>

#include "host/commandline.h"
#include "orve_cad_core.h"
#include "orve_texts.h"
#include "orve_ui_core.h"
#include "support/text.h"

// Draws the symbol for the texture of a surface: a tick that stands on it, with the required value beside it.
namespace orve_roughness_impl {

using host::GcGePoint2d;
using orve_cad_core::Circle;
using orve_cad_core::Line;
using orve_cad_core::Op;
using orve_texts::T;
using orve_ui_core::powiedz;

namespace {

// Whether material may be removed: in any way, it must be, it must not be.
enum Typ : std::size_t { kDowolna, kObrobka, kBezObrobki };
constexpr std::array<std::string_view, 3> kSlowa{"chrop.kw_dowolna", "chrop.kw_obrobka", "chrop.kw_bezobrobki"};
constexpr std::array<std::string_view, 3> kNazwy{"chrop.typ_dowolna", "chrop.typ_obrobka", "chrop.typ_bezobrobki"};

struct Znak {
    GcGePoint2d at;  // the tip
    double h;        // the height of the text, and the measure of all the rest
    Typ typ;
    std::string wartosc;

    double H1() const { return 1.4 * h; }  // the heights of the short and the long leg
    double H2() const { return 3 * h; }
    // Legs stand at 60 degrees.
    GcGePoint2d left(double height) const { return {at.x - height / std::numbers::sqrt3, at.y + height}; }
    GcGePoint2d right(double height) const { return {at.x + height / std::numbers::sqrt3, at.y + height}; }
};

std::vector<Op> symbol(const Znak& znak) {
    const double H1 = znak.H1();
    const auto top = znak.right(znak.H2());
    std::vector<Op> ops{Line{znak.at, znak.left(H1)}, Line{znak.at, top}};
    if (znak.typ == kObrobka) ops.emplace_back(Line{znak.left(H1), znak.right(H1)});
    if (znak.typ == kBezObrobki) ops.emplace_back(Circle{{znak.at.x, znak.at.y + 2 * H1 / 3}, H1 / 3});
    if (const auto characters = static_cast<double>(support::length(znak.wartosc)); characters > 0)
        ops.emplace_back(Line{top, {top.x + (0.8 + 0.6 * characters) * znak.h, top.y}});
    return ops;
}

host::Result<host::GcDbObjectId> wypisz(host::GcDbBlockTableRecord& space, const Znak& znak) {
    const double above = znak.H1() + 0.35 * znak.h;
    const double x = znak.right(above + znak.h).x + 0.4 * znak.h;  // clear of the long leg up to the top of the text
    return orve_cad_core::addText(space, {x, znak.at.y + above, 0}, znak.wartosc, {.height = znak.h});
}

void rysuj(const Znak& znak) {
    const auto space = orve_cad_core::otworz_model_space();
    if (!space) return powiedz("chrop.msg_blad_przestrzen");
    const auto refused = [](const host::Result<host::GcDbObjectId>& added) {
        if (!added) powiedz("chrop.msg_blad", {"appendGcDbEntity", host::reason(added.status)});
        return !added;
    };
    for (const auto& op : symbol(znak))
        if (refused(space->appendGcDbEntity(*orve_cad_core::ent_z_op(op)))) return;
    if (!znak.wartosc.empty() && refused(wypisz(*space, znak))) return;
    powiedz("chrop.msg_ok", {znak.h, znak.H1(), znak.H2(), T(kNazwy.at(znak.typ))});
}

void chropowatosc() {
    const auto punkt = host::gcedGetPoint(T("chrop.prompt_wskaz_punkt"));
    if (!punkt) return powiedz("chrop.msg_anulowano");
    const auto wartosc = host::gcedGetString(true, T("chrop.prompt_wartosc")).value;
    const auto typ = orve_ui_core::pytaj_kw("chrop.prompt_typ", kSlowa, kObrobka);
    if (!typ) return powiedz("chrop.msg_anulowano");
    rysuj({.at = {punkt.value.x, punkt.value.y},
           .h = orve_cad_core::textHeight(),
           .typ = static_cast<Typ>(*typ),
           .wartosc = std::string(support::trim(wartosc))});
}

}  // namespace
}  // namespace orve_roughness_impl

extern "C" void orve_roughness_impl_load() {
    orve_ui_core::add({"ORVE_CHROP", "ORVE_ROUGHNESS", &orve_roughness_impl::chropowatosc, "chrop.msg_blad"});
}
