#include <algorithm>
#include <cmath>
#include <iostream>

#include "orve_circuit_core.h"
#include "support/error.h"
#include "support/format.h"

// Circuits worked out by hand, and what must hold for all of them.
namespace orve_circuit_core {
namespace {

using namespace orve_circuit_data;
using support::fill;
using support::Value;

void check(bool holds, const std::string& message = {}) {
    if (!holds) throw support::Error("AssertionError", message);
}
bool near(double a, double b, double tolerance) { return std::abs(a - b) < tolerance; }

Value reasons(const Protection& p) { return Value::List{{p.powody.begin(), p.powody.end()}}; }
std::string text(const Protection& p) {
    return shown(
        Value::Map{{{"ok", p.ok}, {"w14_1", p.w14_1}, {"w14_2", p.w14_2}, {"I2", p.I2}, {"powody", reasons(p)}}});
}
std::string text(const Drop& d) {
    return shown(Value::Map{
        {{"dU_V", d.dU_V}, {"dU_proc", d.dU_proc}, {"prog_proc", d.prog_proc}, {"ok", d.ok}, {"R", d.R}, {"X", d.X}}});
}
std::string text(const CrossSection& c) {
    return shown(Value::Map{{{"s_min_mm2", c.s_min_mm2}, {"s_std_mm2", c.s_std_mm2 ? Value(*c.s_std_mm2) : Value()}}});
}

constexpr Circuit kBase{.Ib = 20, .L = 50, .network = {.cosfi = 0.95, .U = 400}};
constexpr Cable kCable{.s = 4, .x0 = 0};
double drop(const Circuit& circuit, const Cable& cable = kCable) { return spadek_napiecia(circuit, cable).dU_proc; }

// The base circuit with one thing changed.
Circuit with(double Circuit::*field, double value) {
    Circuit changed = kBase;
    changed.*field = value;
    return changed;
}
Circuit with(auto Network::*field, auto value) {
    Circuit changed = kBase;
    changed.network.*field = value;
    return changed;
}

void checkWorkedCases() {
    auto protection = sprawdz_zabezpieczenie(18, 20, 27);
    check(protection.ok, text(protection));
    protection = sprawdz_zabezpieczenie(18, 30, 27);
    check(!protection.ok && !protection.w14_1, text(protection));
    protection = sprawdz_zabezpieczenie(25, 25, 27);
    check(protection.ok, text(protection));

    auto fall = spadek_napiecia(kBase, kCable);
    check(near(fall.dU_proc, 1.836, 0.01), text(fall));
    check(fall.ok, text(fall));
    check(near(prog_spadku_proc(50), 4, 1e-9));
    check(near(prog_spadku_proc(300), 4.5, 1e-9));
    const auto least = min_przekroj(with(&Network::prog, 4.0));
    check(near(least.s_min_mm2, 1.836, 0.01) && least.s_std_mm2 == 2.5, text(least));
    fall = spadek_napiecia(kBase, {.s = least.s_min_mm2, .x0 = 0});
    check(near(fall.dU_proc, 4, 0.02), text(fall));
}

void checkProportions() {
    const double base = drop(kBase);
    check(near(drop(with(&Circuit::L, 100.0)), 2 * base, 0.002), "dwa razy dluzej = dwa razy wiekszy spadek");
    check(near(drop(with(&Circuit::Ib, 40.0)), 2 * base, 0.002), "dwa razy wiekszy prad = dwa razy wiekszy spadek");
    check(near(drop(kBase, {.s = 8, .x0 = 0}), base / 2, 0.002), "dwa razy grubszy przewod = polowa spadku");
    check(near(drop(with(&Network::U, 800.0)), base / 2, 0.002), "dwa razy wyzsze napiecie = polowa spadku");
    const double aluminium = drop(with(&Network::material, "Al"));
    check(aluminium > base, "aluminium ma wiekszy spadek niz miedz (mniejsza konduktywnosc)");
    check(near(aluminium / base, *find(GAMMA, "Cu") / *find(GAMMA, "Al"), 0.001), "stosunek Al/Cu = gamma_Cu/gamma_Al");

    Circuit single = with(&Network::faza, 1);
    const double sameVoltage = drop(single);
    single.network.U = 230;
    const double one = drop(single), expected = 2 / std::sqrt(3.0) * (400.0 / 230);
    check(near(one, 3.688, 0.002), fill("obwod jednofazowy: 3,688%% (jest %s)", one));
    check(near(one / base, expected, 0.002),
          fill("stosunek 1-faz / 3-faz = 2/sqrt3 * 400/230 = %.4f (jest %.4f)", expected, one / base));
    check(near(sameVoltage / base, 2 / std::sqrt(3.0), 0.002), "przy tym samym U stosunek to dokladnie 2/sqrt3");
    check(drop(with(&Circuit::Ib, 0.0)) == 0, "zerowy prad = zerowy spadek");
    for (const double L : {1.0, 10.0, 100.0, 1000.0})
        for (const double s : PRZEKROJE_STD)
            check(drop(with(&Circuit::L, L), {.s = s, .x0 = 0}) >= 0, fill("spadek nigdy ujemny (L=%s s=%s)", L, s));
}

void checkReactance() {
    static_assert(std::size(ZNAK_X) == 2 && ZNAK_X[0].value > 0 && ZNAK_X[1].value < 0);
    const auto loaded = [](std::string_view kind) { return drop(kBase, {.s = 4, .x0 = 0.0001, .obciazenie = kind}); };
    const double base = drop(kBase), inductive = loaded(ZNAK_X[0].key), capacitive = loaded(ZNAK_X[1].key);
    check(capacitive < base && base < inductive,
          fill("znak reaktancji: pojemnosciowe < bez X < indukcyjne (%s < %s < %s)", capacitive, base, inductive));
    const double unknown = loaded("pojemnosciowe");
    check(unknown == inductive, fill("nieznany rodzaj obciazenia = po cichu indukcyjne (%s)", unknown));
    check(loaded("cokolwiek") == inductive, "domyslka dla smiecia = indukcyjne");
    for (const double c : {0.0, 0.5, 0.8, 0.93, 1.0})
        check(near(c * c + sinfi(c) * sinfi(c), 1, 1e-12), fill("cos^2 + sin^2 = 1 (cosfi=%s)", c));
    check(sinfi(-5) == sinfi(0), "cosfi ponizej zera przyciety do 0");
    check(sinfi(5) == sinfi(1) && sinfi(1) == 0, "cosfi powyzej jedynki przyciety do 1");
}

void checkLimit() {
    double previous = -1;
    for (const double L : {0.0, 50.0, 100.0, 100.1, 150.0, 200.0, 300.0, 1000.0, 1000000.0}) {
        const double limit = prog_spadku_proc(L);
        check(limit >= previous - 1e-12, fill("prog nie maleje z dlugoscia (L=%s)", L));
        check(SPADEK_MAX_PROC <= limit && limit <= SPADEK_MAX_PROC + WLZ_DODATEK_MAX + 1e-12,
              fill("prog w granicach 4..4,5%% (L=%s -> %s)", L, limit));
        previous = limit;
    }
    check(near(prog_spadku_proc(100), 4, 1e-12), "na progu 100 m jeszcze bez dodatku");
    check(prog_spadku_proc(101) > 4, "tuz za progiem dodatek juz jest");
    check(near(prog_spadku_proc(1e9), 4.5, 1e-12), "dodatek nie przekracza 0,5%");
}

void checkChoice(const Circuit& circuit) {
    const auto [least, made] = min_przekroj(circuit);
    check(made.has_value(),
          fill("typoszereg wystarcza dla (%s A, %s m, %s)", circuit.Ib, circuit.L, circuit.network.material));
    const double limit = prog_spadku_proc(circuit.L), fall = drop(circuit, {.s = *made, .x0 = 0});
    check(fall <= limit + 1e-9, fill("dobrany %s mm2 spelnia warunek (%s%% <= %s%%)", *made, fall, limit));
    check(*made >= least - 1e-9, "wybrany z typoszeregu nie jest mniejszy od wyliczonego");
    const auto* place = std::ranges::find(PRZEKROJE_STD, *made);
    if (place == PRZEKROJE_STD.begin()) return;
    const double thinner = *(place - 1), more = drop(circuit, {.s = thinner, .x0 = 0});
    check(more > limit, fill("poprzedni przekroj %s mm2 NIE wystarcza (%s%% > %s%%) — dobor nie jest na zapas", thinner,
                             more, limit));
}

void checkChoices() {
    for (const auto& circuit : {
             Circuit{.Ib = 20, .L = 50, .network = {.cosfi = 0.95, .U = 400}},
             Circuit{.Ib = 63, .L = 120, .network = {.cosfi = 0.95, .U = 400}},
             Circuit{.Ib = 16, .L = 30, .network = {.faza = 1, .cosfi = 0.95, .U = 230}},
             Circuit{.Ib = 100, .L = 250, .network = {.material = "Al", .cosfi = 0.95, .U = 400}},
             Circuit{.Ib = 10, .L = 15, .network = {.faza = 1, .cosfi = 0.95, .U = 230}},
         })
        checkChoice(circuit);
    const auto beyond = min_przekroj({.Ib = 400, .L = 5000, .network = {.material = "Al", .cosfi = 0.95, .U = 400}});
    check(!beyond.s_std_mm2, "poza typoszeregiem -> None, nie ostatnia pozycja");
    check(beyond.s_min_mm2 > PRZEKROJE_STD.back(), "wyliczony przekroj przekracza typoszereg");
}

void checkProtectionLimits() {
    auto p = sprawdz_zabezpieczenie(20, 20, 20);
    check(p.w14_1 && p.ok, "IB = In = IZ: oba warunki spelnione granicznie");
    check(near(p.I2, WSPOLCZYNNIK_I2 * 20, 1e-9), "I2 = 1,45 * In");
    p = sprawdz_zabezpieczenie(20.0001, 20, 27);
    check(!p.ok && !p.w14_1 && !p.powody.empty(), "IB tuz powyzej In odpada z powodem");
    p = sprawdz_zabezpieczenie(10, 27.0001, 27);
    check(!p.ok && !p.w14_1, "In tuz powyzej IZ odpada");
    p = sprawdz_zabezpieczenie(0, 0, 0);
    check(p.ok && p.I2 == 0, "same zera: warunki spelnione trywialnie, bez dzielenia przez zero");
    p = sprawdz_zabezpieczenie(50, 40, 10);
    check(!p.ok && p.powody.size() > 1, fill("kilka naruszen = kilka powodow (%r)", reasons(p)));
}

}  // namespace

std::string selftest() {
    checkWorkedCases();
    checkProportions();
    checkReactance();
    checkLimit();
    checkChoices();
    checkProtectionLimits();
    return "OK";
}

}  // namespace orve_circuit_core

extern "C" int orve_circuit_core_selftest() {
    std::cout << "selftest: " << orve_circuit_core::selftest() << '\n';
    return 0;
}
