#include "support/selftest.h"

#include <algorithm>
#include <iostream>

#include "catalogue.h"
#include "orve_texts.h"
#include "support/error.h"
#include "support/format.h"
#include "support/text.h"

namespace orve_texts {
namespace {

using support::fill;
using support::Value;

std::string_view PL(std::string_view key) { return T(key, Market::PL); }

std::string shown(const std::vector<std::string_view>& keys) { return quoted(Value::List{{keys.begin(), keys.end()}}); }

// The key that answers for the i-th word of a prompt.
std::string letter(const std::vector<std::string_view>& words, std::size_t i = 0) {
    return support::upper(skroty_kw(words).skroty.at(i));
}

// Prompts that people answer without reading: they come out as they always did.
void checkPrompts(support::SelfTest& test) {
    const auto sides = PL("pomiar.kw_boki"), distance = PL("pomiar.kw_odleglosc");
    const auto objects = PL("pola.kw_obiekty"), front = PL("kol.kw_nawierzch");
    const std::vector<std::string_view> arrows = {PL("pn.kw_prosta"), PL("pn.kw_strzalka"), PL("pn.kw_romb"),
                                                  PL("pn.kw_wiatr"),  PL("pn.kw_kompas"),   PL("pn.kw_iglica")};
    struct {
        std::string_view name;
        std::vector<Value> values;
        std::string_view prompt;
    } const prompts[] = {
        {"pomiar.prompt_tryb", {sides, distance, sides}, "\nTryb pomiaru [Boki/Odleglosc] <Boki>: "},
        {"pomiar.msg_nieznany_tryb",
         {"X", letter({sides, distance}, 0), sides, letter({sides, distance}, 1), distance},
         "\nNieznany tryb 'X'. Użyj B (Boki) albo O (Odleglosc)."},
        {"pola.prompt_tryb",
         {objects, PL("pola.kw_pomieszczenia"), objects},
         "\nTryb [Obiekty/Pomieszczenia] <Obiekty>: "},
        {"kol.prompt_akcja", {front, PL("kol.kw_naspod"), front}, "\nAkcja [NaWierzch/NaSpod] <NaWierzch>: "},
        {"pn.prompt_styl", {support::join(arrows, "/")}, "Styl [Prosta/Strzalka/Romb/Wiatr/Kompas/Iglica]"},
        {"gml.prompt_baza",
         {PL("gml.opt_baza"), letter({PL("gml.kw_nie")}), PL("gml.opt_oryginal")},
         "\nPrzesunąć do punktu bazowego (zalecane, wsp. są ogromne)? [Enter=tak / N=oryginal]: "},
        {"legw.prompt_tylko_uzyte",
         {letter({PL("legw.kw_tak")}), PL("legw.opt_tak"), PL("legw.opt_wszystkie")},
         "\nTylko użyte warstwy? [T=tak / Enter=wszystkie]: "},
        {"xyz.osie_legenda",
         {PL("xyz.kw_tak"), PL("xyz.kw_zamien")},
         "\n   (Tak = kolumny jak w pliku | Zamien = pierwsza kolumna to X geodezyjny)"},
    };
    for (const auto& [name, values, prompt] : prompts)
        test.check(fill(PL(fill("%s_tpl", name)), values) == prompt, fill("PL bajtowo: %s", name));
}

// What is wrong with a text that its command fills with these values; one without values is shown as it is.
std::string fault(std::string_view text, const std::vector<Value>& values) try {
    if (text.empty()) return "brak";
    const auto shown = values.empty() ? std::string(text) : fill(text, values);
    if (support::replaceAll(shown, "%%", "").find('%') == std::string::npos) return "";
    return values.empty() ? "placeholder bez argumentow" : "niezuzyty placeholder";
} catch (const support::Error& error) {
    return error.kind() + ": " + error.what();
}

void checkMessages(support::SelfTest& test) {
    const std::pair<std::string_view, std::vector<Value>> messages[] = {
        {"gml.blad_przecinek_tpl", {"pos", "7515,12 5601,3"}},
        {"gml.brak_ukladu_tpl", {2180}},
        {"gml.brak_ukladu_czesc_tpl", {3, 10, 2180}},
        {"gml.pytanie_uklad_tpl", {"2180 = PL-1992", 2180}},
        {"gml.anulowano_uklad", {}},
        {"gml.uklady_opis", {}},
        {"gml.zly_kod_epsg_tpl", {"abc", "2180 = PL-1992"}},
        {"gml.uklad_zalozony_tpl", {2177}},
        {"gml.bilans_tpl", {200, 30, 25, 5}},
        {"gml.warstwy_tpl", {"EGIB_DZIALKI (175) / EGIB_BUDYNKI (12)"}},
        {"gml.bilans_otwory_tpl", {2}},
        {"gml.pominieto_tpl", {170, 200}},
        {"gml.pominieto_typ_tpl", {"EGB_Dzialka", "EGIB_DZIALKI", 100, 20, 80}},
        {"gml.nie_narysowano_tpl", {30, 5, 29, 5}},
        {"legw.bez_znacznika", {}},
        {"legw.odsw_brak_legend", {}},
        {"legw.odsw_brak_warstw_tpl", {"L1", "wszystkie"}},
        {"legw.odsw_zakres_uzywane", {}},
        {"legw.odsw_nie_narysowano_tpl", {"L1"}},
        {"legw.odsw_odswiezona_tpl", {"L1", 12, 40, 38}},
        {"legw.odsw_gotowe_tpl", {2}},
        {"legw.odsw_blad_tpl", {"ValueError", "x"}},
    };
    Value::List faults;
    for (const auto& [key, values] : messages) {
        const auto entry = std::ranges::find(KATALOG, key, &Entry::key);
        for (const Market market : orve_market::RYNKI) {
            const auto found = fault(entry == KATALOG.end() ? "" : entry->text(market), values);
            if (!found.empty()) faults.items.push_back(Value::Tuple{{key, orve_market::code(market), found}});
        }
    }
    test.check(faults.items.empty(), fill("GML/LEGW: %% formatuje sie w PL/DE/RO (%d kluczy)", std::size(messages)),
               quoted(faults));
}

support::SelfTest selftest(const Parity& report) {
    support::SelfTest test{.mark = " FAIL ", .passMark = "  OK  "};
    const auto none = [&](const std::vector<std::string_view>& keys, std::string_view what) {
        test.check(keys.empty(), what, shown(keys));
    };
    const auto& [lackPL, lackDE, lackRO] = report.luki;

    none(lackPL, "kazdy klucz ma PL");
    test.check(T("wspolne.anuluj", Market::PL) == "Anuluj", "T(anuluj, PL) == Anuluj");
    test.check(T("wspolne.anuluj", Market::DE) == "Abbrechen", "T(anuluj, DE) == Abbrechen");
    test.check(T("wspolne.anuluj", Market::RO) == "Anulează", "T(anuluj, RO) == Anulează");
    test.check(T("formatka.a4_poziom", Market::DE) == "A4 (quer)", "T(a4_poziom, DE) przetlumaczone");
    test.check(T("formatka.a4_poziom", Market::RO) == "A4 (peisaj)", "T(a4_poziom, RO) przetlumaczone");
    test.check(T("nie.ma.takiego") == "nie.ma.takiego", "T(nieznany) -> klucz");
    test.check(T("wspolne.anuluj", orve_market::znormalizuj("xx")) == "Anuluj", "T(anuluj, 'xx') -> PL");
    none(lackPL, "parytet PL == wszystkie klucze");
    none(lackDE, "parytet DE: pelne pokrycie");
    none(lackRO, "parytet RO: pelne pokrycie");

    const std::vector<std::string_view> modes = {"Boki", "Odleglosc"}, places = {"NaWierzch", "NaSpod"};
    const auto is = [](const Shortcuts& found, const std::vector<std::string>& skroty, const auto& kolizje) {
        return found.skroty == skroty && std::ranges::equal(found.kolizje, kolizje);
    };
    test.check(is(skroty_kw(modes), {"b", "o"}, std::vector<std::string>()),
               "skroty_kw: rozlaczne pierwsze litery -> 1 znak");
    test.check(is(skroty_kw(places), {"naw", "nas"}, places),
               "skroty_kw: wspolny poczatek -> prefiks + zgloszona kolizja");
    test.check(wybierz_kw("Odleglosc", modes) == 1, "wybierz_kw: pelne slowo");
    test.check(wybierz_kw("o", modes) == 1, "wybierz_kw: skrot jednoliterowy");
    test.check(!wybierz_kw("  ", modes), "wybierz_kw: pusto -> None (domyslnym rzadzi wywolujacy)");
    test.check(!wybierz_kw("xyz", modes), "wybierz_kw: nic nie pasuje -> None");
    const auto place = [&](std::string_view answer) { return wybierz_kw(answer, places, {{1, {"=s"}}}, Market::PL); };
    test.check(place("s") == 1 && !place("strzalka"),
               "wybierz_kw: alias '=s' tylko jako CALE slowo (nie prefiks 'strzalka')");

    checkPrompts(test);
    none(differingPlaceholders(), "parytet placeholderow %s/%d miedzy PL/DE/RO");
    checkMessages(test);
    auto shared = lackDE;
    std::erase_if(shared, [](auto key) { return !key.starts_with("wspolne."); });
    none(shared, "brak luk 'wspolne.*' w DE");
    none(report.nieaktualne, "brak nieaktualnych DE/RO (podpis PL zgodny)");
    return test;
}

}  // namespace
}  // namespace orve_texts

extern "C" int orve_texts_selftest() {
    using namespace orve_texts;
    const auto report = parytet(wczytaj_podpisy(signaturesFile()));
    const auto test = selftest(report);
    const int status = test.printLog();
    const auto& [lackPL, lackDE, lackRO] = report.luki;
    const auto has = [&](const auto& lack) { return report.klucze - lack.size(); };
    std::cout << support::fill("parytet: %d kluczy | pokrycie PL=%d DE=%d RO=%d | luki DE=%d RO=%d\n", report.klucze,
                               has(lackPL), has(lackDE), has(lackRO), lackDE.size(), lackRO.size())
              << support::fill("orve_texts self-test: %d OK, %d FAIL\n", test.passed, test.failed);
    return status;
}
