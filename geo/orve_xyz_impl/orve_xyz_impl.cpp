#include <algorithm>
#include <array>
#include <ranges>
#include <set>

#include "drawing.h"
#include "host/commandline.h"
#include "host/variables.h"
#include "layout.h"
#include "orve_cad_core.h"
#include "orve_reactive_core.h"
#include "orve_texts.h"
#include "orve_ui_core.h"
#include "orve_xlsx_core.h"
#include "reading.h"
#include "support/format.h"
#include "support/text.h"

// Brings surveyed points into the drawing: from a list as instruments and offices write it, each with its label.
namespace orve_xyz_impl {
namespace {

using orve_texts::T;
using orve_ui_core::say, orve_ui_core::sayFailed;

constexpr std::size_t MAX_KONTROLA = 2000;  // more points would make the import and each refresh slow

// The grids of the market that was active when the add-on was loaded.
const XyzData& dane() {
    static const auto& chosen = orve_data::xyz(orve_market::rynek());
    return chosen;
}

std::optional<std::string> chooseFile() {
    auto file = orve_ui_core::askForFile({T("xyz.dialog_wybor_pliku"), "xlsx;csv;txt", T("xyz.prompt_sciezka")});
    if (file && !file->empty()) return file;
    say(file ? "xyz.anulowano" : "xyz.anulowano_brak_pliku");
    return {};
}

std::optional<List> readList(const std::string& path) {
    auto list = wczytaj(path);
    if (!list) {
        sayFailed("xyz.blad_otworz_plik", {path});
        return {};
    }
    if (list->typ == Kind::kOldWorkbook) {
        sayFailed("xyz.xls_stary_1");
        say("xyz.xls_stary_2");
        return {};
    }
    if (list->typ == Kind::kWorkbook) say("xyz.info_skoroszyt");
    return list;
}

// What the content leaves open, the user decides.
std::optional<Format> settleFormat(const std::vector<Row>& wiersze) {
    auto [fmt, opis, example] = wykryj_format(wiersze, dane());
    if (!fmt) {
        say("xyz.info_opis", {opis});
        if (example) {
            say("xyz.pierwszy_wiersz", {support::join(*example | std::views::take(4), "  ")});
            say("xyz.wybor_numer", {example->front()});
            say("xyz.wybor_wspolrzedna", {example->front()});
        }
        static constexpr std::array<std::string_view, 2> kAnswers = {"xyz.kw_numer", "xyz.kw_wspolrzedna"};
        const auto answer = orve_ui_core::askKeyword("xyz.prompt_pierwsza_kolumna_tpl", kAnswers);
        if (!answer) {
            say("xyz.anulowano");
            return {};
        }
        const auto n = liczba_kolumn(wiersze);
        fmt = format(n, *answer == 0);
        opis = support::fill(T("xyz.opis_wybor_uzytkownika"), n);
    }
    say("xyz.rozpoznany_format", {fmt->nazwa(), opis});
    say(fmt->hasHeight ? "xyz.z_wczytuje" : "xyz.z_brak");
    return fmt;
}

void showSkipped(const std::vector<Skipped>& pominiete, std::ptrdiff_t most) {
    for (const auto& [nr_wiersza, powod, tresc] : pominiete | std::views::take(most))
        say("xyz.linia_pominieta", {nr_wiersza, powod, tresc});
}

// Whether the first coordinate is the northing. The user is asked only when both orders are possible.
bool settleAxisOrder(const std::vector<Point>& punkty) {
    std::vector<Pair> pary;
    pary.reserve(punkty.size());
    for (const auto& point : punkty) pary.push_back({point.a, point.b});
    const auto warianty = wykryj_uklad(pary, dane());
    if (warianty.empty()) {
        say("xyz.uklad_nierozpoznany");
        return false;
    }
    const auto& best = warianty.front();
    const auto other = std::ranges::find(warianty, !best.swap, &Variant::swap);
    if (other == warianty.end()) {
        std::vector<std::string_view> names;
        names.reserve(warianty.size());
        for (const auto& variant : warianty) names.push_back(variant.grid->name);
        say("xyz.uklad_wykryto", {support::join(names, " / ")});
        if (best.swap) say("xyz.uklad_zamiana");
        return best.swap;
    }

    static constexpr std::array<std::string_view, 2> kAnswers = {"xyz.kw_tak", "xyz.kw_zamien"};
    say("xyz.osie_niejednoznaczne");
    for (const auto& [grid, swap, frac] : {best, *other}) {
        const auto [a, b] = pary.front();
        const auto [lat, lon] = swap ? do_geo(b, a, *grid) : do_geo(a, b, *grid);
        say("xyz.osie_wiersz", {T(kAnswers[swap]), grid->name, lat / support::kDegree, lon / support::kDegree});
    }
    say("xyz.osie_legenda_tpl", {T(kAnswers[0]), T(kAnswers[1])});
    return orve_ui_core::askKeyword("xyz.prompt_zamien_osie_tpl", kAnswers) == 1;
}

// Crosses that keep their size on the screen; as dots, the points could not be seen.
void makePointsVisible() try {
    host::gcedSetVar("PDMODE", std::int64_t{3});
    host::gcedSetVar("PDSIZE", -2.0);
} catch (const std::exception&) {
    // They look as the user has set it, and the import goes on.
}

// Lets a later refresh show which points were moved by hand since.
void oznacz_do_kontroli(std::span<const host::GcDbObjectId> oidy) {
    int oznaczone = 0;
    std::string powod;
    if (oidy.size() > MAX_KONTROLA) {
        powod = support::fill(T("xyz.kontrola_za_duzo"), oidy.size(), MAX_KONTROLA);
        oidy = {};
    }
    for (const auto oid : oidy) {
        const auto handle = orve_reactive_core::handle_z_oid(oid);
        if (handle && orve_reactive_core::zapisz_reakt(oid, "XYZPKT", {*handle}).ok) ++oznaczone;
    }
    if (oznaczone) powod = support::fill(T("xyz.kontrola_ok"), oznaczone);
    if (!powod.empty()) host::gcutPrintf("\n" + powod);
}

// One group for each import, so that a corrected list can take the place of the old one.
void grupuj(std::span<const host::GcDbObjectId> ids, std::string_view path) try {
    if (ids.empty()) return say("xyz.grupa_blad", {T("xyz.grup_brak_encji")});
    const auto refused = [](std::string_view powod) {
        say("xyz.grupa_blad", {powod});
        say("xyz.grupa_reczne");
    };
    auto groups = host::gcdbWorkingDatabase()->getGroupDictionary(host::GcDb::kForWrite);
    if (!groups) return refused(T("xyz.grup_brak_slownika"));
    const auto nazwa = nazwa_grupy(**groups, path);
    auto group = host::GcDbGroup::make(T("xyz.grupa_opis"), true);
    if (auto stored = groups->setAt(nazwa, *group); !stored)
        return refused(support::fill(T("xyz.grup_setat"), host::statusText(stored.status)));
    if (auto status = group->append(ids); status != host::Gcad::eOk) return refused(host::statusText(status));
    say("xyz.grupa_ok", {nazwa});
    say("xyz.grupa_hint_1");
    say("xyz.grupa_hint_2");
} catch (const std::exception& error) {
    say("xyz.grupa_pominieta", {support::kindOf(error), error.what()});
    say("xyz.punkty_sa");
}

void importxyz() {
    const auto path = chooseFile();
    if (!path) return;
    const auto list = readList(*path);
    if (!list) return;
    const auto fmt = settleFormat(list->wiersze);
    if (!fmt) return;
    auto [punkty, pominiete] = rozbierz(list->wiersze, *fmt);
    if (list->typ == Kind::kWorkbook)
        for (auto& point : punkty) point.label = orve_xlsx_core::asShown(std::move(point.label));
    if (punkty.empty()) {
        sayFailed("xyz.zero_wierszy", {fmt->nazwa(), pominiete.size()});
        showSkipped(pominiete, 3);
        say("xyz.sprawdz_format");
        return;
    }
    const bool swap = settleAxisOrder(punkty);

    auto space = orve_cad_core::otworz_model_space();
    if (!space) return sayFailed("xyz.blad_model");
    const auto inserted = insertPoints(*space, punkty, swap);
    space.close();

    makePointsVisible();
    say("xyz.wstawiono_punkty", {inserted.punkty.size(), fmt->nazwa()});
    oznacz_do_kontroli(inserted.punkty);
    grupuj(inserted.all, *path);
    if (!pominiete.empty()) say("xyz.pominieto_naglowek", {pominiete.size()});
    showSkipped(pominiete, 5);
    if (pominiete.size() > 5) say("xyz.pominieto_dalsze", {pominiete.size() - 5});
    std::set<std::string_view> labels;
    for (const auto& point : punkty) labels.insert(point.label);
    if (const auto dubli = punkty.size() - labels.size()) say("xyz.dubli", {dubli});
    say("xyz.zoom_hint");
}

}  // namespace
}  // namespace orve_xyz_impl

extern "C" void orve_xyz_impl_load() {
    orve_xyz_impl::dane();
    orve_ui_core::add({"ORVE_XYZ", "ORVE_XYZ", &orve_xyz_impl::importxyz, "xyz.blad_ogolny"});
}
