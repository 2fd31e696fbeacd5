/*
 * Supplies the standard drawing layers for the German market as compile-time tables. Layer names
 * are grouped in one array for each trade, and BRANZE ties each array to a key, label, colour,
 * plot flag and lineweight. Lists of lower-case fragments single out layers by their wording, and
 * SHORT is a separate, compact set with properties of its own. stdlayers_DE gathers the tables
 * into the record that the self-test checks. The arrays sit in an unnamed namespace, so that other
 * markets can use the same array names without a clash at link time.
 */
#include "stdlayers_data.h"

namespace orve_data {
namespace {
// clang-format off

constexpr std::string_view A[] = {
    "A - tragende Außenwände",
    "A - tragende Innenwände",
    "A - Trennwände",
    "A - Fundamentwände",
    "A - Attikawände",
    "A - Schallschutzwände",
    "A - Brandwände",
    "A - Tragschale Außenwand",
    "A - Dämmung Außenwand",
    "A - Fassade Außenwand",
    "A - Glaswände",
    "A - Fenster",
    "A - Türen",
    "A - Dachfenster",
    "A - Tore",
    "A - Oberlichter",
    "A - Durchbrüche und Öffnungen",
    "A - Nischen",
    "A - Deckenumriss",
    "A - Deckenöffnungen",
    "A - Fußbodenaufbau",
    "A - Fußbodenumriss",
    "A - Sockel",
    "A - abgehängte Decke",
    "A - Decke Niveauwechsel",
    "A - Fußboden Niveauwechsel",
    "A - Balkone",
    "A - Terrassen",
    "A - Treppenlauf",
    "A - Treppenpodest",
    "A - Treppen Lauflinie",
    "A - Geländer",
    "A - Handläufe",
    "A - Zufahrten und Rampen",
    "A - Aufzüge",
    "A - Dachfläche",
    "A - Dachumriss",
    "A - Traufe",
    "A - First und Grat",
    "A - Dachkehle",
    "A - Dachrinnen",
    "A - Fallrohre",
    "A - Blechabdeckungen",
    "A - Schornsteine",
    "A - Dachuntersicht",
    "A - Einbaumöbel",
    "A - bewegliche Möbel",
    "A - Sanitärobjekte",
    "A - Haushaltsgeräte",
    "A - sonstige Ausstattung",
    "A - Außenmaße",
    "A - Innenmaße",
    "A - Höhenmaße",
    "A - Detailmaße",
    "A - Achsen",
    "A - Raumbeschriftung",
    "A - Beschriftung Öffnungen",
    "A - Materialbeschriftung",
    "A - allgemeine Beschriftung",
    "A - Titel",
    "A - Nordpfeil",
    "A - Schnittbeschriftung",
    "A - Raumflächen",
    "A - Absteckmarken",
    "A - Schraffur Schnitt",
    "A - Schraffur Flächen",
    "A - Schraffur Dämmung",
    "A - Schraffur Erdreich",
    "A - Bestand",
    "A - Abbruch",
    "A - Neuplanung",
    "A - Umbau",
};

// The names begin with T although the trade key is K, so the key cannot be compared with the
// prefix to find a trade. Columns, beams and foundations contain a THICK fragment and the last
// three names a THIN one; ring beams, lintels, reinforcement and the other roof timbers contain
// neither.
constexpr std::string_view K[] = {
    "T - Stützen",
    "T - Träger",
    "T - Unterzüge",
    "T - Ringanker",
    "T - Stürze",
    "T - Streifenfundament",
    "T - Einzelfundament",
    "T - Fundamentplatte",
    "T - Deckenbewehrung oben",
    "T - Deckenbewehrung unten",
    "T - Dachstuhl Sparren",
    "T - Dachstuhl Stützen",
    "T - Dachstuhl Pfetten",
    "T - Dachstuhl Kopfbänder",
    "T - Beschriftung",
    "T - Bemaßung",
    "T - Achsen",
};

constexpr std::string_view IE[] = {
    "E - Beleuchtung",
    "E - Schalter",
    "E - Steckdosen 230V",
    "E - Kraftsteckdosen",
    "E - Kabeltrassen",
    "E - Stromkreise",
    "E - Verteiler",
    "E - Zähler",
    "E - Beschriftung",
};

// L - Beschriftung is also a row of SHORT, with a colour and lineweight of its own there, so the
// name alone does not tell which set a layer comes from.
constexpr std::string_view IW[] = {
    "L - Zuluftkanäle",
    "L - Abluftkanäle",
    "L - Zuluftgitter",
    "L - Abluftgitter",
    "L - Wärmerückgewinnung",
    "L - Beschriftung",
};

// KL - Beschriftung contains the whole of L - Beschriftung, so layer names have to be compared in
// full, not searched for inside each other.
constexpr std::string_view IK[] = {
    "KL - Innengeräte",
    "KL - Außengeräte",
    "KL - Kältemittelleitungen",
    "KL - Beschriftung",
};

constexpr std::string_view IS[] = {
    "S - Kaltwasser",
    "S - Warmwasser",
    "S - Zirkulation",
    "S - Schmutzwasser",
    "S - Regenwasser",
    "S - Fallstränge",
    "S - Anschlussleitungen",
    "S - Sanitärobjekte",
    "S - Armaturen",
    "S - Beschriftung",
};

constexpr std::string_view IC[] = {
    "H - Vorlauf",
    "H - Rücklauf",
    "H - Heizkörper",
    "H - Fußbodenheizung Kreise",
    "H - Verteiler",
    "H - Heizkessel",
    "H - Beschriftung",
};

constexpr std::string_view IG[] = {
    "G - Gasinstallation",
    "G - Beschriftung",
};

constexpr std::string_view IT[] = {
    "FM - LAN",
    "FM - TV-SAT",
    "FM - Türsprechanlage",
    "FM - Alarmanlage",
    "FM - Brandmeldeanlage",
    "FM - Zutrittskontrolle",
    "FM - Beschriftung",
};

// The first four names each contain one fragment of SEMANTYKA_ACI: hydrants, extinguishers and
// fire compartments have 1 there, escape routes 3.
constexpr std::string_view P[] = {
    "B - Hydranten",
    "B - Feuerlöscher",
    "B - Brandabschnitte",
    "B - Rettungswege",
    "B - Brandmelder",
    "B - Notbeleuchtung",
    "B - Beschriftung",
};

// Each sign layer is followed by its caption layer. In lower case the names equal the fragments of
// SEMANTYKA_RGB one for one, so a layer renamed here without its fragment there no longer matches
// its colour.
constexpr std::string_view OCH[] = {
    "Brandschutz - Rettungszeichen",
    "Brandschutz - Rettungszeichen Beschriftung",
    "Brandschutz - Brandschutzzeichen",
    "Brandschutz - Brandschutzzeichen Beschriftung",
    "Arbeitsschutz - Hinweiszeichen",
    "Arbeitsschutz - Hinweiszeichen Beschriftung",
    "Arbeitsschutz - Gebotszeichen",
    "Arbeitsschutz - Gebotszeichen Beschriftung",
    "Arbeitsschutz - Verbotszeichen",
    "Arbeitsschutz - Verbotszeichen Beschriftung",
};

constexpr std::string_view Z[] = {
    "AA - Grundstücksgrenze",
    "AA - Baugrenze",
    "AA - Höhenlinien",
    "AA - Straßen",
    "AA - befestigte Zufahrten",
    "AA - Gehwege und Pfade",
    "AA - Traufstreifen",
    "AA - geplante Bepflanzung",
    "AA - Bestandsbepflanzung",
    "AA - zu entfernende Bepflanzung",
    "AA - Einfriedung",
    "AA - Kleinobjekte",
    "AA - Bestandsleitungen",
    "AA - geplante Leitungen",
    "AA - Entwässerung",
    "AA - Beschriftung",
    "AA - Bemaßung",
};

constexpr std::string_view POMOCNICZE[] = {
    "_ - Hilfslinien",
    "_ - Ansichtsfenster",
    "_ - Definitionen",
    "_ - Rahmen und Schriftfeld",
    "_ - Unterlage DWG",
    "_ - Unterlage PDF",
    "_ - Unterlage Raster",
};

// The arrays in the last column must be declared above this table. The keys are the same as in the
// Polish data and are not translated, while labels and layer names are. Only K has 0.35 as its
// lineweight, the others 0.25.
constexpr Trade BRANZE[] = {
    // key  label                                            colour           plottable  lineweight  layers
    {"A",   "Architektur",                                   {140, 70, 170},  true,      0.25,       A},
    {"K",   "Tragwerk",                                      {120, 70, 35},   true,      0.35,       K},
    {"IE",  "Installationen - Elektrik",                     {45, 150, 55},   true,      0.25,       IE},
    {"IW",  "Installationen - Lüftung",                      {25, 165, 175},  true,      0.25,       IW},
    {"IK",  "Installationen - Klima",                        {55, 125, 210},  true,      0.25,       IK},
    {"IS",  "Installationen - Sanitär",                      {35, 75, 190},   true,      0.25,       IS},
    {"IC",  "Installationen - Heizung",                      {215, 110, 30},  true,      0.25,       IC},
    {"IG",  "Installationen - Gas",                          {215, 195, 40},  true,      0.25,       IG},
    {"IT",  "Installationen - Fernmeldetechnik",             {195, 60, 150},  true,      0.25,       IT},
    {"P",   "Brandschutz",                                   {225, 30, 30},   true,      0.25,       P},
    {"OCH", "Schutz: Arbeitsschutz und Brandschutz (Farbe)", {38, 153, 0},    true,      0.25,       OCH},
    {"Z",   "Außenanlagen",                                  {130, 140, 45},  true,      0.25,       Z},
    {"_",   "Hilfs- / Systemebenen (nicht plotten)",         {128, 128, 128}, false,     0.25,       POMOCNICZE},
};

// Every entry has to be a key of BRANZE. The installations, P and OCH are not listed, so they are
// not on by default.
constexpr std::string_view DEFAULT_ON[] = {"A", "K", "Z", "_"};
// These are parts of words: unterzüg is found in T - Unterzüge, and stütze in both T - Stützen and
// T - Dachstuhl Stützen. The layer names have capitals, so they must be lowered before the
// comparison. No layer name contains both a THICK and a THIN fragment, and a new fragment should
// keep it so.
constexpr std::string_view THICK[] = {"tragende", "fundament", "stütze", "träger", "unterzüg"};
// The ending decides for flächen: A - Raumflächen contains it, A - Dachfläche does not. The
// umlauts in the fragments are small letters in the layer names too, so lowering A to Z is enough;
// a fragment for Öffnungen would need more.
constexpr std::string_view THIN[] = {"maß", "beschriftung", "achsen", "schraffur", "titel", "flächen"};

// In the ACI palette 5 is blue, 1 red and 3 green. No fragment here contains another, so the order
// of the rows is free, unlike in SEMANTYKA_RGB. No layer name contains fragments of both tables.
constexpr ColourRule<int> SEMANTYKA_ACI[] = {
    {"kaltwasser",      5},
    {"warmwasser",      1},
    {"hydranten",       1},
    {"feuerlöscher",    1},
    {"brandabschnitte", 1},
    {"rettungswege",    3},
};

// The order matters because the first fragment found in the name decides. Brandschutz -
// Rettungszeichen Beschriftung contains both of the first two fragments; if they were swapped, the
// caption would get the {38, 153, 0} of the sign instead of its own darker {31, 127, 0}.
constexpr ColourRule<Rgb> SEMANTYKA_RGB[] = {
    // what contains another fragment stands before it
    {"brandschutz - rettungszeichen beschriftung",    {31, 127, 0}},
    {"brandschutz - rettungszeichen",                 {38, 153, 0}},
    {"brandschutz - brandschutzzeichen beschriftung", {204, 0, 0}},
    {"brandschutz - brandschutzzeichen",              {255, 0, 0}},
    {"arbeitsschutz - hinweiszeichen beschriftung",   {204, 153, 0}},
    {"arbeitsschutz - hinweiszeichen",                {255, 191, 0}},
    {"arbeitsschutz - gebotszeichen beschriftung",    {0, 102, 204}},
    {"arbeitsschutz - gebotszeichen",                 {0, 127, 255}},
    {"arbeitsschutz - verbotszeichen beschriftung",   {204, 0, 0}},
    {"arbeitsschutz - verbotszeichen",                {255, 0, 0}},
};

// A colour is either an index or an Rgb value. In the last column none leaves the lineweight
// unset, which differs from 0.00, a value of its own. The names 0 and Defpoints have a fixed
// meaning in DWG drawings and must not be translated. The set does not follow the trades: heating,
// gas and ventilation all stand under S. A - Fenster is in both sets, here with colour 4 and 0.09,
// in the full set under a trade with 0.25.
constexpr LayerSpec SHORT[] = {
    // name                                 colour              linetype      lineweight
    {"!!! Zu klären",                       Rgb{194, 10, 10},   "Continuous", 0.25},
    {"0",                                   7,                  "Continuous", none},
    {"A - Haushaltsgeräte",                 252,                "Continuous", 0.00},
    {"A - Abbruch",                         Rgb{255, 0, 0},     "HIDDEN",     0.09},
    {"A - Türen",                           63,                 "Continuous", 0.18},
    {"A - Türen Beschriftung",              65,                 "Continuous", 0.18},
    {"A - Schraffur",                       252,                "Continuous", 0.00},
    {"A - Möbel",                           31,                 "Continuous", 0.00},
    {"A - Stürze",                          110,                "HIDDEN",     0.00},
    {"A - Stürze Beschriftung",             112,                "Continuous", 0.00},
    {"A - Fenster",                         4,                  "Continuous", 0.09},
    {"A - Fenster Beschriftung",            132,                "Continuous", 0.09},
    {"A - Beschriftung",                    7,                  "Continuous", none},
    {"A - Raumbeschriftung",                30,                 "Continuous", 0.00},
    {"A - Flächen",                         11,                 "HIDDEN",     0.00},
    {"A - Treppen - Geländer",              8,                  "Continuous", none},
    {"A - Treppen - Geländer Beschriftung", 251,                "Continuous", none},
    {"A - Trennwände",                      124,                "Continuous", 0.30},
    {"A - tragende Wände",                  150,                "Continuous", 0.50},
    {"A - geplante Wände",                  Rgb{0, 165, 82},    "Continuous", 0.50},
    {"A - Ansicht",                         Rgb{128, 128, 128}, "Continuous", 0.00},
    {"A - Bemaßung",                        191,                "Continuous", 0.00},
    {"A - Xref",                            8,                  "Continuous", none},
    {"Defpoints",                           50,                 "Continuous", none},
    {"E - Elektro",                         Rgb{255, 0, 0},     "Continuous", 0.25},
    {"E - Elektro Beschriftung",            Rgb{204, 0, 0},     "Continuous", 0.25},
    {"L - Beschriftung",                    7,                  "Continuous", 0.00},
    {"S - Heizung",                         Rgb{255, 0, 255},   "Continuous", 0.00},
    {"S - Heizung - Beschriftung",          Rgb{165, 0, 124},   "Continuous", 0.00},
    {"S - Gas",                             Rgb{255, 191, 0},   "Continuous", 0.30},
    {"S - Gas Beschriftung",                Rgb{204, 153, 0},   "Continuous", 0.30},
    {"S - Kanalisation",                    Rgb{165, 82, 0},    "Continuous", 0.25},
    {"S - Kanalisation Beschriftung",       Rgb{127, 63, 0},    "Continuous", 0.25},
    {"S - Lüftung",                         Rgb{0, 191, 255},   "Continuous", 0.25},
    {"S - Lüftung Beschriftung",            Rgb{0, 153, 204},   "Continuous", 0.25},
    {"S - Warmwasser",                      Rgb{255, 0, 63},    "Continuous", 0.25},
    {"S - Warmwasser Beschriftung",         Rgb{204, 0, 51},    "Continuous", 0.25},
    {"S - Kaltwasser",                      Rgb{0, 0, 255},     "Continuous", 0.25},
    {"S - Kaltwasser Beschriftung",         Rgb{0, 0, 204},     "Continuous", 0.25},
    {"W - Blattrahmen",                     171,                "Continuous", 0.00},
    {"W - Ansichtsfenster",                 6,                  "Continuous", none},
    {"W - Schriftfeld",                     163,                "Continuous", 0.00},
};

// clang-format on
}  // namespace

constexpr StdLayers stdlayers_DE = {
    .RYNEK = Market::DE,
    .BRANZE = BRANZE,
    .DEFAULT_ON = DEFAULT_ON,
    .THICK = THICK,
    .THIN = THIN,
    .SEMANTYKA_ACI = SEMANTYKA_ACI,
    .SEMANTYKA_RGB = SEMANTYKA_RGB,
    .SHORT = SHORT,
};

}  // namespace orve_data

// C linkage keeps the name unmangled, so it has to be unique in the whole program; the market
// suffix sees to that.
extern "C" int orve_stdlayers_data_DE_selftest() {
    return selftest(orve_data::stdlayers_DE).printCounts("orve_stdlayers_data_DE");
}
