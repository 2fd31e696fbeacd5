#include <algorithm>
#include <array>
#include <ranges>
#include <set>

#include "drawing.h"
#include "host/commandline.h"
#include "host/commands.h"
#include "layout.h"
#include "orve_cad_core.h"
#include "orve_reactive_core.h"
#include "orve_texts.h"
#include "orve_ui_core.h"
#include "reading.h"
#include "support/format.h"
#include "support/text.h"

// Brings surveyed points into the drawing: from a list as instruments and offices write it, each with its label.
namespace orve_xyz_impl {
namespace {

using orve_texts::T;
using orve_ui_core::powiedz;

constexpr std::size_t MAX_KONTROLA = 2000;  // more points would make the import and each refresh slow

// The grids of the market that was active when the add-on was loaded.
const XyzData& dane() {
    static const auto& chosen = orve_data::xyz(orve_market::rynek());
    return chosen;
}

std::optional<std::string> wybierz_plik() {
    auto plik = orve_ui_core::pytaj_plik({T("xyz.dialog_wybor_pliku"), "xlsx;csv;txt", T("xyz.prompt_sciezka")});
    if (plik && !plik->empty()) return plik;
    powiedz(plik ? "xyz.anulowano" : "xyz.anulowano_brak_pliku");
    return {};
}

std::optional<List> wczytaj_liste(const std::string& path) {
    std::optional<List> list;
    try {
        list = wczytaj(path);
    } catch (const std::exception&) {
        powiedz("xyz.blad_otworz_plik", {path});
        throw;
    }
    if (!list) {
        powiedz("xyz.blad_otworz_plik", {path});
        return {};
    }
    if (list->typ == Kind::kOldWorkbook) {
        powiedz("xyz.xls_stary_1");
        powiedz("xyz.xls_stary_2");
        return {};
    }
    if (list->typ == Kind::kWorkbook) powiedz("xyz.info_skoroszyt");
    return list;
}

// What the content leaves open, the user decides.
std::optional<Format> ustal_format(const List& lista) {
    const auto& wiersze = lista.wiersze;
    auto [fmt, opis, przyklad] = wykryj_format(wiersze, dane(), lista.kolumny_pewne);
    if (!fmt) {
        powiedz("xyz.info_opis", {opis});
        if (przyklad) {
            powiedz("xyz.pierwszy_wiersz", {support::join(*przyklad | std::views::take(4), "  ")});
            powiedz("xyz.wybor_numer", {przyklad->front()});
            powiedz("xyz.wybor_wspolrzedna", {przyklad->front()});
        }
        static constexpr std::array<std::string_view, 2> kAnswers = {"xyz.kw_numer", "xyz.kw_wspolrzedna"};
        const auto answer = orve_ui_core::pytaj_kw("xyz.prompt_pierwsza_kolumna_tpl", kAnswers);
        if (!answer) {
            powiedz("xyz.anulowano");
            return {};
        }
        const auto n = liczba_kolumn(wiersze);
        fmt = format(n, *answer == 0);
        opis = support::fill(T("xyz.opis_wybor_uzytkownika"), n);
    }
    powiedz("xyz.rozpoznany_format", {fmt->nazwa(), opis});
    powiedz(fmt->wysokosc || fmt->nieliczne ? "xyz.z_wczytuje" : "xyz.z_brak");
    return fmt;
}

void pokaz_pominiete(const std::vector<Skipped>& pominiete, std::ptrdiff_t most) {
    for (const auto& [nr_wiersza, powod, tresc] : pominiete | std::views::take(most))
        powiedz("xyz.linia_pominieta", {nr_wiersza, powod, tresc});
}

// Whether the first coordinate is the northing. The user is asked only when both orders are possible.
bool ustal_kolejnosc_osi(const std::vector<Point>& punkty) {
    std::vector<Pair> pary;
    pary.reserve(punkty.size());
    for (const auto& punkt : punkty) pary.push_back({punkt.a, punkt.b});
    const auto warianty = wykryj_uklad(pary, dane());
    if (warianty.empty()) {
        powiedz("xyz.uklad_nierozpoznany");
        return false;
    }
    const auto& best = warianty.front();
    const auto other = std::ranges::find(warianty, !best.swap, &Variant::swap);
    if (other == warianty.end()) {
        std::vector<std::string_view> nazwy;
        nazwy.reserve(warianty.size());
        for (const auto& wariant : warianty) nazwy.push_back(wariant.uklad->name);
        powiedz("xyz.uklad_wykryto", {support::join(nazwy, " / ")});
        if (best.swap) powiedz("xyz.uklad_zamiana");
        return best.swap;
    }

    static constexpr std::array<std::string_view, 2> kAnswers = {"xyz.kw_tak", "xyz.kw_zamien"};
    powiedz("xyz.osie_niejednoznaczne");
    for (const auto& [uklad, swap, frac] : {best, *other}) {
        const auto [a, b] = pary.front();
        const auto [lat, lon] = swap ? do_geo(b, a, *uklad) : do_geo(a, b, *uklad);
        powiedz("xyz.osie_wiersz", {T(kAnswers[swap]), uklad->name, lat / support::kDegree, lon / support::kDegree});
    }
    powiedz("xyz.osie_legenda_tpl", {T(kAnswers[0]), T(kAnswers[1])});
    return orve_ui_core::pytaj_kw("xyz.prompt_zamien_osie_tpl", kAnswers) == 1;
}

// Crosses that keep their size on the screen; as dots, the points could not be seen.
void pokaz_punkty() try {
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
    if (ids.empty()) return powiedz("xyz.grupa_blad", {T("xyz.grup_brak_encji")});
    const auto refused = [](std::string_view powod) {
        powiedz("xyz.grupa_blad", {powod});
        powiedz("xyz.grupa_reczne");
    };
    auto grupy = host::gcdbWorkingDatabase()->getGroupDictionary(host::GcDb::kForWrite);
    if (!grupy) return refused(T("xyz.grup_brak_slownika"));
    const auto nazwa = nazwa_grupy(**grupy, path);
    auto grupa = host::GcDbGroup::make(T("xyz.grupa_opis"), true);
    if (auto stored = grupy->setAt(nazwa, *grupa); !stored)
        return refused(support::fill(T("xyz.grup_setat"), host::statusText(stored.status)));
    if (auto status = grupa->append(ids); status != host::Gcad::eOk) return refused(host::statusText(status));
    powiedz("xyz.grupa_ok", {nazwa});
    powiedz("xyz.grupa_hint_1");
    powiedz("xyz.grupa_hint_2");
} catch (const std::exception& error) {
    powiedz("xyz.grupa_pominieta", {support::kindOf(error), error.what()});
    powiedz("xyz.punkty_sa");
}

void importxyz() {
    const auto path = wybierz_plik();
    if (!path) return;
    auto lista = wczytaj_liste(*path);
    if (!lista) return;
    leaveOutExtraColumns(lista->wiersze, dane());
    const auto fmt = ustal_format(*lista);
    if (!fmt) return;
    const auto [punkty, pominiete] = rozbierz(lista->wiersze, *fmt, dane());
    if (punkty.empty()) {
        powiedz("xyz.zero_wierszy", {fmt->nazwa(), pominiete.size()});
        pokaz_pominiete(pominiete, 3);
        powiedz("xyz.sprawdz_format");
        return;
    }
    const bool swap = ustal_kolejnosc_osi(punkty);

    auto space = orve_cad_core::otworz_model_space();
    if (!space) return powiedz("xyz.blad_model");
    const auto inserted = wstaw(*space, punkty, swap);
    space.close();

    pokaz_punkty();
    powiedz("xyz.wstawiono_punkty", {inserted.punkty.size(), fmt->nazwa()});
    oznacz_do_kontroli(inserted.punkty);
    grupuj(inserted.wszystko, *path);
    if (!pominiete.empty()) powiedz("xyz.pominieto_naglowek", {pominiete.size()});
    pokaz_pominiete(pominiete, 5);
    if (pominiete.size() > 5) powiedz("xyz.pominieto_dalsze", {pominiete.size() - 5});
    std::set<std::string_view> etykiety;
    for (const auto& punkt : punkty) etykiety.insert(punkt.label);
    if (const auto dubli = punkty.size() - etykiety.size()) powiedz("xyz.dubli", {dubli});
    powiedz("xyz.zoom_hint");
}

}  // namespace
}  // namespace orve_xyz_impl

extern "C" void orve_xyz_impl_load() {
    orve_xyz_impl::dane();
    orve_ui_core::add({"ORVE_XYZ", "ORVE_XYZ", &orve_xyz_impl::importxyz, "xyz.blad_ogolny"});
}
