/*
 * Supplies the standard drawing layers for the Polish market in two sets. The full set has one
 * array of names for each trade, which BRANZE joins with the properties of that trade; the compact
 * set SHORT gives each layer its own colour, linetype and lineweight. The fragments in THICK, THIN
 * and the two SEMANTYKA tables go by the wording of the names, so renaming a layer can change
 * which of them it matches. stdlayers_PL gathers the tables, and the self-test runs on that
 * record. The names are written without Polish diacritics, and the fragments have to be as well.
 */
#include "stdlayers_data.h"

namespace orve_data {
namespace {
// clang-format off

constexpr std::string_view A[] = {
    "A - sciany nosne zewnetrzne",
    "A - sciany nosne wewnetrzne",
    "A - scianki dzialowe",
    "A - sciany fundamentowe",
    "A - sciany attykowe",
    "A - sciany akustyczne",
    "A - sciany oddzielenia pozarowego",
    "A - warstwa nosna sciany zewn",
    "A - izolacja sciany zewn",
    "A - fasada sciany zewn",
    "A - sciany przeszklone",
    "A - okna",
    "A - drzwi",
    "A - okna polaciowe",
    "A - bramy",
    "A - naswietla",
    "A - przebicia i otwory",
    "A - wneki",
    "A - obrys stropu",
    "A - otwory w stropie",
    "A - warstwy podlogi",
    "A - obrys podlogi",
    "A - cokoly",
    "A - sufit podwieszany",
    "A - sufit zmiana poziomu",
    "A - podloga zmiana poziomu",
    "A - balkony",
    "A - tarasy",
    "A - schody bieg",
    "A - schody spocznik",
    "A - schody linia biegu",
    "A - balustrady",
    "A - porecze",
    "A - podjazdy i rampy",
    "A - dzwigi",
    "A - polac dachu",
    "A - obrys dachu",
    "A - okap",
    "A - kalenica i grzbiet",
    "A - kosz dachu",
    "A - rynny",
    "A - rury spustowe",
    "A - obrobki blacharskie",
    "A - kominy",
    "A - podbitka",
    "A - meble stale",
    "A - meble ruchome",
    "A - sanitariaty",
    "A - AGD",
    "A - wyposazenie pozostale",
    "A - wymiary zewnetrzne",
    "A - wymiary wewnetrzne",
    "A - wymiary wysokosciowe",
    "A - wymiary szczegolowe",
    "A - osie",
    "A - opis pomieszczen",
    "A - opis stolarki",
    "A - opis materialow",
    "A - opis ogolny",
    "A - tytuly",
    "A - strzalka polnocy",
    "A - opis przekroju",
    "A - powierzchnie pomieszczen",
    "A - znaczniki tyczenia",
    "A - kreskowanie przekroju",
    "A - kreskowanie powierzchni",
    "A - kreskowanie izolacji",
    "A - kreskowanie gruntu",
    "A - stan istniejacy",
    "A - do wyburzenia",
    "A - projektowane",
    "A - przebudowa",
};

// Here the prefix equals the trade key, which does not hold for the German K, nor for OCH in
// either market. Code that serves both markets has to go through BRANZE to find the trade of a
// layer.
constexpr std::string_view K[] = {
    "K - slupy",
    "K - belki",
    "K - podciagi",
    "K - wience",
    "K - nadproza",
    "K - lawa fundamentowa",
    "K - stopa fundamentowa",
    "K - plyta fundamentowa",
    "K - zbrojenie stropu gora",
    "K - zbrojenie stropu dol",
    "K - wiezba krokwie",
    "K - wiezba slupy",
    "K - wiezba platwie",
    "K - wiezba miecze",
    "K - opis",
    "K - wymiary",
    "K - osie",
};

constexpr std::string_view IE[] = {
    "IE - oswietlenie",
    "IE - wylaczniki",
    "IE - gniazda 230V",
    "IE - gniazda silowe",
    "IE - trasy kablowe",
    "IE - obwody",
    "IE - rozdzielnia",
    "IE - liczniki",
    "IE - opis",
};

// The order is that of the German IW array, and the other trades are parallel in the same way, so
// the two markets can be compared row by row.
constexpr std::string_view IW[] = {
    "IW - kanaly nawiewne",
    "IW - kanaly wywiewne",
    "IW - kratki nawiewne",
    "IW - kratki wywiewne",
    "IW - rekuperator",
    "IW - opis",
};

constexpr std::string_view IK[] = {
    "IK - jednostki wewnetrzne",
    "IK - jednostki zewnetrzne",
    "IK - trasy freonowe",
    "IK - opis",
};

// IS - woda zimna contains the whole of S - woda zimna, a row of SHORT. Whether a layer belongs to
// a set has to be decided on the full name.
constexpr std::string_view IS[] = {
    "IS - woda zimna",
    "IS - woda ciepla",
    "IS - cyrkulacja",
    "IS - kanalizacja sanitarna",
    "IS - kanalizacja deszczowa",
    "IS - piony",
    "IS - podejscia",
    "IS - przybory",
    "IS - armatura",
    "IS - opis",
};

constexpr std::string_view IC[] = {
    "IC - zasilanie",
    "IC - powrot",
    "IC - grzejniki",
    "IC - podlogowka obwody",
    "IC - rozdzielacz",
    "IC - kociol",
    "IC - opis",
};

constexpr std::string_view IG[] = {
    "IG - instalacja gazowa",
    "IG - opis",
};

// IT - SAP has a counterpart in the fire trade, P - SAP czujki; they are separate layers, and
// their trades have different colours.
constexpr std::string_view IT[] = {
    "IT - LAN",
    "IT - TV-SAT",
    "IT - domofon",
    "IT - alarm",
    "IT - SAP",
    "IT - kontrola dostepu",
    "IT - opis",
};

constexpr std::string_view P[] = {
    "P - hydranty",
    "P - gasnice",
    "P - oddzielenia pozarowe",
    "P - drogi ewakuacyjne",
    "P - SAP czujki",
    "P - oswietlenie awaryjne",
    "P - opis",
};

// Sign layers and their opisy layers alternate. The prefix is Ppoz or BHP, not the key OCH, and
// SEMANTYKA_RGB repeats it in lower case, so a change of prefix has to be made in both places.
constexpr std::string_view OCH[] = {
    "Ppoz - znaki ewakuacyjne",
    "Ppoz - znaki ewakuacyjne opisy",
    "Ppoz - znaki ochrony ppoz",
    "Ppoz - znaki ochrony ppoz opisy",
    "BHP - znaki informacyjne",
    "BHP - znaki informacyjne opisy",
    "BHP - znaki nakazu",
    "BHP - znaki nakazu opisy",
    "BHP - znaki zakazu",
    "BHP - znaki zakazu opisy",
};

constexpr std::string_view Z[] = {
    "Z - obrys dzialki",
    "Z - linia zabudowy",
    "Z - warstwice",
    "Z - drogi",
    "Z - podjazdy utwardzenie",
    "Z - chodniki i sciezki",
    "Z - opaska budynku",
    "Z - zielen projektowana",
    "Z - zielen istniejaca",
    "Z - zielen do usuniecia",
    "Z - ogrodzenie",
    "Z - obiekty male",
    "Z - sieci istniejace",
    "Z - sieci projektowane",
    "Z - odwodnienie",
    "Z - opis",
    "Z - wymiary",
};

// Plotting is set for a whole trade in BRANZE, and this is the only one with false there, so a
// layer added here is marked as not for plotting.
constexpr std::string_view POMOCNICZE[] = {
    "_ - pomocnicze",
    "_ - rzutnie",
    "_ - definicje",
    "_ - ramka i tabelka",
    "_ - podklad DWG",
    "_ - podklad PDF",
    "_ - podklad raster",
};

// An array reaches stdlayers_PL only through a row of this table. Keys, colours, plot flags and
// lineweights equal the German ones; only the labels and layer names depend on the language.
constexpr Trade BRANZE[] = {
    // key  label                                    colour           plottable  lineweight  layers
    {"A",   "Architektura",                          {140, 70, 170},  true,      0.25,       A},
    {"K",   "Konstrukcja",                           {120, 70, 35},   true,      0.35,       K},
    {"IE",  "Instalacje - elektryka",                {45, 150, 55},   true,      0.25,       IE},
    {"IW",  "Instalacje - wentylacja",               {25, 165, 175},  true,      0.25,       IW},
    {"IK",  "Instalacje - klimatyzacja",             {55, 125, 210},  true,      0.25,       IK},
    {"IS",  "Instalacje - wod-kan",                  {35, 75, 190},   true,      0.25,       IS},
    {"IC",  "Instalacje - ogrzewanie",               {215, 110, 30},  true,      0.25,       IC},
    {"IG",  "Instalacje - gaz",                      {215, 195, 40},  true,      0.25,       IG},
    {"IT",  "Instalacje - teletechnika",             {195, 60, 150},  true,      0.25,       IT},
    {"P",   "Ppoz",                                  {225, 30, 30},   true,      0.25,       P},
    {"OCH", "Ochrona: BHP i PPOZ (kolor)",           {38, 153, 0},    true,      0.25,       OCH},
    {"Z",   "Zagospodarowanie terenu",               {130, 140, 45},  true,      0.25,       Z},
    {"_",   "Pomocnicze / systemowe (nie drukowac)", {128, 128, 128}, false,     0.25,       POMOCNICZE},
};

// These are keys of BRANZE, not layer prefixes. The difference does not show here, but in the
// German data the layers of K begin with T.
constexpr std::string_view DEFAULT_ON[] = {"A", "K", "Z", "_"};
// Endings matter: nosne is found in A - sciany nosne zewnetrzne, but not in A - warstwa nosna
// sciany zewn. The fragment slupy meets the posts of the roof truss, K - wiezba slupy, as well as
// K - slupy.
constexpr std::string_view THICK[] = {"nosne", "fundament", "slupy", "belki", "podciagi", "plyta fund"};
// Stems cover several forms: opis is also found in opisy, and wymiar in wymiary. A - kreskowanie
// powierzchni lacks the final e of powierzchnie and is met through kreskowanie instead. No layer
// name contains both a THICK and a THIN fragment, so the two lists do not compete.
constexpr std::string_view THIN[] = {"wymiar", "opis", "osie", "kreskowanie", "tytul", "powierzchnie"};

// The fragment oddzielenia pozarowe is also the beginning of oddzielenia pozarowego, so A - sciany
// oddzielenia pozarowego contains it as well as P - oddzielenia pozarowe. These fragments carry no
// trade prefix and so reach across trades, and into SHORT, where S - woda zimna contains woda
// zimna.
constexpr ColourRule<int> SEMANTYKA_ACI[] = {
    {"woda zimna",           5},
    {"woda ciepla",          1},
    {"hydranty",             1},
    {"gasnice",              1},
    {"oddzielenia pozarowe", 1},
    {"drogi ewakuacyjne",    3},
};

// With the rows of a pair swapped, BHP - znaki nakazu opisy would already match bhp - znaki nakazu
// and take {0, 127, 255} instead of {0, 102, 204}. The prefix in each fragment keeps the table to
// the layers of OCH.
constexpr ColourRule<Rgb> SEMANTYKA_RGB[] = {
    // what contains another fragment stands before it
    {"ppoz - znaki ewakuacyjne opisy",  {31, 127, 0}},
    {"ppoz - znaki ewakuacyjne",        {38, 153, 0}},
    {"ppoz - znaki ochrony ppoz opisy", {204, 0, 0}},
    {"ppoz - znaki ochrony ppoz",       {255, 0, 0}},
    {"bhp - znaki informacyjne opisy",  {204, 153, 0}},
    {"bhp - znaki informacyjne",        {255, 191, 0}},
    {"bhp - znaki nakazu opisy",        {0, 102, 204}},
    {"bhp - znaki nakazu",              {0, 127, 255}},
    {"bhp - znaki zakazu opisy",        {204, 0, 0}},
    {"bhp - znaki zakazu",              {255, 0, 0}},
};

// Row for row this has the colours, linetypes and lineweights of the German SHORT under Polish
// names. A drawing must have the linetype HIDDEN defined before a layer can use it. A - agd
// differs from A - AGD of the full set only in case, which DWG layer names do not distinguish.
constexpr LayerSpec SHORT[] = {
    // name                           colour              linetype      lineweight
    {"!!! Do wyjasnienia",            Rgb{194, 10, 10},   "Continuous", 0.25},
    {"0",                             7,                  "Continuous", none},
    {"A - agd",                       252,                "Continuous", 0.00},
    {"A - demontaze",                 Rgb{255, 0, 0},     "HIDDEN",     0.09},
    {"A - drzwi",                     63,                 "Continuous", 0.18},
    {"A - drzwi opisy",               65,                 "Continuous", 0.18},
    {"A - hatch",                     252,                "Continuous", 0.00},
    {"A - meble",                     31,                 "Continuous", 0.00},
    {"A - nadproza",                  110,                "HIDDEN",     0.00},
    {"A - nadproza opisy",            112,                "Continuous", 0.00},
    {"A - okna",                      4,                  "Continuous", 0.09},
    {"A - okna opisy",                132,                "Continuous", 0.09},
    {"A - opisy",                     7,                  "Continuous", none},
    {"A - opisy pomieszczen",         30,                 "Continuous", 0.00},
    {"A - powierzchnie",              11,                 "HIDDEN",     0.00},
    {"A - schody - balustrady",       8,                  "Continuous", none},
    {"A - schody - balustrady opisy", 251,                "Continuous", none},
    {"A - sciany dzialowe",           124,                "Continuous", 0.30},
    {"A - sciany nosne",              150,                "Continuous", 0.50},
    {"A - sciany proj",               Rgb{0, 165, 82},    "Continuous", 0.50},
    {"A - widokowa",                  Rgb{128, 128, 128}, "Continuous", 0.00},
    {"A - wymiary",                   191,                "Continuous", 0.00},
    {"A - Xref",                      8,                  "Continuous", none},
    {"Defpoints",                     50,                 "Continuous", none},
    {"E - elektryka",                 Rgb{255, 0, 0},     "Continuous", 0.25},
    {"E - elektryka opisy",           Rgb{204, 0, 0},     "Continuous", 0.25},
    {"L - opisy",                     7,                  "Continuous", 0.00},
    {"S - co",                        Rgb{255, 0, 255},   "Continuous", 0.00},
    {"S - co - opis",                 Rgb{165, 0, 124},   "Continuous", 0.00},
    {"S - gaz",                       Rgb{255, 191, 0},   "Continuous", 0.30},
    {"S - gaz opisy",                 Rgb{204, 153, 0},   "Continuous", 0.30},
    {"S - kanalizacja",               Rgb{165, 82, 0},    "Continuous", 0.25},
    {"S - kanalizacja opisy",         Rgb{127, 63, 0},    "Continuous", 0.25},
    {"S - wentylacja",                Rgb{0, 191, 255},   "Continuous", 0.25},
    {"S - wentylacja opisy",          Rgb{0, 153, 204},   "Continuous", 0.25},
    {"S - woda ciepla",               Rgb{255, 0, 63},    "Continuous", 0.25},
    {"S - woda ciepla opisy",         Rgb{204, 0, 51},    "Continuous", 0.25},
    {"S - woda zimna",                Rgb{0, 0, 255},     "Continuous", 0.25},
    {"S - woda zimna opisy",          Rgb{0, 0, 204},     "Continuous", 0.25},
    {"W - formatka",                  171,                "Continuous", 0.00},
    {"W - rzutnie",                   6,                  "Continuous", none},
    {"W - tabelka",                   163,                "Continuous", 0.00},
};

// clang-format on
}  // namespace

// On each line the left name is the member and the right one the array of this file. A member left
// out would compile and silently take its default or empty value.
constexpr StdLayers stdlayers_PL = {
    .RYNEK = Market::PL,
    .BRANZE = BRANZE,
    .DEFAULT_ON = DEFAULT_ON,
    .THICK = THICK,
    .THIN = THIN,
    .SEMANTYKA_ACI = SEMANTYKA_ACI,
    .SEMANTYKA_RGB = SEMANTYKA_RGB,
    .SHORT = SHORT,
};

}  // namespace orve_data

extern "C" int orve_stdlayers_data_PL_selftest() {
    return selftest(orve_data::stdlayers_PL).printCounts("orve_stdlayers_data_PL");
}
