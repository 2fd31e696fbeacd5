#include "evaluation.h"

#include <algorithm>

#include "support/format.h"
#include "support/number.h"
#include "support/text.h"

namespace orve_circuit_impl {

using namespace orve_circuit_core;
using support::fill;
using support::fixed;

namespace {

// min_przekroj leaves the reactance out. What the user is told to lay must pass the check, too.
CrossSection suggestion(const Circuit& circuit) {
    const auto passes = [&](double s) { return spadek_napiecia(circuit, {.s = s}).ok; };
    const auto* made = std::ranges::find_if(PRZEKROJE_STD, passes);
    return {min_przekroj(circuit).s_min_mm2, made == PRZEKROJE_STD.end() ? std::nullopt : std::optional(*made)};
}

std::string_view met(bool condition) { return condition ? "OK" : "NIE"; }
std::string_view verdict(const Assessment& w) { return w.ok() ? "OK" : "SPRAWDZ"; }
std::string percent(std::optional<double> value) { return value ? fixed(*value, 2) : "-"; }

std::string circuitLine(const Assessment& w) {
    const auto& [nazwa, Ib, In, Iz, L, s] = w.obwod;
    return support::padRight(nazwa, 10) +
           fill(" IB=%.1f In=%.1f IZ=%.1f | 14.1:%s 14.2:%s | dU=%s%% (prog %.2f%%):%s | -> %s", Ib, In, Iz,
                met(w.zab.w14_1), met(w.zab.w14_2), percent(w.dU_proc), w.prog_proc, met(w.isDropPermitted),
                verdict(w));
}

std::string dropLine(const Assessment& w) {
    auto line = fill("      - spadek %s%% > prog %.2f%%  ", percent(w.dU_proc), w.prog_proc);
    if (!w.mp) return line;
    const auto& [least, made] = *w.mp;
    return line + fill("min. przekroj na spadek: %.2f mm2 (typ. %s)", least,
                       made ? support::general(*made) : "> " + support::general(PRZEKROJE_STD.back()));
}

}  // namespace

Assessment oblicz_obwod(const EnteredCircuit& obwod, const Network& network) {
    const Circuit circuit{obwod.Ib, obwod.L, network};
    Assessment w{.obwod = obwod,
                 .zab = sprawdz_zabezpieczenie(obwod.Ib, obwod.In, obwod.Iz),
                 .dU_proc = {},
                 .prog_proc = support::rounded(network.prog.value_or(prog_spadku_proc(obwod.L)), 3),
                 .isDropPermitted = false};
    if (obwod.L > 0 && obwod.s > 0) {
        const auto drop = spadek_napiecia(circuit, {.s = obwod.s});
        w.dU_proc = drop.dU_proc;
        w.isDropPermitted = drop.ok;
    }
    if (obwod.L > 0 && !w.isDropPermitted) w.mp = suggestion(circuit);
    return w;
}

std::vector<std::string> raport_linie(const std::vector<Assessment>& wyniki, const Network& network) {
    const bool threePhases = network.faza == 3;
    const double nominal = threePhases ? orve_circuit_data::UN_TROJFAZ : orve_circuit_data::UNF_JEDNOFAZ;
    std::vector<std::string> lines{"=== ORVE_OBWOD: dobor obwodu nn (WSPARCIE — ocena projektanta) ===",
                                   fill("Material %s, %s-faz %.0fV, cosfi=%.2f", network.material, threePhases ? 3 : 1,
                                        network.U.value_or(nominal), network.cosfi)};
    for (const auto& w : wyniki) {
        lines.push_back(circuitLine(w));
        for (const auto reason : w.zab.powody) lines.push_back(fill("      - %s", reason));
        if (!w.isDropPermitted) lines.push_back(dropLine(w));
    }
    lines.push_back(
        fill("Podsumowanie: %d/%d obwodow OK.", std::ranges::count_if(wyniki, &Assessment::ok), wyniki.size()));
    return lines;
}

orve_table_core::Table tabela_dane(const std::vector<Assessment>& wyniki) {
    orve_table_core::Table table{.tytul = "Dobór zabezpieczenia i spadek napięcia",
                                 .kolumny = {{"Obwód"},
                                             {"IB[A]"},
                                             {"In[A]"},
                                             {"IZ[A]"},
                                             {"L[m]"},
                                             {"s[mm²]"},
                                             {"14.1"},
                                             {"14.2"},
                                             {"ΔU[%]"},
                                             {"próg[%]"},
                                             {"Werdykt"}},
                                 .h = orve_cad_core::textHeight()};
    host::GcCmColor attention;
    attention.setRGB(200, 30, 30);
    for (const auto& w : wyniki) {
        const auto& [nazwa, Ib, In, Iz, L, s] = w.obwod;
        const support::Value row[] = {
            nazwa,       fixed(Ib, 1),     fixed(In, 1),     fixed(Iz, 1),       fixed(L, 1),
            fixed(s, 1), met(w.zab.w14_1), met(w.zab.w14_2), percent(w.dU_proc), fixed(w.prog_proc, 2),
            verdict(w)};
        for (std::size_t i = 0; i < table.kolumny.size(); ++i) table.kolumny[i].push_back(row[i]);
        table.kolory.push_back(w.ok() ? host::GcCmColor() : attention);
    }
    return table;
}

}  // namespace orve_circuit_impl
