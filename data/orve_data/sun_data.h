#pragma once

#include "tables.h"

// The cities that a sun study offers.
namespace orve_data {

struct SunData {
    struct City {
        std::string_view name;
        double latitude;  // degrees north
    };

    std::span<const City> MIASTA;
    std::string_view DOMYSLNE;  // name of the default city, which need not be the first
};

extern const SunData sun_PL, sun_DE, sun_RO;
inline const SunData& sun(Market market) { return byMarket(market, sun_PL, sun_DE, sun_RO); }

}  // namespace orve_data
