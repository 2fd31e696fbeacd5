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
using orve_ui_core::say, orve_ui_core::sayFailed;

bool insertArrow(const Slope& slope, const Options& options) {
    auto space = orve_cad_core::otworz_model_space();
    if (space && rysuj(*space, slope, options.h, fmt(slope.ratio, options.jed))) return true;
    sayFailed("spadek.msg_brak_ms");
    return false;
}

// Picked lines.

struct Measuring {
    std::function<std::optional<Slope>(const Ends&)> measure;
    std::function<std::string(double ratio)> worded;
    std::string_view noSlope, slopeTold, summary;  // texts: no slope, the slope, how many there were
    bool withHeights = false;
};

void pickLines(const Options& options, const Measuring& measuring) {
    int n = 0;
    while (const auto en = host::gcedEntSel(T("spadek.prompt_wskaz_linie"))) {
        const auto line = konce(*en, measuring.withHeights);
        const auto slope = line ? measuring.measure(*line) : std::nullopt;
        if (!slope) {
            sayFailed(line ? measuring.noSlope : "spadek.msg_nie_odczyt_konce");
        } else if (insertArrow(*slope, options)) {
            say(measuring.slopeTold, {measuring.worded(slope->ratio)});
            ++n;
        }
    }
    say(measuring.summary, {n});
}

void fromLines(const Options& options) {
    pickLines(options, {.measure = spadek_z_koncow,
                        .worded = [&](double ratio) { return fmt(ratio, options.jed); },
                        .noSlope = "spadek.msg_pionowa",
                        .slopeTold = "spadek.msg_zlinii_ok",
                        .summary = "spadek.msg_gotowe_zlinii",
                        .withHeights = true});
}

void againstBaseLine(const Options& options) {
    const auto en = host::gcedEntSel(T("spadek.prompt_wskaz_bazowa"));
    if (!en) return say("spadek.msg_anul_bazowa");
    const auto base = konce(*en);
    if (!base) return sayFailed("spadek.msg_nie_odczyt_bazowa");
    if (std::hypot(base->b.x - base->a.x, base->b.y - base->a.y) < kShortest)
        return sayFailed("spadek.msg_bazowa_zdegen");
    say("spadek.msg_bazowa_ustawiona");
    pickLines(options, {.measure = [&](const Ends& line) { return spadek_wzgl_bazowej(*base, line); },
                        .worded = fmt_wszystkie,
                        .noSlope = "spadek.msg_prostopadla",
                        .slopeTold = "spadek.msg_odczyt_bazowa",
                        .summary = "spadek.msg_gotowe_bazowej"});
}

// Picked points.

std::optional<host::GcGePoint3d> pickLowerEnd(host::GcGePoint3d gora, double h) {
    try {
        ArrowPreview preview(gora, h);
        const auto status = preview.drag();
        if (status == ArrowPreview::kNormal) return preview.wynik();
        if (status == ArrowPreview::kCancel || status == ArrowPreview::kNull) return {};
    } catch (const std::exception& error) {
        say("spadek.msg_jig_niedostepny", {support::kindOf(error)});
    }
    const auto dol = host::gcedGetPoint(T("spadek.prompt_kierunek_dol"), gora);
    return dol ? std::optional(*dol) : std::nullopt;
}

std::optional<double> slopeFromHeights(double length, const Options& options) {
    const double run_m = length * options.mpu;
    say("spadek.msg_dlugosc_pozioma", {run_m, length, options.mpu});
    const auto typed = host::gcedGetString(true, T("spadek.prompt_dh")).value;
    const double dH = std::abs(support::readTyped(typed).value_or(0));
    if (run_m <= 1e-9 || dH == 0) {
        if (!support::trim(typed).empty()) host::commandFailed();
        say("spadek.msg_pominieto_dh");
        return {};
    }
    say("spadek.msg_spadek_oblicz", {dH, run_m, fmt(dH / run_m, options.jed)});
    return dH / run_m;
}

// Enter and Escape take the last one again.
std::optional<double> askSlope(Unit jed, std::optional<double>& last) {
    const auto offered = last ? support::fill(" <%s>", fmt(*last, jed)) : "";
    const auto typed = host::gcedGetString(true, support::fill(T("spadek.prompt_wartosc"), signOf(jed), offered)).value;
    if (support::trim(typed).empty()) return last;
    const auto ratio = parse_ratio(typed, jed);
    if (!ratio)
        sayFailed("spadek.msg_nie_rozumiem");
    else
        last = ratio;
    return ratio;
}

void betweenPoints(const Options& options) {
    std::optional<double> last;
    int n = 0;
    while (const auto gora = host::gcedGetPoint(T("spadek.prompt_gora"))) {
        const auto dol = pickLowerEnd(*gora, options.h);
        if (!dol) break;
        const host::GcGePoint2d from{gora.value.x, gora.value.y}, to{dol->x, dol->y};
        const double length = host::distance(from, to);
        const auto ratio =
            options.tryb == Mode::kFromHeights ? slopeFromHeights(length, options) : askSlope(options.jed, last);
        if (!ratio) continue;
        if (length < kShortest) {
            sayFailed("spadek.msg_pominieto_dh");
            continue;
        }
        if (!insertArrow({*ratio, from, to}, options)) continue;
        say("spadek.msg_wstawiono", {fmt(*ratio, options.jed)});
        ++n;
    }
    say("spadek.msg_gotowe", {n});
}

void spadek() {
    const auto options = panel();
    if (!options) return say("spadek.msg_anulowano");
    if (options->tryb == Mode::kBaseLine) return againstBaseLine(*options);
    if (options->tryb == Mode::kLines) return fromLines(*options);
    betweenPoints(*options);
}

void spadek_test() {
    const auto test = selftest();
    for (const auto& line : test.log) host::gcutPrintf("\n" + line);
    host::gcutPrintf(support::fill("\n[SPADEK TEST] %d OK / %d FAIL.", test.passed, test.failed));
    if (!test.failed) host::gcutPrintf("\n  Matematyka spadku sprawna. Rysowanie mozna testowac (ORVE_SPADEK).");
}

}  // namespace
}  // namespace orve_slope_impl

extern "C" void orve_slope_impl_load() {
    orve_ui_core::addQuiet(
        {"ORVE_SPADEK_TEST", "ORVE_SLOPE_TEST", &orve_slope_impl::spadek_test, "spadek.msg_blad_test"});
    orve_ui_core::add({"ORVE_SPADEK", "ORVE_SLOPE", &orve_slope_impl::spadek, "spadek.msg_blad_ogolny"});
}
