#include "orve_circuit_core.h"

#include <algorithm>
#include <cmath>

#include "support/error.h"
#include "support/format.h"
#include "support/number.h"

namespace orve_circuit_core {

using namespace orve_circuit_data;
using support::rounded;

namespace {

double conductivity(std::string_view material) {
    if (const auto gamma = find(GAMMA, material)) return *gamma;
    throw support::Error("KeyError", support::quoted(material));
}

double voltage(const Network& network) { return network.U.value_or(network.faza == 3 ? UN_TROJFAZ : UNF_JEDNOFAZ); }

// The drop in volts for each ampere and ohm: in a single phase the current comes back through the same cable.
double phaseFactor(const Network& network) { return network.faza == 3 ? std::sqrt(3.0) : 2.0; }

double quotient(double dividend, double divisor) {
    if (divisor == 0) throw support::ZeroDivisionError("float division by zero");
    return dividend / divisor;
}

}  // namespace

Protection sprawdz_zabezpieczenie(double Ib, double In, double Iz) {
    const bool carriesLoad = Ib <= In, protectsCable = In <= Iz;
    const double I2 = WSPOLCZYNNIK_I2 * In;
    const bool w14_2 = I2 <= WSPOLCZYNNIK_14_2 * Iz;
    Protection result{carriesLoad && protectsCable && w14_2, carriesLoad && protectsCable, w14_2, rounded(I2, 2), {}};
    if (!carriesLoad) result.powody.push_back("IB > In (zabezpieczenie za małe względem obciążenia)");
    if (!protectsCable) result.powody.push_back("In > IZ (przewód za cienki względem zabezpieczenia)");
    if (!w14_2) result.powody.push_back("I2 > 1,45·IZ (warunek 14.2 niespełniony)");
    return result;
}

double prog_spadku_proc(double L) {
    const double beyond = L > WLZ_PROG_M ? L - WLZ_PROG_M : 0;
    return SPADEK_MAX_PROC + std::min(WLZ_DODATEK_MAX, beyond * WLZ_DODATEK_NA_M);
}

double sinfi(double cosfi) {
    if (!(cosfi < 1)) cosfi = 1;  // this also takes what is not a number
    if (!(cosfi > 0)) cosfi = 0;
    return std::sqrt(1 - cosfi * cosfi);
}

Drop spadek_napiecia(const Circuit& circuit, const Cable& cable) {
    const auto& [Ib, L, network] = circuit;
    const double R = quotient(L, conductivity(network.material) * cable.s);
    const double X = cable.x0 * L;
    const double sign = find(ZNAK_X, cable.obciazenie).value_or(1);
    const double dU = phaseFactor(network) * Ib * (R * network.cosfi + sign * X * sinfi(network.cosfi));
    const double percent = quotient(dU * 100, voltage(network));
    const double limit = network.prog.value_or(prog_spadku_proc(L));
    return {rounded(dU, 2), rounded(percent, 3), rounded(limit, 3), percent <= limit, rounded(R, 4), rounded(X, 4)};
}

CrossSection min_przekroj(const Circuit& circuit) {
    const auto& [Ib, L, network] = circuit;
    const double limit = network.prog.value_or(prog_spadku_proc(L));
    const double least = quotient(phaseFactor(network) * Ib * L * network.cosfi * 100,
                                  conductivity(network.material) * voltage(network) * limit);
    const auto* made = std::ranges::find_if(PRZEKROJE_STD, [&](double s) { return s >= least - 1e-9; });
    return {rounded(least, 3), made == PRZEKROJE_STD.end() ? std::nullopt : std::optional(*made)};
}

}  // namespace orve_circuit_core
