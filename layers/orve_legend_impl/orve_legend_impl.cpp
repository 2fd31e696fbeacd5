#include <algorithm>
#include <array>
#include <chrono>

#include "host/commandline.h"
#include "host/commands.h"
#include "legend.h"
#include "orve_boot.h"
#include "orve_texts.h"
#include "orve_ui_core.h"
#include "support/clock.h"
#include "support/format.h"
#include "support/number.h"
#include "support/text.h"

namespace orve_legend_impl {

using orve_texts::kw;
using orve_texts::T;
using orve_ui_core::say;
using support::fill;

namespace {

struct Order {
    std::string_view klucz, word, opis;
};
constexpr std::array<Order, 3> kOrders{{{"nazwa", "legw.kw_nazwa", "legw.sort_wg_nazwa"},
                                        {"szer", "legw.kw_szer", "legw.sort_wg_szer"},
                                        {"kolor", "legw.kw_kolor", "legw.sort_wg_kolor"}}};

// The index of the word that was typed; nothing after Enter, Escape and any other answer.
std::optional<std::size_t> ask(std::string_view question, const std::vector<std::string_view>& words) {
    const auto typed = host::gcedGetString(true, question);
    return typed ? orve_texts::wybierz_kw(*typed, words) : std::nullopt;
}

double askHeight() {
    constexpr double kSmallest = 0.000001;  // records hold six decimals
    const auto typed = host::gcedGetString(true, T("legw.prompt_wysokosc"));
    const auto th = typed ? support::readTyped(*typed) : std::nullopt;
    return th && *th >= kSmallest ? *th : Legend().th;
}

bool askUsedOnly() {
    const auto yes = kw("legw.kw_tak", "Tak");
    const auto letter = support::upper(orve_texts::skroty_kw({yes}).skroty.front());
    return ask(fill(T("legw.prompt_tylko_uzyte_tpl"), letter, T("legw.opt_tak"), T("legw.opt_wszystkie")), {yes})
        .has_value();
}

const Order& askOrder() {
    std::vector<std::string_view> words;
    for (const auto& order : kOrders) words.push_back(kw(order.word, order.klucz));
    return kOrders[ask(fill(T("legw.prompt_sortuj_tpl"), support::join(words, "/"), words.front()), words).value_or(0)];
}

// The time, or what follows the last one: a script inserts several legends within a millisecond, and a refresh takes
// those that share an identifier for one.
std::string newIdent() {
    static std::int64_t last = 0;
    const auto now = std::chrono::floor<std::chrono::milliseconds>(support::now()).time_since_epoch().count();
    last = std::max(now, last + 1);
    return fill("%X", last & 0xffffffff);
}

void insert(bool natywna) {
    orve_boot::zdarzenie("ORVE_LEGW");  // both forms count as one command
    const auto point = host::gcedGetPoint(T("legw.prompt_punkt_legendy"));
    if (!point) return say("legw.anulowano");
    Legend legend{.pt = {point.value.x, point.value.y}, .natywna = natywna};
    legend.th = askHeight();
    legend.tylko_uzyte = askUsedOnly();
    const auto& order = askOrder();
    legend.klucz = order.klucz;

    const auto warstwy = zbierz_warstwy(legend.tylko_uzyte);
    if (warstwy.empty()) return say("legw.brak_warstw");
    legend.ident = newIdent();
    if (wstaw_legende(legend, warstwy) == 0) say("legw.bez_znacznika");
    say("legw.wstawiono",
        {warstwy.size(), T(legend.tylko_uzyte ? "legw.zakres_tylko_uzyte" : "legw.zakres_wszystkie"), T(order.opis)});
}

}  // namespace
}  // namespace orve_legend_impl

extern "C" void orve_legend_impl_load() {
    using namespace orve_legend_impl;
    host::command({"ORVE_LEGW", "ORVE_LAYERLEGEND", "ORVE", [] { insert(false); }});
    host::command({"ORVE_LEGW_TABELA", "ORVE_LAYERLEGEND_TABLE", "ORVE", [] { insert(true); }});
    orve_ui_core::add({"ORVE_LEGW_ODSWIEZ", "ORVE_LAYERLEGEND_REFRESH", &refresh, "legw.odsw_blad_tpl"});
}
