#pragma once

#include <optional>
#include <string>
#include <vector>

#include "orve_circuit_core.h"
#include "orve_table_core.h"

// From what the user has entered to verdicts, as lines of a report and as a table. Numbers have a decimal point in
// every market.
namespace orve_circuit_impl {

// A circuit as it was entered. What was left empty or could not be read is 0.
struct EnteredCircuit {
    std::string nazwa;
    double Ib, In, Iz, L, s;
};

struct Assessment {
    EnteredCircuit obwod;
    orve_circuit_core::Protection zab;
    std::optional<double> dU_proc;  // nothing when it cannot be known, without a length or a cross-section
    double prog_proc;
    bool isDropPermitted;                                    // never when the drop is not known
    std::optional<orve_circuit_core::CrossSection> mp = {};  // what would do, when the drop is too large
    bool ok() const { return zab.ok && isDropPermitted; }
};
Assessment oblicz_obwod(const EnteredCircuit&, const orve_circuit_core::Network&);

std::vector<std::string> raport_linie(const std::vector<Assessment>&, const orve_circuit_core::Network&);

orve_table_core::Table tabela_dane(const std::vector<Assessment>&);  // circuits that need attention are red

}  // namespace orve_circuit_impl
