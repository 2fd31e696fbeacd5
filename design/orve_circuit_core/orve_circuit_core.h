#pragma once

#include <array>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "orve_circuit_data.h"

// Checks of a low-voltage circuit: its overload protection, the voltage drop along its cable, and the cross-section
// that the drop asks for. Amperes, metres, square millimetres, volts, ohms and percent. Nothing is refused or
// corrected: the assessment stays with the designer. Verdicts use exact values; those that are given back are rounded.
namespace orve_circuit_core {

// PN-HD 60364-4-43: the design current, the rated current of the device, and what the cable can carry.
struct Protection {
    bool ok;                               // both conditions hold
    bool w14_1;                            // 14.1: IB ≤ In ≤ IZ
    bool w14_2;                            // 14.2: I2 ≤ 1.45 · IZ
    double I2;                             // the conventional tripping current of the device
    std::vector<std::string_view> powody;  // why it is not ok, in words for the user
};
Protection sprawdz_zabezpieczenie(double Ib, double In, double Iz);

// What the circuits of an installation share.
struct Network {
    std::string_view material = "Cu";  // a key of GAMMA
    int faza = 3;                      // any other number: a single phase
    double cosfi = orve_circuit_data::COSFI_DOMYSLNE;
    std::optional<double> U = {};     // without it, the nominal voltage
    std::optional<double> prog = {};  // the permitted drop; without it, the one for the length
};
struct Circuit {
    double Ib, L;  // one way
    Network network = {};
};
struct Cable {
    double s;
    double x0 = orve_circuit_data::X0_DOMYSLNE;  // reactance per metre
    std::string_view obciazenie = "indukcyjne";  // what is no key of ZNAK_X counts as this
};

double prog_spadku_proc(double L);  // the permitted drop
double sinfi(double cosfi);         // of a cosine that was first brought between 0 and 1

// PN-HD 60364-5-52. An unknown material throws KeyError, a cross-section or voltage of 0 ZeroDivisionError.
struct Drop {
    double dU_V, dU_proc, prog_proc;
    bool ok;
    double R, X;  // of the conductor
};
Drop spadek_napiecia(const Circuit&, const Cable&);

inline constexpr std::array PRZEKROJE_STD = {1.5,  2.5,  4.0,  6.0,   10.0,  16.0,  25.0, 35.0,
                                             50.0, 70.0, 95.0, 120.0, 150.0, 185.0, 240.0};

// The least cross-section that keeps the permitted drop, the reactance left out, and the next one that is made.
struct CrossSection {
    double s_min_mm2;
    std::optional<double> s_std_mm2;  // nothing when even the largest is too small
};
CrossSection min_przekroj(const Circuit&);

std::string selftest();  // "OK"; a check that fails throws AssertionError with its message

}  // namespace orve_circuit_core
