#include <cmath>
#include <functional>

#include "asking.h"
#include "drawing.h"
#include "host/commands.h"
#include "host/geometry.h"
#include "orve_cad_core.h"
#include "orve_texts.h"
#include "orve_ui_core.h"
#include "selftest.h"
#include "support/error.h"
#include "support/format.h"
#include "support/number.h"
#include "support/text.h"

// Draws arrows that show where water runs, with the slope beside them.
namespace orve_slope_impl {
namespace {

using orve_texts::T;
using orve_ui_core::powiedz;

bool wstaw(const Spadek& spadek, const Opcje& opcje) {
    auto space = orve_cad_core::otworz_model_space();
    if (space && rysuj(*space, spadek, opcje.h, fmt(spadek.ratio, opcje.jed))) return true;
    powiedz("spadek.msg_brak_ms");
    return false;
}

// Picked lines.

struct Sposob {
    std::function<std::optional<Spadek>(const Konce&)> zmierz;
    std::function<std::string(double ratio)> odczyt;
    std::string_view msg_brak, msg_odczyt, msg_gotowe;  // texts: no slope, the slope, how many there were
};

void wskazuj_linie(const Opcje& opcje, const Sposob& sposob) {
    int n = 0;
    while (const auto en = host::gcedEntSel(T("spadek.prompt_wskaz_linie"))) {
        const auto linia = konce(*en);
        const auto spadek = linia ? sposob.zmierz(*linia) : std::nullopt;
        if (!spadek) {
            powiedz(linia ? sposob.msg_brak : "spadek.msg_nie_odczyt_konce");
        } else if (wstaw(*spadek, opcje)) {
            powiedz(sposob.msg_odczyt, {sposob.odczyt(spadek->ratio)});
            ++n;
        }
    }
    powiedz(sposob.msg_gotowe, {n});
}

void z_linii(const Opcje& opcje) {
    wskazuj_linie(opcje, {.zmierz = spadek_z_koncow,
                          .odczyt = [&](double ratio) { return fmt(ratio, opcje.jed); },
                          .msg_brak = "spadek.msg_pionowa",
                          .msg_odczyt = "spadek.msg_zlinii_ok",
                          .msg_gotowe = "spadek.msg_gotowe_zlinii"});
}

void z_bazowej(const Opcje& opcje) {
    const auto en = host::gcedEntSel(T("spadek.prompt_wskaz_bazowa"));
    if (!en) return powiedz("spadek.msg_anul_bazowa");
    const auto bazowa = konce(*en);
    if (!bazowa) return powiedz("spadek.msg_nie_odczyt_bazowa");
    if (std::hypot(bazowa->b.x - bazowa->a.x, bazowa->b.y - bazowa->a.y) < kNajkrotsza)
        return powiedz("spadek.msg_bazowa_zdegen");
    powiedz("spadek.msg_bazowa_ustawiona");
    wskazuj_linie(opcje, {.zmierz = [&](const Konce& linia) { return spadek_wzgl_bazowej(*bazowa, linia); },
                          .odczyt = fmt_wszystkie,
                          .msg_brak = "spadek.msg_prostopadla",
                          .msg_odczyt = "spadek.msg_odczyt_bazowa",
                          .msg_gotowe = "spadek.msg_gotowe_bazowej"});
}

// Picked points.

std::optional<host::GcGePoint3d> wskaz_dol(host::GcGePoint3d gora, double h) {
    try {
        Podglad podglad(gora, h);
        const auto status = podglad.drag();
        if (status == Podglad::kNormal) return podglad.wynik();
        if (status == Podglad::kCancel || status == Podglad::kNull) return {};
    } catch (const std::exception& error) {
        powiedz("spadek.msg_jig_niedostepny", {support::kindOf(error)});
    }
    const auto dol = host::gcedGetPoint(T("spadek.prompt_kierunek_dol"), gora);
    return dol ? std::optional(*dol) : std::nullopt;
}

std::optional<double> policz_spadek(double length, const Opcje& opcje) {
    const double run_m = length * opcje.mpu;
    powiedz("spadek.msg_dlugosc_pozioma", {run_m, length, opcje.mpu});
    const auto typed = host::gcedGetString(true, T("spadek.prompt_dh")).value;
    const double dH = std::abs(support::readTyped(typed).value_or(0));
    if (run_m <= 1e-9 || dH == 0) {
        powiedz("spadek.msg_pominieto_dh");
        return {};
    }
    powiedz("spadek.msg_spadek_oblicz", {dH, run_m, fmt(dH / run_m, opcje.jed)});
    return dH / run_m;
}

// Enter and Escape take the last one again.
std::optional<double> zapytaj_o_spadek(Jednostka jed, std::optional<double>& ostatnia) {
    const auto domyslny = ostatnia ? support::fill(" <%s>", fmt(*ostatnia, jed)) : "";
    const auto typed = host::gcedGetString(true, support::fill(T("spadek.prompt_wartosc"), znak(jed), domyslny)).value;
    if (support::trim(typed).empty()) return ostatnia;
    const auto ratio = parse_ratio(typed, jed);
    if (!ratio)
        powiedz("spadek.msg_nie_rozumiem");
    else
        ostatnia = ratio;
    return ratio;
}

void z_punktow(const Opcje& opcje) {
    std::optional<double> ostatnia;
    int n = 0;
    while (const auto gora = host::gcedGetPoint(T("spadek.prompt_gora"))) {
        const auto dol = wskaz_dol(*gora, opcje.h);
        if (!dol) break;
        const host::GcGePoint2d from{gora.value.x, gora.value.y}, to{dol->x, dol->y};
        const double length = host::distance(from, to);
        if (length < kNajkrotsza) {
            powiedz("spadek.msg_pominieto_dh");
            continue;
        }
        const auto ratio =
            opcje.tryb == Tryb::kAuto ? policz_spadek(length, opcje) : zapytaj_o_spadek(opcje.jed, ostatnia);
        if (!ratio || !wstaw({*ratio, from, to}, opcje)) continue;
        powiedz("spadek.msg_wstawiono", {fmt(*ratio, opcje.jed)});
        ++n;
    }
    powiedz("spadek.msg_gotowe", {n});
}

void spadek() {
    const auto opcje = panel();
    if (!opcje) return powiedz("spadek.msg_anulowano");
    if (opcje->tryb == Tryb::kBazowa) return z_bazowej(*opcje);
    if (opcje->tryb == Tryb::kLinia) return z_linii(*opcje);
    z_punktow(*opcje);
}

void spadek_test() try {
    const auto test = selftest();
    for (const auto& line : test.log) host::gcutPrintf("\n" + line);
    host::gcutPrintf(support::fill("\n[SPADEK TEST] %d OK / %d FAIL.", test.passed, test.failed));
    if (!test.failed) host::gcutPrintf("\n  Matematyka spadku sprawna. Rysowanie mozna testowac (ORVE_SPADEK).");
} catch (const std::exception& error) {
    powiedz("spadek.msg_blad_test", {support::kindOf(error), error.what()});
}

}  // namespace
}  // namespace orve_slope_impl

extern "C" void orve_slope_impl_load() {
    host::command({"ORVE_SPADEK_TEST", "ORVE_SLOPE_TEST", "ORVE", &orve_slope_impl::spadek_test});
    orve_ui_core::add({"ORVE_SPADEK", "ORVE_SLOPE", &orve_slope_impl::spadek, "spadek.msg_blad_ogolny"});
}
