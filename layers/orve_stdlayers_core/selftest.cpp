#include "support/selftest.h"

#include <algorithm>
#include <array>
#include <numeric>
#include <tuple>

#include "rules.h"
#include "support/format.h"
#include "support/text.h"
#include "trades.h"

// What must hold for every row of the layer tables, whoever changes one. The fixed examples are Polish names, so with
// the German or Romanian tables some of them fail.
namespace orve_stdlayers_core {

namespace {

using host::GcDb::LineWeight;
using support::fill;
using support::SelfTest;
using support::Value;

constexpr std::array kOffsets{0, 2, 4, 6, 8, 1, 3, 5, 7, 9};  // neighbouring shades lie two steps apart

// Where the colours of each trade begin among the indexed colours; a block of hue has ten.
constexpr std::array<std::pair<std::string_view, int>, 12> kBases{{{"A", 200},
                                                                   {"K", 20},
                                                                   {"IE", 90},
                                                                   {"IW", 120},
                                                                   {"IK", 140},
                                                                   {"IS", 160},
                                                                   {"IC", 30},
                                                                   {"IG", 50},
                                                                   {"IT", 210},
                                                                   {"P", 10},
                                                                   {"Z", 70},
                                                                   {"_", 251}}};

int shade(int base, int i) { return std::min(base + kOffsets.at(static_cast<std::size_t>(i % 10)), 255); }

Rgb shade(Rgb colour, int i, int n) {
    double share = static_cast<double>(i) / std::max(n - 1, 1);
    double factor = 1 - 0.45 * share;
    auto darker = [&](int channel) { return static_cast<int>(channel * factor); };
    return {darker(colour.r), darker(colour.g), darker(colour.b)};
}

Value tuple(Rgb c) { return Value::Tuple{{c.r, c.g, c.b}}; }
Value list(const std::vector<std::string>& texts) { return Value::List{{texts.begin(), texts.end()}}; }
Value optional(std::optional<double> mm) { return mm ? Value(*mm) : Value(); }

bool atMost(Rgb a, Rgb b) { return a.r <= b.r && a.g <= b.g && a.b <= b.b; }
bool isColour(Rgb c) {
    return std::ranges::all_of(std::array{c.r, c.g, c.b}, [](int part) { return part >= 0 && part <= 255; });
}
bool blank(std::string_view text) { return support::trim(text).empty(); }

template <class Items> std::vector<std::string> repeated(const Items& items) {
    std::vector<std::string> sorted(items.begin(), items.end()), twice;
    std::ranges::sort(sorted);
    for (std::size_t i = 1; i < sorted.size(); ++i)
        if (sorted[i] == sorted[i - 1] && (twice.empty() || twice.back() != sorted[i])) twice.push_back(sorted[i]);
    return twice;
}

void checkTrades(SelfTest& test) {
    auto trades = dane().BRANZE;
    auto keys = dane().kategorie();
    std::vector<std::string> allNames;
    test.check(!trades.empty(), "katalog branz niepusty");
    test.check(repeated(keys).empty(), fill("klucze branz unikalne (%r)", list({keys.begin(), keys.end()})));
    for (auto& trade : trades) {
        std::string key(trade.key);
        test.settled(3);  // six fields, three channels, a flag
        test.check(!blank(key), "klucz branzy to niepusty tekst");
        test.check(!blank(trade.label), key + ": etykieta niepusta");
        test.check(isColour(trade.colour),
                   fill("%s: skladowe koloru bazowego w 0..255 (%r)", key, tuple(trade.colour)));
        test.check(trade.lineweight > 0 && trade.lineweight < 3,
                   fill("%s: domyslna grubosc sensowna (%r)", key, trade.lineweight));
        test.check(!trade.layers.empty(), key + ": branza ma przynajmniej jedna warstwe");
        for (auto name : trade.layers) {
            test.check(!name.empty() && support::trim(name) == name,
                       fill("%s: nazwa warstwy bez zbednych spacji (%r)", key, name));
            test.check(name.find_first_of("<>/\\\":;?*|=`") == name.npos,
                       fill("%s: nazwa warstwy bez znakow zakazanych (%r)", key, name));
            allNames.emplace_back(name);
        }
    }
    auto twice = repeated(allNames);
    if (twice.size() > 5) twice.resize(5);
    test.check(twice.empty(), fill("nazwy warstw unikalne w calym katalogu (powtorki: %r)", list(twice)));
    std::vector<std::string> unknown;
    for (auto key : dane().DEFAULT_ON)
        if (std::ranges::find(keys, key) == keys.end()) unknown.push_back(fill("%r", key));
    test.check(unknown.empty(),
               "domyslnie zaznaczone branze istnieja w katalogu ({" + support::join(unknown, ", ") + "})");
}

void checkShort(SelfTest& test) {
    std::vector<std::string> names;
    for (auto& row : dane().SHORT) names.emplace_back(row.name);
    test.check(!names.empty(), "zestaw SHORT niepusty");
    test.check(repeated(names).empty(), "nazwy SHORT unikalne");
    for (auto& row : dane().SHORT) {
        auto name = fill("SHORT %r", row.name);
        test.settled(2);  // an index or three channels; the linetype is a text
        test.check(!blank(row.name), "SHORT: nazwa niepusta");
        if (auto* aci = std::get_if<int>(&row.colour))
            test.check(*aci >= 1 && *aci <= 255, fill("%s: ACI w 1..255 (%r)", name, *aci));
        else
            test.check(isColour(std::get<Rgb>(row.colour)), name + ": RGB w 0..255");
        test.check(!row.lineweight || (*row.lineweight >= 0 && *row.lineweight <= 2.11),
                   fill("%s: grubosc None albo w 0..2.11 mm (%r)", name, optional(row.lineweight)));
    }
}

void checkShades(SelfTest& test) {
    std::vector<int> bases;
    bases.reserve(kBases.size() + 3);
    for (auto& [key, base] : kBases) bases.push_back(base);
    bases.insert(bases.end(), {1, 250, 255});
    for (int base : bases) {
        for (int i = 0; i < 30; ++i) {
            int c = shade(base, i);
            test.check(c >= 1 && c <= 255, fill("_shade(%d,%d) w 1..255 (jest %d)", base, i, c));
            test.check(c == 255 || (c >= base && c <= base + 9), fill("_shade(%d,%d)=%d w bloku hue", base, i, c));
        }
        test.settled(1);  // there is a shade at all
    }
    std::array<int, 10> ten{};
    for (int i = 0; i < 10; ++i) ten[static_cast<std::size_t>(i)] = shade(20, i);
    std::ranges::sort(ten);
    test.check(std::ranges::adjacent_find(ten) == ten.end(),
               "_shade daje 10 ROZNYCH odcieni w bloku hue (offsety bez duplikatu)");
    test.check(shade(20, 0) == shade(20, 10), "_shade cykliczne co 10");
    auto sorted = kOffsets;
    std::ranges::sort(sorted);
    std::array<int, 10> whole{};
    std::iota(whole.begin(), whole.end(), 0);
    test.check(sorted == whole, "_ACI_OFFSET to permutacja 0..9");

    for (auto rgb : {Rgb{255, 255, 255}, Rgb{140, 70, 170}, Rgb{0, 0, 0}, Rgb{1, 2, 3}}) {
        auto colour = fill("%r", tuple(rgb));
        std::optional<Rgb> previous;
        for (int i = 0; i < 8; ++i) {
            auto r = shade(rgb, i, 8);
            test.check(isColour(r), fill("_shade_rgb(%s,%d) w 0..255 (jest %r)", colour, i, tuple(r)));
            test.check(atMost(r, rgb), fill("_shade_rgb tylko przyciemnia (%s -> %r)", colour, tuple(r)));
            if (previous)
                test.check(atMost(r, *previous), fill("_shade_rgb monotoniczne przyciemnianie %s krok %d", colour, i));
            previous = r;
        }
        test.check(shade(rgb, 0, 8) == rgb, "_shade_rgb krok 0 nie zmienia koloru (" + colour + ")");
    }
    test.check(shade(Rgb{255, 255, 255}, 0, 1) == Rgb{255, 255, 255},
               "_shade_rgb dla jednoelementowej rodziny (dzielenie przez zero) nie wywala sie");
}

void checkColourRules(SelfTest& test) {
    test.check(!semantyka_aci("A - sciany nosne"), "zwykla warstwa nie ma koloru normowego");
    test.check(!semantyka_aci(""), "pusta nazwa -> brak koloru normowego");
    for (auto& [fragment, aci] : dane().SEMANTYKA_ACI) {
        auto name = "X - " + std::string(fragment);
        test.check(semantyka_aci(name + " ciag dalszy") == aci, fill("semantyka ACI lapie fragment %r", fragment));
        test.check(semantyka_aci(support::upper(name)) == aci,
                   fill("semantyka ACI niewrazliwa na wielkosc liter (%r)", fragment));
        test.check(aci >= 1 && aci <= 255, fill("semantyczny ACI w 1..255 (%r)", fragment));
    }
    for (auto& [fragment, rgb] : dane().SEMANTYKA_RGB) {
        test.check(semantyka_rgb(fragment) == rgb, fill("semantyka RGB lapie fragment %r", fragment));
        test.check(isColour(rgb), fill("semantyczny RGB w 0..255 (%r)", fragment));
    }
    test.check(!semantyka_rgb("nie ma takiej warstwy"), "nieznana nazwa -> brak RGB");

    constexpr std::string_view ending = " opisy";
    auto isVariant = [&](auto& rule) { return rule.fragment.ends_with(ending); };
    test.check(std::ranges::any_of(dane().SEMANTYKA_RGB, isVariant), "sa warianty 'opisy' do sprawdzenia kolejnosci");
    for (auto& rule : dane().SEMANTYKA_RGB) {
        if (!isVariant(rule)) continue;
        auto plain = rule.fragment.substr(0, rule.fragment.size() - ending.size());
        auto colour = semantyka_rgb(plain);
        test.check(semantyka_rgb(rule.fragment) == rule.colour,
                   fill("wariant 'opisy' dostaje swoj kolor (%r)", rule.fragment));
        test.check(colour && *colour != rule.colour,
                   fill("wariant 'opisy' ma INNY kolor niz bazowy (%r)", rule.fragment));
        test.check(colour && atMost(rule.colour, *colour), fill("'%s' ciemniejszy od '%s'", rule.fragment, plain));
    }
}

void checkLineweights(SelfTest& test) {
    using enum LineWeight;
    auto shown = [](std::optional<LineWeight> width) {
        return width ? fill("'ENUM:kLnWt%03d'", static_cast<int>(*width)) : "None";
    };
    test.check(lw_val(0.5) == kLnWt050, "0.50 mm -> kLnWt050 (jest " + shown(lw_val(0.5)) + ")");
    test.check(lw_val(0.18) == kLnWt018, "0.18 mm -> kLnWt018 (jest " + shown(lw_val(0.18)) + ")");
    test.check(lw_val(0.25) == kLnWt025, "0.25 mm -> kLnWt025");
    test.check(lw_val(1.0) == kLnWt100, "1.00 mm -> kLnWt100");
    test.check(lw_val(0.09) == kLnWt009, "0.09 mm -> kLnWt009 (zero wiodace)");
    test.check(!lw_val({}), "brak grubosci -> None (warstwa zostaje Domyslna)");
    test.check(!lw_val(9.99), "grubosc spoza tablicy enum -> None, nie wyjatek");
    test.check(lw("A - sciany nosne", 0.25) == kLnWt050, "'nosne' -> gruba 0.50");
    test.check(lw("K - fundamenty", 0.25) == kLnWt050, "'fundament' -> gruba 0.50");
    test.check(lw("A - wymiarowanie", 0.25) == kLnWt018, "'wymiar' -> cienka 0.18");
    test.check(lw("A - opisy", 0.25) == kLnWt018, "'opis' -> cienka 0.18");
    test.check(lw("A - cokolwiek innego", 0.25) == kLnWt025, "reszta -> domyslna branzy");
    test.check(lw("A - COKOLWIEK NOSNE", 0.25) == kLnWt050, "dopasowanie bez wzgledu na wielkosc liter");
    for (auto& trade : dane().BRANZE)
        for (auto name : trade.layers)
            test.check(lw(name, trade.lineweight).has_value(),
                       fill("_lw(%r, %r) trafia w istniejacy symbol (jest %s)", name, trade.lineweight,
                            shown(lw(name, trade.lineweight))));
    for (auto& row : dane().SHORT)
        test.check(
            !row.lineweight || lw_val(row.lineweight),
            fill("SHORT %r: grubosc %r trafia w istniejacy symbol (jest None)", row.name, optional(row.lineweight)));
    test.settled(1);  // nothing was put in the place of the host's lineweights
}

void checkWithoutHost(SelfTest& test) {
    test.settled(3);  // colours and linetypes are only made for a layer that is being created
    auto keys = dane().kategorie();
    test.check(utworz_short() == Counts{}, "poza CAD _utworz_short -> (0, 0)");
    test.check(utworz_warstwy({keys.begin(), keys.end()}) == Counts{}, "poza CAD _utworz_warstwy -> (0, 0)");
    generuj();
    test.settled(1);  // it came back
    test.check(panel_cli() == std::set<std::string>(dane().DEFAULT_ON.begin(), dane().DEFAULT_ON.end()),
               "poza CAD _panel_cli -> zestaw domyslny");
}

SelfTest selftest() {
    SelfTest test;
    checkTrades(test);
    checkShort(test);
    checkShades(test);
    checkColourRules(test);
    checkLineweights(test);
    if (!host::hostPresent()) checkWithoutHost(test);
    return test;
}

}  // namespace
}  // namespace orve_stdlayers_core

extern "C" int orve_stdlayers_core_selftest() {
    return orve_stdlayers_core::selftest().printSummary("orve_stdlayers_core");
}
