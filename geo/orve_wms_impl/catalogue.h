#pragma once

#include <string_view>
#include <vector>

#include "orve_market.h"

// The public map services that users are offered, and what each of them can be asked for.
namespace orve_wms_impl {

inline constexpr std::string_view GEOPORTAL = "mapy.geoportal.gov.pl";  // the maps of the Polish state

// What a question for a picture says about the service itself.
struct Wms {
    std::string_view base;    // its address
    std::string_view layers;  // names, with commas between them
    std::string_view wersja;
    std::string_view fmt;
    bool transp = false;  // where it shows nothing
};
struct Service {
    std::string_view klucz, opis;
    Wms wms;
    std::string_view magic;  // the first bytes of its pictures
    orve_market::Market rynek;
    std::string_view atrybucja = {};  // owed to whoever provides the pictures
    bool isEast = false;              // of a state that lies in the eastern one of the two German grids
};

using Services = std::vector<const Service*>;
Services uslugi_rynku(orve_market::Market);           // the picture of the first lies at the bottom
const Service* usluga(std::string_view klucz);        // of any market; null when there is none
const Service* domyslna(orve_market::Market);         // chosen until the user says otherwise
std::vector<int> crs_uslugi(std::string_view klucz);  // the grids in which a service answers, by their EPSG codes

inline constexpr int MAX_PX = 4096;
int max_px(std::string_view klucz);  // the longest edge that a service delivers in time

// Asked instead where the first one has no photograph.
struct SpareService {
    std::string_view base, opis;
};
const SpareService* zapas(std::string_view klucz);

}  // namespace orve_wms_impl
