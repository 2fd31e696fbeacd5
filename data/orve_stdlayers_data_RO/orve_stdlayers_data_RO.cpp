#include "stdlayers_data.h"

namespace orve_data {
namespace {
// clang-format off

constexpr std::string_view A[] = {
    "A - pereți portanți exteriori",
    "A - pereți portanți interiori",
    "A - pereți despărțitori",
    "A - pereți de fundație",
    "A - pereți de atic",
    "A - pereți fonoizolanți",
    "A - pereți antifoc",
    "A - strat portant perete exterior",
    "A - termoizolație perete exterior",
    "A - fațadă perete exterior",
    "A - pereți vitrați",
    "A - ferestre",
    "A - uși",
    "A - ferestre de mansardă",
    "A - porți",
    "A - luminatoare",
    "A - străpungeri și goluri",
    "A - nișe",
    "A - contur planșeu",
    "A - goluri în planșeu",
    "A - straturi pardoseală",
    "A - contur pardoseală",
    "A - socluri",
    "A - tavan suspendat",
    "A - tavan schimbare de nivel",
    "A - pardoseală schimbare de nivel",
    "A - balcoane",
    "A - terase",
    "A - rampă scară",
    "A - podest scară",
    "A - linia de mers scară",
    "A - balustrade",
    "A - mâini curente",
    "A - accese și rampe",
    "A - ascensoare",
    "A - versant acoperiș",
    "A - contur acoperiș",
    "A - streașină",
    "A - coamă și muchie",
    "A - dolie acoperiș",
    "A - jgheaburi",
    "A - burlane",
    "A - tinichigerie",
    "A - coșuri de fum",
    "A - căptușeală streașină",
    "A - mobilier fix",
    "A - mobilier mobil",
    "A - obiecte sanitare",
    "A - electrocasnice",
    "A - alte dotări",
    "A - cote exterioare",
    "A - cote interioare",
    "A - cote de nivel",
    "A - cote de detaliu",
    "A - axe",
    "A - denumiri încăperi",
    "A - descriere tâmplărie",
    "A - descriere materiale",
    "A - descriere generală",
    "A - titluri",
    "A - săgeata nordului",
    "A - descriere secțiune",
    "A - suprafețe încăperi",
    "A - repere de trasare",
    "A - hașură secțiune",
    "A - hașură suprafețe",
    "A - hașură termoizolație",
    "A - hașură teren",
    "A - existent",
    "A - de demolat",
    "A - propus",
    "A - modificări",
};

constexpr std::string_view K[] = {
    "R - stâlpi",
    "R - grinzi",
    "R - grinzi principale",
    "R - centuri",
    "R - buiandrugi",
    "R - fundație continuă",
    "R - fundație izolată",
    "R - radier",
    "R - armare planșeu superioară",
    "R - armare planșeu inferioară",
    "R - șarpantă căpriori",
    "R - șarpantă popi",
    "R - șarpantă pane",
    "R - șarpantă contrafișe",
    "R - descriere",
    "R - cote",
    "R - axe",
};

constexpr std::string_view IE[] = {
    "IE - iluminat",
    "IE - întrerupătoare",
    "IE - prize 230V",
    "IE - prize de forță",
    "IE - trasee de cabluri",
    "IE - circuite",
    "IE - tablou electric",
    "IE - contoare",
    "IE - descriere",
};

constexpr std::string_view IW[] = {
    "IV - canale de introducere",
    "IV - canale de evacuare",
    "IV - grile de introducere",
    "IV - grile de evacuare",
    "IV - recuperator",
    "IV - descriere",
};

constexpr std::string_view IK[] = {
    "IC - unități interioare",
    "IC - unități exterioare",
    "IC - trasee frigorifice",
    "IC - descriere",
};

constexpr std::string_view IS[] = {
    "IS - apă rece",
    "IS - apă caldă",
    "IS - recirculare",
    "IS - canalizare menajeră",
    "IS - canalizare pluvială",
    "IS - coloane",
    "IS - legături",
    "IS - obiecte sanitare",
    "IS - armături",
    "IS - descriere",
};

constexpr std::string_view IC[] = {
    "IT - tur",
    "IT - retur",
    "IT - radiatoare",
    "IT - încălzire în pardoseală circuite",
    "IT - distribuitor",
    "IT - cazan",
    "IT - descriere",
};

constexpr std::string_view IG[] = {
    "IG - instalație de gaze",
    "IG - descriere",
};

constexpr std::string_view IT[] = {
    "CS - LAN",
    "CS - TV-SAT",
    "CS - interfon",
    "CS - alarmă antiefracție",
    "CS - detecție incendiu",
    "CS - control acces",
    "CS - descriere",
};

constexpr std::string_view P[] = {
    "PSI - hidranți",
    "PSI - stingătoare",
    "PSI - compartimentări antifoc",
    "PSI - căi de evacuare",
    "PSI - detectoare de incendiu",
    "PSI - iluminat de siguranță",
    "PSI - descriere",
};

constexpr std::string_view OCH[] = {
    "PSI - indicatoare de evacuare",
    "PSI - indicatoare de evacuare descriere",
    "PSI - indicatoare PSI",
    "PSI - indicatoare PSI descriere",
    "SSM - indicatoare de informare",
    "SSM - indicatoare de informare descriere",
    "SSM - indicatoare de obligare",
    "SSM - indicatoare de obligare descriere",
    "SSM - indicatoare de interzicere",
    "SSM - indicatoare de interzicere descriere",
};

constexpr std::string_view Z[] = {
    "AE - limită teren",
    "AE - linie de construcție",
    "AE - curbe de nivel",
    "AE - drumuri",
    "AE - platforme carosabile",
    "AE - trotuare și alei",
    "AE - trotuar de gardă",
    "AE - vegetație propusă",
    "AE - vegetație existentă",
    "AE - vegetație de îndepărtat",
    "AE - împrejmuire",
    "AE - obiecte mici",
    "AE - rețele existente",
    "AE - rețele propuse",
    "AE - drenaj",
    "AE - descriere",
    "AE - cote",
};

constexpr std::string_view POMOCNICZE[] = {
    "_ - auxiliare",
    "_ - ferestre de vizualizare",
    "_ - definiții",
    "_ - chenar și indicator",
    "_ - suport DWG",
    "_ - suport PDF",
    "_ - suport raster",
};

constexpr Trade BRANZE[] = {
    // key  label                                    colour           plottable  lineweight  layers
    {"A",   "Arhitectură",                           {140, 70, 170},  true,      0.25,       A},
    {"K",   "Structură",                             {120, 70, 35},   true,      0.35,       K},
    {"IE",  "Instalații - electrice",                {45, 150, 55},   true,      0.25,       IE},
    {"IW",  "Instalații - ventilație",               {25, 165, 175},  true,      0.25,       IW},
    {"IK",  "Instalații - climatizare",              {55, 125, 210},  true,      0.25,       IK},
    {"IS",  "Instalații - sanitare",                 {35, 75, 190},   true,      0.25,       IS},
    {"IC",  "Instalații - încălzire",                {215, 110, 30},  true,      0.25,       IC},
    {"IG",  "Instalații - gaze",                     {215, 195, 40},  true,      0.25,       IG},
    {"IT",  "Instalații - telecomunicații",          {195, 60, 150},  true,      0.25,       IT},
    {"P",   "PSI",                                   {225, 30, 30},   true,      0.25,       P},
    {"OCH", "Protecție: SSM și PSI (color)",         {38, 153, 0},    true,      0.25,       OCH},
    {"Z",   "Amenajarea terenului",                  {130, 140, 45},  true,      0.25,       Z},
    {"_",   "Auxiliare / de sistem (fără tipărire)", {128, 128, 128}, false,     0.25,       POMOCNICZE},
};

constexpr std::string_view DEFAULT_ON[] = {"A", "K", "Z", "_"};
constexpr std::string_view THICK[] = {"portanț", "fundație", "stâlp", "grinzi", "radier", "popi"};
constexpr std::string_view THIN[] = {"cote", "descriere", "denumiri", "axe", "hașură", "titluri", "suprafețe"};

constexpr ColourRule<int> SEMANTYKA_ACI[] = {
    {"apă rece",        5},
    {"apă caldă",       1},
    {"hidranți",        1},
    {"stingătoare",     1},
    {"compartimentări", 1},
    {"căi de evacuare", 3},
};

constexpr ColourRule<Rgb> SEMANTYKA_RGB[] = {
    // what contains another fragment stands before it
    {"psi - indicatoare de evacuare descriere",    {31, 127, 0}},
    {"psi - indicatoare de evacuare",              {38, 153, 0}},
    {"psi - indicatoare psi descriere",            {204, 0, 0}},
    {"psi - indicatoare psi",                      {255, 0, 0}},
    {"ssm - indicatoare de informare descriere",   {204, 153, 0}},
    {"ssm - indicatoare de informare",             {255, 191, 0}},
    {"ssm - indicatoare de obligare descriere",    {0, 102, 204}},
    {"ssm - indicatoare de obligare",              {0, 127, 255}},
    {"ssm - indicatoare de interzicere descriere", {204, 0, 0}},
    {"ssm - indicatoare de interzicere",           {255, 0, 0}},
};

constexpr LayerSpec SHORT[] = {
    // name                              colour              linetype      lineweight
    {"!!! De clarificat",                Rgb{194, 10, 10},   "Continuous", 0.25},
    {"0",                                7,                  "Continuous", none},
    {"A - electrocasnice",               252,                "Continuous", 0.00},
    {"A - demolări",                     Rgb{255, 0, 0},     "HIDDEN",     0.09},
    {"A - uși",                          63,                 "Continuous", 0.18},
    {"A - uși descriere",                65,                 "Continuous", 0.18},
    {"A - hașură",                       252,                "Continuous", 0.00},
    {"A - mobilier",                     31,                 "Continuous", 0.00},
    {"A - buiandrugi",                   110,                "HIDDEN",     0.00},
    {"A - buiandrugi descriere",         112,                "Continuous", 0.00},
    {"A - ferestre",                     4,                  "Continuous", 0.09},
    {"A - ferestre descriere",           132,                "Continuous", 0.09},
    {"A - descriere",                    7,                  "Continuous", none},
    {"A - denumiri încăperi",            30,                 "Continuous", 0.00},
    {"A - suprafețe",                    11,                 "HIDDEN",     0.00},
    {"A - scări - balustrade",           8,                  "Continuous", none},
    {"A - scări - balustrade descriere", 251,                "Continuous", none},
    {"A - pereți despărțitori",          124,                "Continuous", 0.30},
    {"A - pereți portanți",              150,                "Continuous", 0.50},
    {"A - pereți propuși",               Rgb{0, 165, 82},    "Continuous", 0.50},
    {"A - vedere",                       Rgb{128, 128, 128}, "Continuous", 0.00},
    {"A - cote",                         191,                "Continuous", 0.00},
    {"A - Xref",                         8,                  "Continuous", none},
    {"Defpoints",                        50,                 "Continuous", none},
    {"E - electrice",                    Rgb{255, 0, 0},     "Continuous", 0.25},
    {"E - electrice descriere",          Rgb{204, 0, 0},     "Continuous", 0.25},
    {"L - descriere",                    7,                  "Continuous", 0.00},
    {"S - încălzire",                    Rgb{255, 0, 255},   "Continuous", 0.00},
    {"S - încălzire - descriere",        Rgb{165, 0, 124},   "Continuous", 0.00},
    {"S - gaze",                         Rgb{255, 191, 0},   "Continuous", 0.30},
    {"S - gaze descriere",               Rgb{204, 153, 0},   "Continuous", 0.30},
    {"S - canalizare",                   Rgb{165, 82, 0},    "Continuous", 0.25},
    {"S - canalizare descriere",         Rgb{127, 63, 0},    "Continuous", 0.25},
    {"S - ventilație",                   Rgb{0, 191, 255},   "Continuous", 0.25},
    {"S - ventilație descriere",         Rgb{0, 153, 204},   "Continuous", 0.25},
    {"S - apă caldă",                    Rgb{255, 0, 63},    "Continuous", 0.25},
    {"S - apă caldă descriere",          Rgb{204, 0, 51},    "Continuous", 0.25},
    {"S - apă rece",                     Rgb{0, 0, 255},     "Continuous", 0.25},
    {"S - apă rece descriere",           Rgb{0, 0, 204},     "Continuous", 0.25},
    {"W - chenar planșă",                171,                "Continuous", 0.00},
    {"W - ferestre de vizualizare",      6,                  "Continuous", none},
    {"W - indicator",                    163,                "Continuous", 0.00},
};

// clang-format on
}  // namespace

constexpr StdLayers stdlayers_RO = {
    .RYNEK = Market::RO,
    .BRANZE = BRANZE,
    .DEFAULT_ON = DEFAULT_ON,
    .THICK = THICK,
    .THIN = THIN,
    .SEMANTYKA_ACI = SEMANTYKA_ACI,
    .SEMANTYKA_RGB = SEMANTYKA_RGB,
    .SHORT = SHORT,
};

}  // namespace orve_data

extern "C" int orve_stdlayers_data_RO_selftest() {
    return selftest(orve_data::stdlayers_RO).printCounts("orve_stdlayers_data_RO");
}
