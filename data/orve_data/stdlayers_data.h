#pragma once

#include <variant>

#include "support/selftest.h"
#include "tables.h"

// The standard layers of a market. Lineweights are in mm.
namespace orve_data {

struct Rgb {
    int r, g, b;
    bool operator==(const Rgb&) const = default;
};

struct Trade {
    std::string_view key, label;
    Rgb colour;
    bool plottable;
    double lineweight;                         // of the layers that neither THICK nor THIN catches
    std::span<const std::string_view> layers;  // full names, in the order of creation
};

struct LayerSpec {
    std::string_view name;
    std::variant<int, Rgb> colour;     // an index from 1 to 255, or a true colour
    std::string_view linetype;         // "Continuous" assigns none
    std::optional<double> lineweight;  // none: the host's default; 0.0 is a weight like any other
};

// A fragment catches every layer whose name, in lower case, contains it. The first rule that does so counts.
template <class Colour> struct ColourRule {
    std::string_view fragment;
    Colour colour;
};

struct StdLayers {
    Market RYNEK;
    std::span<const Trade> BRANZE;
    std::span<const std::string_view> DEFAULT_ON;    // keys of the trades that are preselected
    std::span<const std::string_view> THICK, THIN;   // fragments for a lineweight; THICK goes first
    std::span<const ColourRule<int>> SEMANTYKA_ACI;  // colours that a norm gives to a kind of layer
    std::span<const ColourRule<Rgb>> SEMANTYKA_RGB;  // exact colours of safety signs; they go before SEMANTYKA_ACI
    std::span<const LayerSpec> SHORT;                // the short set, independent of BRANZE

    std::vector<std::string_view> kategorie() const { return column(BRANZE, &Trade::key); }
};

extern const StdLayers stdlayers_PL, stdlayers_DE, stdlayers_RO;
inline const StdLayers& stdlayers(Market market) { return byMarket(market, stdlayers_PL, stdlayers_DE, stdlayers_RO); }

support::SelfTest selftest(const StdLayers&);

}  // namespace orve_data
