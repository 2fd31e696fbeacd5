#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "fetching.h"

// What the user wants to see, asked in a window or, where nobody sits at a display, on the command line.
namespace orve_wms_impl {

struct Selection {
    Services services;  // in the order of the catalogue
    std::optional<OwnAddress> own = {};
};
struct ServiceChoice {
    Selection wybor;
    int px = 1024;
    std::string zakladka = {};  // a link to a view of the national map, which gives the area
};
std::optional<ServiceChoice> okno();  // nothing when the user gives up, or chose nothing

// What the fields of the window say.
struct Fields {
    Services ticked = {};
    bool own = false;
    std::string base = {}, layers = {}, px = "1024";
};
std::optional<Fields> panel(const Services& offered);  // nothing when it is cancelled; throws when there is no window
std::optional<ServiceChoice> choiceOf(const Fields&);

bool czy_zakladka_widoku(std::string_view address);  // rather than the address of a service

}  // namespace orve_wms_impl
