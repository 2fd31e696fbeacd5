#include <algorithm>
#include <utility>
#include <vector>

#include "area.h"
#include "counting.h"
#include "criteria.h"
#include "host/commandline.h"
#include "host/commands.h"
#include "host/database.h"
#include "options.h"
#include "orve_boot.h"
#include "orve_cad_core.h"
#include "orve_reactive_core.h"
#include "orve_table_core.h"
#include "orve_texts.h"
#include "orve_ui_core.h"
#include "recipe.h"

// Counts objects by layer, block or type into a table, which keeps its recipe and can be counted anew where it stands.
namespace orve_count_impl {

using orve_cad_core::Columns;
using orve_texts::T;
using orve_ui_core::say;
using support::fill;

namespace {

constexpr std::string_view ORVE_VER = "2026-09-18";

// What was counted, the most frequent first.
struct Result {
    std::vector<std::pair<std::string, int>> wiersze;
    int suma = 0;
};
Result wynik(const Count& count) {
    Result result{{count.liczniki.begin(), count.liczniki.end()}};
    std::ranges::sort(result.wiersze, {}, [](auto& row) { return std::pair(-row.second, row.first); });
    for (const auto& [key, number] : result.wiersze) result.suma += number;
    return result;
}

struct Headings {
    std::string_view klucz, number;
};
// The result as a table; `shown` gives what stands there for a key.
Columns kolumny(const Result& result, Headings headings, std::string_view (*shown)(std::string_view)) {
    Columns columns{{headings.klucz}, {headings.number}};
    const auto add = [&](std::string_view key, int number) {
        columns[0].emplace_back(key);
        columns[1].emplace_back(number);
    };
    for (const auto& [key, number] : result.wiersze) add(shown(key), number);
    add(T("pola.tab_suma"), result.suma);
    return columns;
}
std::string_view asCounted(std::string_view key) { return key; }

orve_table_core::Table tableOf(const Result& result, std::string_view tryb, std::string_view etykieta, double h) {
    orve_table_core::Table table{
        .tytul = fill(T("zlicz.tab_tytul"), etykieta),
        .kolumny = kolumny(result, {etykieta, T("zlicz.tab_liczba")}, tryb == "typ" ? &typ_out : &asCounted),
        .h = h,
        .min_znaki = {0, 6}};
    if (tryb == "blok")
        for (const auto& [nazwa, number] : result.wiersze) table.bloki.push_back(nazwa);
    return table;
}

// The count command

std::optional<Options> askForOptions() {
    Options options;
    const auto shown = panel(options);
    if (shown == support::Shown::kConfirmed) return options;
    const auto tryb = shown == support::Shown::kNoDisplay ? pytaj_tryb() : std::nullopt;
    return tryb ? std::optional(Options{*tryb}) : std::nullopt;
}

struct Scope {
    std::string code, source;
    Count count;
};
Scope pickAndCount(std::string_view tryb) {
    say("zlicz.wskaz_obiekty");
    const auto picked = host::gcedSSGet();
    if (picked && !picked.value.empty())
        return {"S", fill(T("zlicz.zrodlo_selekcja"), picked.value.size()), zlicz(picked.value, tryb)};
    say("zlicz.caly_ms");
    return {"M", std::string(T("zlicz.zrodlo_modelspace")), zlicz(modelSpaceObjects(), tryb)};
}

void printSummary(const Result& result, std::string_view source) {
    say("zlicz.anulowano_brak_punktu");
    for (const auto& [key, number] : result.wiersze) host::gcutPrintf(fill("\n  %-24s %d", key, number));
    say("zlicz.konsola_suma", {result.suma, result.wiersze.size(), source});
}

// The label of the table, with the letter of the frame round what was selected.
std::string withArea(std::string_view etykieta, const Scope& scope, double h) try {
    const auto litera = scope.code == "S" ? rysuj_obwiednie(scope.count.uchwyty, h) : std::nullopt;
    return litera ? support::fill(T("zlicz.obszar_suffix"), etykieta, *litera) : std::string(etykieta);
} catch (const std::exception& error) {
    orve_boot::blad("ORVE_ZLICZ.obwiednia", error);
    return std::string(etykieta);
}

bool zapisz_przepis(host::GcDbObjectId table, const Scope& scope, std::string_view tryb, double h) {
    Recipe przepis{std::string(tryb), scope.code, h};
    if (scope.code == "S") przepis.uchwyty = scope.count.uchwyty;
    return orve_reactive_core::zapisz_sygnature(table, ZLICZ_TYP, asText(przepis));
}

void countObjects() {
    const auto options = askForOptions();
    if (!options) return say("zlicz.anulowano");
    const auto tryb = options->tryb;
    const auto scope = pickAndCount(tryb);
    const auto result = wynik(scope.count);
    if (result.wiersze.empty()) return say(tryb == "blok" ? "zlicz.brak_blokow" : "zlicz.brak_obiektow");

    const auto point = orve_ui_core::pytaj_punkt(T("zlicz.prompt_punkt"));
    if (!point) return printSummary(result, scope.source);
    const auto h = options->h ? options->h : pytaj_wysokosc(2.5);
    if (!h) return say("zlicz.anulowano");

    const auto label = withArea(etykieta(tryb), scope, *h);
    const auto drawn = orve_table_core::rysuj_tabele({point->x, point->y}, tableOf(result, tryb, label, *h));
    if (!drawn) return orve_ui_core::sayFailed("zlicz.blad_modelspace");
    const bool recorded = drawn.table && zapisz_przepis(*drawn.table, scope, tryb, *h);

    orve_boot::wbanner(fill("=== ORVE_ZLICZ v%s ===", ORVE_VER));
    say("zlicz.msg_kryterium_zrodlo", {label, scope.source});
    say("zlicz.msg_pozycji_suma", {result.wiersze.size(), result.suma, scope.count.pominiete});
    say("zlicz.msg_tabela_wstawiona", {result.wiersze.size()});
    if (recorded && tryb != "blok") say("zlicz.msg_odswiez_hint");
    orve_cad_core::zaproponuj_arkusz(kolumny(result, {label, T("zlicz.arkusz_kol_liczba")}, &asCounted),
                                     {.baza = "zestawienie",
                                      .tytul = T("zlicz.arkusz_nazwa"),
                                      .stopka = fill(T("zlicz.arkusz_zrodlo"), scope.source)});
}

// The refresh

struct Counted {
    host::GcDbObjectId table;
    Recipe przepis;
};
// Those of the space that the user works in.
std::vector<Counted> tabele_zlicz() {
    std::vector<Counted> found;
    orve_boot::attempt(kModule, "przerwano przegladanie rysunku — czesc zestawien moze sie nie odswiezyc", [&] {
        const auto space = host::gcdbWorkingDatabase()->getCurrentSpace(host::GcDb::kForRead);
        if (!space) return space.status;
        for (const auto& entity : space.value->entities()) {
            const auto record = orve_reactive_core::ma_nasza_xdata(*entity);
            if (!record || record->typ != ZLICZ_TYP) continue;
            if (auto przepis = readRecipe(record->sygnatura))
                found.push_back({entity->objectId(), std::move(*przepis)});
        }
        return host::Gcad::eOk;
    });
    return found;
}

bool refresh(const Counted& counted) {
    const auto& [tryb, scope, h, uchwyty] = counted.przepis;
    const auto result = wynik(zlicz(scope == "S" ? stillThere(uchwyty) : modelSpaceObjects(), tryb));
    return !result.wiersze.empty() &&
           orve_table_core::aktualizuj_tabele(counted.table, tableOf(result, tryb, etykieta(tryb), h));
}

void zlicz_odswiez() {
    const auto tables = tabele_zlicz();
    if (tables.empty()) return say("zlicz.odsw_brak");
    int done = 0, blocks = 0, failed = 0;
    for (const auto& counted : tables)
        if (counted.przepis.tryb == "blok")  // small pictures of blocks cannot be written anew
            ++blocks;
        else
            ++(refresh(counted) ? done : failed);
    say("zlicz.odsw_ok", {done});
    if (blocks > 0) say("zlicz.odsw_blok", {blocks});
    if (failed > 0) say("zlicz.odsw_blad", {failed});
    if (failed > 0 && done == 0) host::commandFailed();
}

}  // namespace
}  // namespace orve_count_impl

extern "C" void orve_count_impl_load() {
    using namespace orve_count_impl;
    orve_ui_core::add({"ORVE_ZLICZ_ODSWIEZ", "ORVE_COUNT_REFRESH", &zlicz_odswiez, "zlicz.blad_odswiez"});
    orve_ui_core::add({"ORVE_ZLICZ", "ORVE_COUNT", &countObjects, "zlicz.blad_ogolny"});
}
