#include <algorithm>
#include <array>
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
using orve_ui_core::say, orve_ui_core::sayFailed;

namespace {

// Whether material may be removed: in any way, it must be, it must not be.
enum Removal : std::size_t { kAnyWay, kRequired, kForbidden };
constexpr std::array<std::string_view, 3> kWords{"chrop.kw_dowolna", "chrop.kw_obrobka", "chrop.kw_bezobrobki"};
constexpr std::array<std::string_view, 3> kNames{"chrop.typ_dowolna", "chrop.typ_obrobka", "chrop.typ_bezobrobki"};

struct Mark {
    GcGePoint2d at;  // the tip
    double h;        // the height of the text, and the measure of all the rest
    Removal removal;
    std::string wartosc;

    double H1() const { return 1.4 * h; }  // the heights of the short and the long leg
    double H2() const { return 3 * h; }
    // Legs stand at 60 degrees.
    GcGePoint2d left(double height) const { return {at.x - height / std::numbers::sqrt3, at.y + height}; }
    GcGePoint2d right(double height) const { return {at.x + height / std::numbers::sqrt3, at.y + height}; }
};

std::vector<Op> symbol(const Mark& mark) {
    const double H1 = mark.H1();
    std::vector<Op> ops{Line{mark.at, mark.left(H1)}, Line{mark.at, mark.right(mark.H2())}};
    if (mark.removal == kRequired) ops.emplace_back(Line{mark.left(H1), mark.right(H1)});
    if (mark.removal == kForbidden) ops.emplace_back(Circle{{mark.at.x, mark.at.y + 2 * H1 / 3}, H1 / 3});
    return ops;
}

Line lineAboveValue(const Mark& mark) {
    const auto top = mark.right(mark.H2());
    const auto characters = static_cast<double>(support::length(mark.wartosc));
    return {top, {top.x + (0.8 + 0.6 * characters) * mark.h, top.y}};
}

host::Result<host::GcDbObjectId> writeValue(host::GcDbBlockTableRecord& space, const Mark& mark) {
    const double above = mark.H1() + 0.35 * mark.h;
    const double x = mark.right(above + mark.h).x + 0.4 * mark.h;  // clear of the long leg up to the top of the text
    return orve_cad_core::addText(space, {x, mark.at.y + above, 0}, mark.wartosc, {.height = mark.h});
}

void rysuj(const Mark& mark) {
    const auto space = orve_cad_core::otworz_model_space();
    if (!space) return sayFailed("chrop.msg_blad_przestrzen");
    const auto refused = [](const host::Result<host::GcDbObjectId>& added) {
        if (!added) sayFailed("chrop.msg_blad", {"appendGcDbEntity", host::reason(added.status)});
        return !added;
    };
    const auto draws = [&](const Op& op) { return !refused(space->appendGcDbEntity(*orve_cad_core::ent_z_op(op))); };
    if (!std::ranges::all_of(symbol(mark), draws)) return;
    if (!mark.wartosc.empty() && (refused(writeValue(*space, mark)) || !draws(lineAboveValue(mark)))) return;
    say("chrop.msg_ok", {mark.h, mark.H1(), mark.H2(), T(kNames.at(mark.removal))});
}

void chropowatosc() {
    const auto point = host::gcedGetPoint(T("chrop.prompt_wskaz_punkt"));
    if (!point) return say("chrop.msg_anulowano");
    const auto wartosc = host::gcedGetString(true, T("chrop.prompt_wartosc")).value;
    const auto removal = orve_ui_core::askKeyword("chrop.prompt_typ", kWords, kRequired);
    if (!removal) return say("chrop.msg_anulowano");
    rysuj({.at = {point.value.x, point.value.y},
           .h = orve_cad_core::textHeight(),
           .removal = static_cast<Removal>(*removal),
           .wartosc = std::string(support::trim(wartosc))});
}

}  // namespace
}  // namespace orve_roughness_impl

extern "C" void orve_roughness_impl_load() {
    orve_ui_core::add({"ORVE_CHROP", "ORVE_ROUGHNESS", &orve_roughness_impl::chropowatosc, "chrop.msg_blad"});
}
