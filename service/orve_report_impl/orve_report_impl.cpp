#include <cstdlib>
#include <filesystem>
#include <optional>
#include <string>

#include "host/commandline.h"
#include "orve_boot.h"
#include "orve_cad_core.h"
#include "orve_ui_core.h"
#include "sources.h"
#include "support/clock.h"
#include "support/file.h"
#include "support/format.h"
#include "support/text.h"

// ORVE_RAPORT gathers what support needs to know about an installation in one text file, which the user sends to them.
namespace orve_report_impl {

namespace fs = std::filesystem;
using support::fill;

namespace {

constexpr std::string_view ORVE_VER = "2026-08-20";
constexpr std::string_view ADRES_WSPARCIA =
    "wsparcie@pelmak.example";  // a placeholder: whoever delivers Orve puts theirs

// The installation may lie where nothing can be written, and then has no identifier.
std::string guid() try { return orve_boot::guid(); } catch (const std::exception&) {
    return "?";
}

std::string program() {
    orve_cad_core::zapisz_kontekst_cad();
    std::string lines;
    for (const std::string_view name : {"PRODUCT", "LOCALE", "PKSER", "ACADVER", "LOGINNAME"})
        lines += fill("  %-10s %s\n", name, orve_cad_core::sysvar(name).value_or("None"));
    return lines + "  -> do crash-logu: " + orve_boot::kontekst_cad();
}

std::string wersje() {
    const auto current = orve_boot::wczytaj_current();
    std::string lines;
    for (const auto& [name, value] : *current.as<support::Json::Object>())
        lines += fill("\n  %-10s %s", name, value.value());
    return lines.empty() ? "  (brak / puste)" : lines.substr(1);
}

std::string sekcja(std::string_view tytul, const std::optional<fs::path>& sciezka) {
    const auto text = sciezka ? tail(*sciezka) : std::nullopt;
    return fill("\n\n=============== %s ===============\nplik: %s\n%s", tytul,
                sciezka ? sciezka->string() : "(nie znaleziono)", text.value_or("(brak pliku)"));
}

std::string raport() {
    const auto log = orve_boot::sciezka_logu();
    const fs::path previous = log.string() + ".1";
    auto text = fill(
        "================= ORVE RAPORT DIAGNOSTYCZNY =================\n"
        "Zlozony       : %s\n"
        "ORVE_RAPORT   : v%s\n"
        "Wersja ORVE   : %s\n"
        "Kanal         : %s\n"
        "Instalacja ID : %s\n"
        "Katalog       : %s\n"
        "\n"
        "----- SRODOWISKO PYTHONA (z wnetrza GstarCAD) -----\n"
        "%s\n"
        "\n"
        "----- KONTEKST GstarCAD (live: PRODUCT/LOCALE/PKSER) -----\n"
        "%s\n"
        "\n"
        "----- AKTYWNE WERSJE (current.json) -----\n"
        "%s",
        support::localTime("%Y-%m-%d %H:%M:%S"), ORVE_VER, orve_boot::zainstalowana_wersja(), orve_boot::kanal(),
        guid(), orve_boot::install_dir().string(), env_dump(), program(), wersje());
    text += sekcja("BLEDY NARZEDZI (bledy.log)", orve_boot::bledy_path());
    text += sekcja("LOG SUPPORTOWY (orve.log)", log);
    std::error_code unreachable;
    if (is_regular_file(previous, unreachable)) text += sekcja("LOG SUPPORTOWY — POPRZEDNI (orve.log.1)", previous);
    text += sekcja("LOG INSTALATORA (install-log)", najnowszy_install_log());
    text += sekcja("LICZNIKI UZYCIA (uzycie.json, anonimowe)", orve_boot::stats_path());
    return text + "\n\n=================== KONIEC RAPORTU ===================";
}

// Where the user finds it: on the desktop, if there is one.
fs::path sciezka_zapisu(const std::string& nazwa) {
    const auto home = support::homeFolder();
    for (const auto* desktop : {"Desktop", "Pulpit"})
        if (is_directory(home / desktop)) return home / desktop / nazwa;
    if (const char* data = std::getenv("LOCALAPPDATA"); data && *data) {
        std::error_code problem;
        create_directories(fs::path(data) / "ORVE", problem);
        if (!problem) return fs::path(data) / "ORVE" / nazwa;
    }
    return home / nazwa;
}

// Logs of other programs may have line ends of either kind; the report has those that every editor shows.
std::string withWindowsLineEnds(std::string_view text) {
    return support::replaceAll(support::replaceAll(text, "\r\n", "\n"), "\n", "\r\n");
}

void writeReport() {
    const auto text = orve_boot::withoutSecrets(raport());
    const auto sciezka = sciezka_zapisu(support::localTime("ORVE-raport-%Y%m%d-%H%M%S.txt"));
    support::replaceFile(sciezka, withWindowsLineEnds(text));
    host::gcutPrintf("\n=== ORVE_RAPORT ===");
    host::gcutPrintf("\nZapisano raport diagnostyczny:");
    host::gcutPrintf("\n  " + sciezka.string());
    host::gcutPrintf(fill("\nWyslij ten JEDEN plik na: %s — zawiera wszystko, co potrzebne.", ADRES_WSPARCIA));
}

}  // namespace
}  // namespace orve_report_impl

extern "C" void orve_report_impl_load() {
    orve_ui_core::add({"ORVE_RAPORT", "ORVE_REPORT", &orve_report_impl::writeReport});
}
