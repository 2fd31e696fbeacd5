#include "support/selftest.h"

#include <algorithm>
#include <array>

#include "host/testing.h"
#include "record.h"
#include "sources.h"
#include "support/error.h"
#include "support/format.h"
#include "support/text.h"

namespace orve_reactive_core {
namespace {

using support::fill;
using support::SelfTest;
using support::Value;

constexpr std::array<std::string_view, 3> kStates{"AKTUALNE", "NIEAKTUALNE", "BRAK"};
std::string_view shown(State state) { return kStates.at(static_cast<std::size_t>(state)); }
Value shown(const Handles& handles) { return Value::List{{handles.begin(), handles.end()}}; }

bool same(const Json& a, const Json& b) { return writeJson(a) == writeJson(b); }

// What is told of an object with this text in its extended data.
Answer answerFor(const std::string& text, std::string_view application = APP) {
    const auto description = host::test::dummy("GcDbText", false);
    description->setXData(std::array{host::resbuf{kRegApp, std::string(application)}, host::resbuf{kStr, text}});
    return stan_z_otwartej(*description);
}

void checkWriter(SelfTest& test) {
    test.check(SEP == '|', fill("separator czlonow payloadu to pionowa kreska (jest %r)", std::string(1, SEP)));
    test.check(SEP_H == ';', fill("separator uchwytow to srednik (jest %r)", std::string(1, SEP_H)));
    test.check(APP == "ORVEREAKT", fill("nazwa aplikacji XData (jest %r)", APP));
    test.check(kRegApp == 1001 && kStr == 1000, "kody grup XData 1001/1000");

    const auto plain = payload_str("SYG", {"2A", "2B"}, {});
    test.check(plain == "SYG|2A;2B", fill("payload doslownie 'SYG|2A;2B' (jest %r)", plain));
    const auto full = payload_str("SYG", {"2A"}, Json::Object{{"j", "m"}});
    test.check(full.starts_with("SYG|2A|") && std::ranges::count(full, '|') == 2,
               fill("payload z parametrami ma trzy czlony (jest %r)", full));
}

void checkParams(SelfTest& test) {
    for (const auto* text :
         {"{}", R"({"jedn": "m"})", R"({"a": 1, "b": [1, 2, 3], "c": {"d": "e"}})",
          R"({"format": "%.2f", "sep": "|", "sep2": ";"})", R"({"z": 0, "f": 1.5, "t": true, "n": null})"}) {
        const auto params = support::readJson(text);
        const auto encoded = enc_params(params);
        test.check(same(dec_params(encoded), params), fill("params round-trip %r", params.value()));
        test.check(encoded.find_first_of("|;") == std::string::npos,
                   fill("b64 nie zawiera separatorow (%r)", params.value()));
    }
    test.check(enc_params({}).empty(), "params None -> pusty czlon");
    test.check(same(dec_params(""), Json::Object()), "pusty czlon -> {}");
    test.check(same(dec_params("to-nie-jest-base64!!!"), Json::Object()), "smiec w 4. czlonie -> {} (nie wyjatek)");
}

void checkRecord(SelfTest& test, const std::string& typ, const Handles& handles, const Json& params) {
    const auto sig = sygnatura_zrodel(handles);
    const auto written = typ + SEP + payload_str(sig, handles, params);
    auto literal = typ + "|" + sig + "|" + support::join(handles, ";");
    if (!params.isNull()) literal += "|" + enc_params(params);
    test.check(written == literal, fill("payload doslowny == zlozony ze stalych (%r vs %r)", written, literal));
    test.check(answerFor(literal).sourceCount == handles.size(),
               fill("czytelnik odtwarza uchwyty z DOSLOWNEGO payloadu (%r)", literal));

    const auto [stan, read, count] = answerFor(written);
    if (handles.empty()) {
        test.check(stan == State::BRAK, fill("bez uchwytow stan = BRAK (%r)", shown(stan)));
    } else {
        test.check(read == typ, fill("czytelnik odtwarza TYP %r (jest %r)", typ, read.value_or("")));
        test.check(count == handles.size(), fill("czytelnik odtwarza %d uchwytow (jest %d)", handles.size(), count));
        test.check(stan == State::AKTUALNE, fill("swiezo zapisana sygnatura = AKTUALNE (%r -> %r)", typ, shown(stan)));
    }

    const auto members = support::split(written, SEP);
    test.check(members.at(0) == typ, "1. czlon = TYP");
    test.check(members.at(1) == sig, "2. czlon = sygnatura");
    test.check(members.at(2) == support::join(handles, ";"), fill("3. czlon = uchwyty %r", shown(handles)));
    if (!params.isNull())
        test.check(members.size() == 4 && same(dec_params(members[3]), params),
                   fill("4. czlon = params %r", params.value()));
}

void checkSignatures(SelfTest& test) {
    const auto foreign = answerFor("POLA|0000000000000000|2A;2B").stan;
    test.check(foreign == State::NIEAKTUALNE, fill("obca sygnatura -> NIEAKTUALNE (jest %r)", shown(foreign)));

    test.check(sygnatura_zrodel({"A"}).size() == 16, "sygnatura ma 16 znakow");
    test.check(sygnatura_zrodel({"A", "B"}) == sygnatura_zrodel({"A", "B"}), "sygnatura deterministyczna");
    test.check(sygnatura_zrodel({"A", "B"}) != sygnatura_zrodel({"B", "A"}), "kolejnosc zrodel ma znaczenie");
    test.check(sygnatura_zrodel({"A"}) != sygnatura_zrodel({"A", "A"}), "liczba zrodel ma znaczenie");
    test.check(!sygnatura_zrodel({}).empty(), "pusta lista zrodel nie wywala sygnatury");
}

void checkDamaged(SelfTest& test) {
    const auto check = [&](const Answer& found, std::string_view name) {
        test.check(found.stan == State::BRAK && found.sourceCount == 0,
                   fill("%s -> BRAK/0 (jest %r/%r)", name, shown(found.stan), found.sourceCount));
    };
    check(stan_z_otwartej(*host::test::dummy("GcDbText", false)), "brak XData");
    check(answerFor(""), "pusta tresc");
    check(answerFor("bez-separatora"), "tresc bez separatora");
    check(answerFor("POLA|"), "sam TYP + separator");
    check(answerFor("POLA|sig"), "legacy 2-czlonowy (bez uchwytow)");
    check(answerFor("POLA|sig|"), "pusty czlon uchwytow");
    test.check(answerFor("POLA|sig|2A", "INNAAPP").stan == State::BRAK, "XData cudzej aplikacji -> BRAK");
}

void checkRecompute(SelfTest& test) {
    {
        const support::Restored restored(RECOMPUTE());
        zarejestruj_recompute("_TEST_", [](auto...) { return true; });
        test.check(RECOMPUTE().contains("_TEST_"), "zarejestruj_recompute wpisuje do rejestru");
    }
    test.check(!RECOMPUTE().contains("_TEST_"), "samotest posprzatal po sobie rejestr");
}

void checkWithoutHost(SelfTest& test) {
    test.check(!zapisz_sygnature({}, "POLA", "x"), "poza CAD zapisz_sygnature -> False");
    test.check(!czytaj_sygnature({}), "poza CAD czytaj_sygnature -> (None, None)");
    test.check(!handle_z_oid({}), "poza CAD handle_z_oid -> None");
    test.check(!oid_z_handle("2A"), "poza CAD _oid_z_handle -> None");
    test.check(odcisk_obiektu("2A") == "BRAK", "poza CAD odcisk -> BRAK");
    test.check(!czytaj_reakt({}), "poza CAD czytaj_reakt -> (None,None,None)");
    const auto [stan, typ, count] = stan_aktualnosci({});
    test.check(stan == State::BRAK && !typ && count == 0, "poza CAD stan_aktualnosci -> BRAK");
    test.check(same(czytaj_params({}), Json::Object()), "poza CAD czytaj_params -> {}");
    test.check(!zapisz_reakt({}, "POLA", {"2A"}).ok, "poza CAD zapisz_reakt -> (False, sig)");
    test.check(recompute_i_rebaseline({}) == Recomputed::BRAK, "poza CAD recompute -> BRAK");
}

void checkOwnSignatures(SelfTest& test) {
    const support::Restored restored(SYGNATURA());
    zarejestruj_sygnature("TESTSYG", [](const Handles&, const Json& params) {
        const auto* k = params.find("k");
        return fill("S-%s", k ? k->value() : Value());
    });
    const auto stan = [](const std::string& typ, std::string_view sig) {
        return answerFor(typ + SEP + payload_str(sig, {}, Json::Object{{"k", 1}})).stan;
    };
    test.check(stan("TESTSYG", "S-1") == State::AKTUALNE, "sygnatura wlasna zgodna -> AKTUALNE (bez uchwytow)");
    test.check(stan("TESTSYG", "S-stara") == State::NIEAKTUALNE, "sygnatura wlasna rozna -> NIEAKTUALNE");
    test.check(stan("INNYTYP", "x") == State::BRAK, "typ bez rejestracji i bez uchwytow -> BRAK (jak dotad)");
    zarejestruj_sygnature("TESTBLAD", [](auto...) -> std::string { throw support::ValueError("brak"); });
    test.check(sygnatura_typu("TESTBLAD", {}, {}) == "BLAD-SYG", "wyjatek w sygnaturze -> BLAD-SYG, nie wywrotka");
}

SelfTest selftest() {
    SelfTest test;
    checkWriter(test);
    checkParams(test);
    checkRecord(test, "POLA", {"2A", "2B", "3C"}, {});
    checkRecord(test, "ZLICZ", {"FF"}, Json::Object{{"jedn", "m2"}});
    checkRecord(test, "DL", {"1", "2", "3", "4", "5"}, Json::Object{{"sep", "|"}});
    checkRecord(test, "SCHODY", {}, {});
    checkSignatures(test);
    checkDamaged(test);
    checkRecompute(test);
    if (!host::hostPresent()) checkWithoutHost(test);
    checkOwnSignatures(test);
    return test;
}

}  // namespace
}  // namespace orve_reactive_core

extern "C" int orve_reactive_core_selftest() {
    return orve_reactive_core::selftest().printSummary("orve_reactive_core");
}
