#pragma once

#include <optional>
#include <span>
#include <string_view>

// The norm values behind the check of a low-voltage circuit. The assessment stays with the designer.
namespace orve_circuit_data {

// Overload: I2 = WSPOLCZYNNIK_I2 · In must not exceed WSPOLCZYNNIK_14_2 · IZ. Equal values, two uses.
inline constexpr double WSPOLCZYNNIK_I2 = 1.45;
inline constexpr double WSPOLCZYNNIK_14_2 = 1.45;

// Voltage drop in % of the nominal voltage. An internal supply line may lose more for every metre beyond WLZ_PROG_M.
inline constexpr double SPADEK_MAX_PROC = 4.0;
inline constexpr double WLZ_DODATEK_NA_M = 0.005;
inline constexpr double WLZ_DODATEK_MAX = 0.5;
inline constexpr double WLZ_PROG_M = 100.0;

struct Entry {
    std::string_view key;
    double value;
};
// Conductivity in m/(Ω·mm²); the first material is the usual one.
inline constexpr Entry GAMMA[] = {{"Cu", 56.0}, {"Al", 35.0}};

inline constexpr double X0_DOMYSLNE = 8e-5;  // reactance in Ω/m
inline constexpr double UN_TROJFAZ = 400.0;  // V between lines
inline constexpr double UNF_JEDNOFAZ = 230.0;
inline constexpr double COSFI_DOMYSLNE = 0.93;

// How the reactance counts in the voltage drop, by kind of load.
inline constexpr Entry ZNAK_X[] = {{"indukcyjne", 1.0}, {"pojemnościowe", -1.0}};

inline constexpr std::string_view ZRODLO =
    "Instalacje elektryczne w obiektach budowlanych, wyd.5 PWN 2019; "
    "PN-HD 60364-4-43 (14.1/14.2), PN-HD 60364-5-52 (spadek 18.24-18.28, próg 4%)";

std::optional<double> find(std::span<const Entry> table, std::string_view key);  // only the exact key is found

}  // namespace orve_circuit_data
