#include "host/commandline.h"
#include "orve_cad_core.h"
#include "orve_texts.h"
#include "orve_ui_core.h"
#include "support/number.h"

// Inserts the symbol that tells how the views of a drawing are projected: a cone, cut off at its tip, from its side and
// from its end.
namespace orve_projsymbol_impl {

using host::GcGePoint2d;
using orve_cad_core::Op;
using orve_texts::T;
using orve_ui_core::say, orve_ui_core::sayFailed;

namespace {

// The small end has the height h, the large end H, which is also the distance between them.
std::vector<Op> fromItsSide(double x, double h, double H) {
    const GcGePoint2d small{x, h / 2}, large{x + H, H / 2};
    const auto below = [](GcGePoint2d point) { return GcGePoint2d{point.x, -point.y}; };
    return {orve_cad_core::Line{below(small), small}, orve_cad_core::Line{below(large), large},
            orve_cad_core::Line{small, large}, orve_cad_core::Line{below(small), below(large)}};
}

std::vector<Op> fromItsEnd(double x, double h, double H) {
    const GcGePoint2d centre{x + H / 2, 0};
    return {orve_cad_core::Circle{centre, H / 2}, orve_cad_core::Circle{centre, h / 2}};
}

// Both circles are solid lines, so the cone is seen from its small end. In first angle that view lies beyond the cone,
// beside the large end, and in third angle beside the small end.
std::vector<Op> symbol(double h, bool firstAngle) {
    const double H = 2 * h, second = H + 0.3 * h;
    auto ops = firstAngle ? fromItsSide(0, h, H) : fromItsEnd(0, h, H);
    const auto others = firstAngle ? fromItsEnd(second, h, H) : fromItsSide(second, h, H);
    ops.insert(ops.end(), others.begin(), others.end());
    return ops;
}

double askHeight() {
    const auto typed = host::gcedGetString(true, T("rzut.prompt_wysokosc")).value;
    return support::positiveOr(typed, orve_cad_core::textHeight());
}

void rysuj(host::GcGePoint3d at, double h, const std::string& method) {
    const auto nazwa = "ORVE_RZUT_" + method + "_" + support::fixed(h, 4);
    const auto block = orve_cad_core::zapewnij_blok(nazwa, symbol(h, method == "1"));
    if (!block) return sayFailed("rzut.msg_blad_blok");
    const auto space = host::gcdbWorkingDatabase()->getCurrentSpace(host::GcDb::kForWrite);
    if (!space) return sayFailed("rzut.msg_blad_przestrzen");
    const auto reference = host::GcDbBlockReference::make({at.x, at.y, 0}, *block);
    const auto added = space.value->appendGcDbEntity(*reference);
    if (!added) return sayFailed("rzut.msg_blad", {"appendGcDbEntity", host::reason(added.status)});
    say("rzut.msg_ok", {method, h, 2 * h});
}

void rzutowanie() {
    const auto method = host::gcedGetKword("1 3", T("rzut.prompt_metoda"));
    if (!method && method.status != host::RTNONE) return say("rzut.msg_anulowano");
    const double h = askHeight();
    const auto point = host::gcedGetPoint(T("rzut.prompt_wskaz_punkt"));
    if (!point) return say("rzut.msg_anulowano");
    rysuj(*point, h, method ? *method : "1");
}

}  // namespace
}  // namespace orve_projsymbol_impl

extern "C" void orve_projsymbol_impl_load() {
    orve_ui_core::add({"ORVE_RZUT", "ORVE_PROJECTION_SYMBOL", &orve_projsymbol_impl::rzutowanie, "rzut.msg_blad"});
}
