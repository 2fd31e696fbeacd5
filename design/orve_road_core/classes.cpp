#include "classes.h"

#include <algorithm>
#include <cmath>

#include "support/error.h"
#include "support/format.h"

namespace orve_road_core {

// clang-format off
constexpr std::array<RoadClass, 7> KLASY{{
    // code  pas  pas_tr  spadek  pobocze  awaryjny  Vp
    {"A",  3.75,  3.5,    2.5,    0.75,     3.0,    140},
    {"S",  3.5,   3.25,   2.5,    0.75,     2.5,    120},
    {"GP", 3.5,   3.25,   2.5,    1.0,      0.0,    100},
    {"G",  3.5,   3.25,   2.0,    1.25,     0.0,     80},
    {"Z",  3.0,   2.75,   2.0,    1.0,      0.0,     60},
    {"L",  2.75,  2.5,    2.0,    0.75,     0.0,     50},
    {"D",  2.5,   2.25,   2.0,    0.75,     0.0,     40},
}};
constexpr std::array<SteepestGrade, 12> POCHYLENIE_MAX{{
    // Vp usual trudne
    {140,   4,     5},
    {130,   4,     5},
    {120,   5,     6},
    {110,   5,     6},
    {100,   6,     7},
    { 90,   6,     7},
    { 80,   7,     8},
    { 70,   7,     8},
    { 60,   8,    10},
    { 50,   9,    11},
    { 40,  10,    12},
    { 30,  10,    12},
}};
constexpr std::array<PavementLayer, 4> WARSTWY_NAWIERZCHNI{{
    {"w. scieralna",         0.04},
    {"w. wiazaca",           0.08},
    {"podbudowa zasadnicza", 0.18},
    {"podbudowa pomocnicza", 0.2},
}};
// clang-format on

const RoadClass& roadClassOf(std::string_view code) {
    const auto* const found = std::ranges::find(KLASY, code, &RoadClass::code);
    if (found == KLASY.end()) throw support::Error("KeyError", support::quoted(code));
    return *found;
}

std::span<const PavementLayer> layersOr(std::span<const PavementLayer> given) {
    return given.empty() ? std::span<const PavementLayer>(WARSTWY_NAWIERZCHNI) : given;
}

std::vector<std::string_view> klasy_lista() {
    std::vector<std::string_view> codes;
    for (const auto& road : KLASY) codes.push_back(road.code);
    return codes;
}

double skarpa_n(std::string_view klasa, double H) { return (klasa == "A" || klasa == "S") && H <= 2.0 ? 3.0 : 1.5; }

double szer_jezdni(std::string_view klasa, int pasy, bool trudne) {
    const auto& road = roadClassOf(klasa);
    return std::max(pasy, 2) * (trudne ? road.pas_tr : road.pas);
}

GradeVerdict pochylenie_ok(double Vp, double pochylenie_proc, bool trudne) {
    const auto away = [&](const SteepestGrade& row) { return std::pair(std::abs(row.Vp - Vp), row.Vp); };
    const auto nearest = std::ranges::min(POCHYLENIE_MAX, {}, away);
    const int limit = trudne ? nearest.trudne : nearest.usual;
    return {.ok = std::abs(pochylenie_proc) <= limit + 1e-9, .limit = limit};
}

}  // namespace orve_road_core
