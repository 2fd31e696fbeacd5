#include <algorithm>
#include <cmath>

#include "orve_stairs_core.h"
#include "orve_texts.h"
#include "support/format.h"

namespace orve_stairs_core {
namespace {

using orve_data::Market;
using orve_texts::T;
using support::fill;
using support::Value;

// A length that misses its limit by less than this keeps it.
constexpr double kTolerance = 1e-6;
bool isAtMost(double length, double limit) { return length <= limit + kTolerance; }
bool isAtLeast(double length, double limit) { return length >= limit - kTolerance; }

Verdict verdict(bool holds) { return holds ? Verdict::kMeets : Verdict::kBreaks; }

// Something measured that has one limit.
struct Keys {
    std::string_view nazwa, komunikat, fix;
};
Check limited(Market r, const Keys& keys, bool holds, const Value& found, const Value& limit,
              std::string_view paragraf) {
    return {T(keys.nazwa, r), verdict(holds), fill(T(keys.komunikat, r), found, limit), paragraf,
            fill(T(keys.fix, r), limit)};
}

Check blondel(const StairsData& dane, double h, double s) {
    constexpr double kBeyond = 0.5;  // cm on either side
    const auto [min, max, cel] = dane.BLONDEL;
    const double b = 2 * h + s;
    return {T("schody.chk_blondel", dane.RYNEK), verdict(b >= min - kBeyond && b <= max + kBeyond),
            fill(T("schody.msg_blondel", dane.RYNEK), fmt(b), fmt(min), fmt(max)), dane.PARAGRAFY.blondel,
            fill(T("schody.fix_blondel", dane.RYNEK), fmt(min), fmt(max))};
}

// Outdoors one limit holds for all categories.
Check risers(const StairsData& dane, const StairsData::Category& kat, int n, bool zewnetrzne) {
    const auto r = dane.RYNEK;
    const auto clause = dane.PARAGRAFY.stopni;
    const int outdoors = dane.PROGI.max_stopni_zewn, practical = dane.PROGI.prakt_limit_bieg;
    if (zewnetrzne)
        return limited(r, {"schody.chk_stopni_zewn", "schody.msg_stopni_zewn", "schody.fix_stopni_zewn"}, n <= outdoors,
                       n, outdoors, clause);
    if (kat.max_st)
        return limited(r, {"schody.chk_stopni", "schody.msg_stopni_max", "schody.fix_stopni_max"}, n <= *kat.max_st, n,
                       *kat.max_st, clause);
    if (n > practical)
        return {T("schody.chk_stopni", r), Verdict::kWarning, fill(T("schody.msg_stopni_uwaga", r), n, practical),
                clause};
    return {T("schody.chk_stopni", r), Verdict::kInformation, fill(T("schody.msg_stopni_nolimit", r), n), clause};
}

Check balustrade(const StairsData& dane, const StairsData::Category& kat, std::optional<double> height) {
    const auto r = dane.RYNEK;
    const auto name = T("schody.chk_balustrada", r);
    const auto clause = dane.PARAGRAFY.balustrada;
    const auto gap = kat.przeswit ? fill(T("schody.msg_przeswit_max", r), fmt(*kat.przeswit))
                                  : std::string(T("schody.msg_przeswit_off", r));
    if (!height)
        return {name, Verdict::kInformation, fill(T("schody.msg_balustrada_info", r), fmt(kat.balust), gap), clause};
    return {name, verdict(isAtLeast(*height, kat.balust)),
            fill(T("schody.msg_balustrada_akt", r), fmt(*height), fmt(kat.balust), gap), clause,
            fill(T("schody.fix_balustrada", r), fmt(kat.balust))};
}

}  // namespace

std::vector<Check> ocena_normy(const StairsData& dane, std::string_view kat_key, const Flight& flight) {
    const auto& kat = dane.wt(kat_key);
    const auto& progi = dane.PROGI;
    const auto& par = dane.PARAGRAFY;
    std::vector<Check> out;
    const auto least = [&](const Keys& keys, std::optional<double> length, double limit, std::string_view paragraf) {
        if (length)
            out.push_back(limited(dane.RYNEK, keys, isAtLeast(*length, limit), fmt(*length), fmt(limit), paragraf));
    };

    if (flight.h)
        out.push_back(limited(dane.RYNEK, {"schody.chk_h", "schody.msg_h", "schody.fix_h"},
                              isAtMost(*flight.h, kat.h_max), fmt(*flight.h), fmt(kat.h_max), par.h));
    least({"schody.chk_s", "schody.msg_s", "schody.fix_s"}, flight.s, progi.s_min, par.s_prakt);
    if (flight.zewnetrzne && std::ranges::count(progi.s_zewn_kategorie, kat_key))
        least({"schody.chk_s_zewn", "schody.msg_s_zewn", "schody.fix_s_zewn"}, flight.s, progi.s_min_zewn_wielorodz,
              par.s_zewn);
    if (flight.h && flight.s) out.push_back(blondel(dane, *flight.h, *flight.s));
    least({"schody.chk_szer", "schody.msg_szer", "schody.fix_szer"}, flight.szer, kat.min_szer, par.szer);
    least({"schody.chk_spocznik", "schody.msg_spocznik", "schody.fix_spocznik"}, flight.spocznik, kat.min_spocz,
          par.spocznik);
    if (flight.n_bieg) out.push_back(risers(dane, kat, *flight.n_bieg, flight.zewnetrzne));
    out.push_back(balustrade(dane, kat, flight.balust_akt));
    return out;
}

double pochylnia_max_nach(const StairsData& dane, double wys_cm, bool wewn) {
    const auto& progi = dane.POCHYLNIA;
    if (wys_cm <= progi.prog1_wys) return progi.prog1_nach;
    if (wys_cm <= progi.prog2_wys) return wewn ? progi.prog2_nach_wewn : progi.prog2_nach_zewn;
    return wewn ? progi.prog3_nach_wewn : progi.prog3_nach_zewn;
}

std::vector<Check> ocena_pochylni(const StairsData& dane, const Ramp& ramp) {
    constexpr double kNoLength = 999;  // the slope of a ramp without length
    const auto& [wys, dlugosc, szer, wewn] = ramp;
    const auto& par = dane.PARAGRAFY;
    const auto r = dane.RYNEK;
    const double nach = dlugosc > 1e-9 ? wys / dlugosc * 100 : kNoLength;
    const double maxn = pochylnia_max_nach(dane, wys, wewn);
    // Rounded up, since the text has two decimals and a ramp of that length must pass.
    const double needed = std::ceil(wys / (maxn / 100) * 100 - kTolerance) / 100;
    const auto told = [&](std::string_view nazwa, std::string_view komunikat, std::string_view paragraf) {
        return Check{T(nazwa, r), Verdict::kInformation, std::string(komunikat), paragraf};
    };

    std::vector<Check> out{
        {T("schody.poch_nachylenie", r), verdict(isAtMost(nach, maxn)),
         fill(T("schody.poch_nach_det", r), nach, maxn, T(wewn ? "schody.poch_wewn" : "schody.poch_zewn", r)),
         par.poch_nach, fill(T("schody.poch_nach_fix", r), fmt(needed), maxn)},
        limited(r, {"schody.poch_szer", "schody.poch_szer_det", "schody.poch_szer_fix"},
                isAtLeast(szer, dane.POCHYLNIA.szer_min), fmt(szer), fmt(dane.POCHYLNIA.szer_min), par.poch_szer),
        told("schody.poch_konce", T("schody.poch_konce_det", r), par.poch_konce),
        told("schody.poch_spocznik", T("schody.poch_spocznik_det", r), par.poch_spocznik),
    };
    if (dlugosc > dane.POCHYLNIA.podzial_dl)
        out.push_back(
            told("schody.poch_podzial", fill(T("schody.poch_podzial_det", r), fmt(dlugosc)), par.poch_podzial));
    out.push_back(told("schody.poch_porecze", T("schody.poch_porecze_det", r), par.poch_porecze));
    return out;
}

}  // namespace orve_stairs_core
