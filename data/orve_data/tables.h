#pragma once

#include <algorithm>
#include <iterator>
#include <optional>
#include <span>
#include <string_view>
#include <vector>

#include "orve_market.h"

// What the tables of all families have in common.
namespace orve_data {

using orve_market::Market;

inline constexpr auto none = std::nullopt;  // in a table: not regulated, or left to the host

template <class Data> const Data& byMarket(Market market, const Data& PL, const Data& DE, const Data& RO) {
    switch (market) {
        case Market::PL: return PL;
        case Market::DE: return DE;
        case Market::RO: return RO;
    }
    return PL;
}

template <class Row> std::vector<std::string_view> column(std::span<const Row> rows, std::string_view Row::*field) {
    std::vector<std::string_view> texts;
    std::ranges::transform(rows, std::back_inserter(texts), field);
    return texts;
}

}  // namespace orve_data
