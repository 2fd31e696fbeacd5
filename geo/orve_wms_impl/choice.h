#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "fetching.h"
#include "support/window.h"

// What the user wants to see, asked in a window or, where nobody sits at a display, on the command line.
namespace orve_wms_impl {

struct Wybor {
    Uslugi uslugi;  // in the order of the catalogue
    std::optional<WlasnyAdres> wlasny = {};
};
struct ServiceChoice {
    Wybor wybor;
    int px = 1024;
    std::string zakladka = {};  // a link to a view of the national map, which gives the area
};
std::optional<ServiceChoice> okno();  // nothing when the user gives up, or chose nothing

// What the fields of the window say.
struct Fields {
    Uslugi zaznaczone = {};
    bool wlasny = false;
    std::string base = {}, layers = {}, px = "1024";
};
support::Shown panel(const Uslugi& offered, Fields&);
std::optional<ServiceChoice> odczytaj(const Fields&);

bool czy_zakladka_widoku(std::string_view adres);  // rather than the address of a service

}  // namespace orve_wms_impl
