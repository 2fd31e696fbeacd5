/*
 * Checks a market's layer tables: names and keys must be unique, preselected trades must exist,
 * and colour rules must stand in a workable order. Names are gathered over all trades before they
 * are compared.
 */
#include "stdlayers_data.h"

#include "support/format.h"

namespace orve_data {
namespace {

// Takes a copy because sorting reorders it; equal texts then become neighbours, so one pass finds
// them. An empty list passes.
bool allDifferent(std::vector<std::string_view> texts) {
    std::ranges::sort(texts);
    return std::ranges::adjacent_find(texts) == texts.end();
}

}  // namespace

support::SelfTest selftest(const StdLayers& data) {
    using support::fill;
    support::SelfTest test{.mark = ""};

    std::vector<std::string_view> layers;
    for (const Trade& trade : data.BRANZE) {
        test.settled(1);  // the row is complete
        test.check(!trade.key.empty(), "BRANZE klucz pusty");
        test.check(!trade.layers.empty(), fill("BRANZE %s brak nazw", trade.key));
        // Collected across trades, so a name used by two of them is caught as well.
        layers.insert(layers.end(), trade.layers.begin(), trade.layers.end());
    }
    const auto keys = data.kategorie();
    test.check(allDifferent(keys), "klucze branz nie sa unikalne");
    for (std::string_view key : data.DEFAULT_ON)
        test.check(std::ranges::count(keys, key) > 0, fill("DEFAULT_ON %s spoza BRANZE", key));
    test.check(allDifferent(layers), "nazwy warstw VEV nie sa unikalne");

    test.settled(data.SHORT.size());  // all rows are complete
    test.check(allDifferent(column(data.SHORT, &LayerSpec::name)), "nazwy warstw Short nie sa unikalne");

    // A general fragment would hide a specific one behind it. What is in good order is not counted.
    for (std::size_t i = 0; i < data.SEMANTYKA_RGB.size(); ++i)
        for (const auto& [later, colour] : data.SEMANTYKA_RGB.subspan(i + 1)) {
            const std::string_view general = data.SEMANTYKA_RGB[i].fragment;
            // With "exit" before "exit sign", the second rule could never apply. Identical
            // fragments are left out of this check.
            if (later != general && later.find(general) != later.npos)
                test.check(false, fill("SEMANTYKA_RGB kolejnosc: ogolny %r przed szczegolowym %r", general, later));
        }
    return test;
}

}  // namespace orve_data
