#include <optional>
#include <string>

#include "host/commandline.h"
#include "orve_boot.h"
#include "orve_ui_core.h"
#include "support/text.h"

// ORVE_KANAL shows which release channel the installation follows, and switches it. The way to the test channel takes
// two answers, the way back only Enter.
namespace orve_channel_impl {

namespace {

using host::gcutPrintf;

std::optional<std::string> pytaj(std::string_view prompt) {
    auto answer = host::gcedGetString(false, prompt);
    if (!answer) return {};
    return support::lower(support::trim(*answer));
}

void offerStable() {
    gcutPrintf(
        "\n[ORVE] Kanal: TESTOWY. Masz narzedzia, ktorych klient NIE dostaje —"
        "\n       czesc z nich nie byla jeszcze uruchomiona w programie.");
    auto answer = pytaj("\nWrocic na kanal stabilny (ten, ktory ma klient)? [T/n]: ");
    if (!answer || answer->starts_with('n')) return gcutPrintf("\n[ORVE] Zostajesz na kanale testowym.");
    orve_boot::kanal_ustaw("stable");
    gcutPrintf(
        "\n[ORVE] Kanal: STABILNY. Odpal ORVE_UPDATE i zrestartuj GstarCAD —"
        "\n       dopiero po restarcie bedziesz mial dokladnie to, co klient.");
}

bool wantsTest() {
    auto answer = pytaj("\nPrzelaczyc na kanal TESTOWY? [t/N]: ");
    if (!answer || !answer->starts_with('t')) return false;
    gcutPrintf(
        "\n[ORVE] ⚠ Kanal testowy niesie narzedzia PRZED testem w programie. Nie wlaczaj"
        "\n       go na maszynie, na ktorej prowadzisz szkolenie albo rysujesz dla klienta.");
    return pytaj("\nNa pewno? Wpisz TAK: ") == "tak";
}

void offerTest() {
    gcutPrintf("\n[ORVE] Kanal: STABILNY — masz dokladnie to, co dostaje klient.");
    if (!wantsTest()) return gcutPrintf("\n[ORVE] Zostajesz na kanale stabilnym.");
    orve_boot::kanal_ustaw("test");
    gcutPrintf(
        "\n[ORVE] Kanal: TESTOWY. Odpal ORVE_UPDATE i zrestartuj GstarCAD."
        "\n       Powrot: ta sama komenda ORVE_KANAL.");
}

void orve_channel() { orve_boot::kanal() == "test" ? offerStable() : offerTest(); }

}  // namespace
}  // namespace orve_channel_impl

extern "C" void orve_channel_impl_load() {
    orve_ui_core::add({"ORVE_KANAL", "ORVE_CHANNEL", &orve_channel_impl::orve_channel});
}
