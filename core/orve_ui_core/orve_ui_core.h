#pragma once

#include <cstddef>
#include <initializer_list>
#include <optional>
#include <span>
#include <string>
#include <string_view>

#include "host/values.h"
#include "support/format.h"

// What commands say and ask on the command line.
namespace orve_ui_core {

// Prints the text of a key of the catalogue, filled with these values.
void say(std::string_view klucz, std::initializer_list<support::Value> wartosci = {});

// The same for what keeps the running command from doing what it was asked: a script then ends with status 1.
void sayFailed(std::string_view klucz, std::initializer_list<support::Value> wartosci = {});

std::string fmt(double x);  // as short as it can be with two decimals: "5", "5.5", "0.12"

// A command of the add-on. The frame round it counts its use, and logs and tells what it throws.
struct Command {
    std::string_view local_name, global_name;
    void (*run)();
    std::string_view blad = {};  // the text that tells of an error, filled with its kind and its message
};
void add(const Command&);       // called from the module's NAME_load()
void addQuiet(const Command&);  // neither counted nor logged: only the user is told

// Questions. Each shows its default in angle brackets; Enter, and an answer that makes no sense, give the default. No
// value means that the user pressed Escape, or that there is no command line.

std::optional<double> pytaj_float(std::string_view prompt, double domyslny);

struct Whole {
    double domyslny = 1;
    bool allow_zero = false;
};
std::optional<double> pytaj_int(std::string_view prompt, Whole);

// The first of the options that begins with what was typed.
std::optional<std::string> pytaj_wybor(std::string_view prompt, std::span<const std::string_view> opcje,
                                       std::string_view domyslny);

// One of the keywords with these keys of the catalogue, in the language of the market; gives its index. The template,
// a key as well, takes all words and the first of them, which Enter chooses.
std::optional<std::size_t> askKeyword(std::string_view form, std::span<const std::string_view> slowa);
// The same with a question that names its words itself; Enter chooses the one with the index `domyslny`.
std::optional<std::size_t> askKeyword(std::string_view question, std::span<const std::string_view> slowa,
                                      std::size_t domyslny);

// The path of a file to read: chosen in a dialog, or typed where none can open. Nothing when the dialog was closed;
// empty when nothing was typed.
struct FileQuestion {
    std::string_view title, extensions, question;  // "xlsx;csv;txt"
    std::string_view these = {}, all = {};         // how the dialog calls these files, and all files
};
std::optional<std::string> askForFile(const FileQuestion&);

std::optional<host::GcGePoint3d> pytaj_punkt(std::string_view prompt, std::optional<host::GcGePoint3d> baza = {});
std::optional<host::GcGePoint3d> pytaj_naroznik(std::string_view prompt, host::GcGePoint3d baza);

// The direction from the base to a picked point, in radians, counter-clockwise from the x axis; Enter and Escape give
// the default, which is in degrees.
double kat_interakcyjny(std::string_view prompt, host::GcGePoint3d baza, double kat_deg_dom = 0);

}  // namespace orve_ui_core
