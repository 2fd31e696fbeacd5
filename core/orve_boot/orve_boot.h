#pragma once

#include <exception>
#include <filesystem>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "host/values.h"
#include "support/json.h"

// The loader: it brings the add-on's modules up, and keeps what belongs to the installation as a whole.
namespace orve_boot {

// Modules. Each is a library in the folder where that of the loader lies.
std::filesystem::path modulesFolder();
void loadModules(const std::filesystem::path& folder = modulesFolder());  // one that fails is reported and left out
std::vector<std::string> selftests();                                     // the modules that have one
int runSelftest(std::string_view module);  // its exit status; throws ValueError when there is no such self-test

// The installation.
std::filesystem::path install_dir();  // $ORVE_HOME, else ~/.local/share/orve
std::string zainstalowana_wersja();
std::string guid();               // a random identifier of the installation
support::Json wczytaj_current();  // what `current.json` holds: an object, empty when there is none
// The same of a file of settings that will be replaced by a changed one: what is damaged is kept beside it.
support::Json settingsToChange(const std::filesystem::path&);

// Logs and counters never throw, so they may stand anywhere, in loops too: repeated lines are thinned out, the files
// stay small, and keys and passwords in addresses are left out.
void slad(std::string_view tag, std::string_view co, std::string_view powod = {}) noexcept;  // what failed, and why
void slad(std::string_view tag, std::string_view co, const std::exception&) noexcept;
// Takes a step that a command can do without; whether the drawing did it. If not, the log gets a line as from `slad`.
bool attempt(std::string_view tag, std::string_view co, const std::function<host::Gcad::ErrorStatus()>& step) noexcept;
void blad(std::string_view nazwa, const std::exception&) noexcept;  // a command, or a step of it, ended by an error
void zdarzenie(std::string_view command) noexcept;                  // a command was used
void wbanner(std::string_view tekst) noexcept;  // a version banner: shown on the command line in debug mode only
// A text that may leave this machine: addresses of services can hold passwords and keys, so they lose login and query.
std::string withoutSecrets(std::string_view text);
std::filesystem::path bledy_path();    // errors
std::filesystem::path sciezka_logu();  // what happened, for support; the one before has ".1" behind its name
std::filesystem::path stats_path();    // how often each command was used

// The drawing program in which the add-on runs, and its version, for the logs.
void ustaw_kontekst_cad(std::string_view description) noexcept;
std::string kontekst_cad();
void ustaw_build_gs(std::optional<int> build) noexcept;

// Settings. Setting one throws when it cannot be stored.
std::string kanal();  // the release channel: "stable" or "test"
void kanal_ustaw(std::string_view kanal);
bool debug_wlaczony();
bool debug_ustaw(bool on);  // gives the state that holds from now on

}  // namespace orve_boot
