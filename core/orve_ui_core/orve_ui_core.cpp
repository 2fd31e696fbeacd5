#include "orve_ui_core.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "host/commandline.h"
#include "host/commands.h"
#include "orve_boot.h"
#include "orve_texts.h"
#include "support/error.h"
#include "support/file.h"
#include "support/number.h"
#include "support/text.h"

namespace orve_ui_core {

using host::gcutPrintf;
using orve_texts::T;
using support::fill;

namespace {

std::vector<std::string_view> textsOf(std::span<const std::string_view> klucze) {
    std::vector<std::string_view> texts;
    for (const auto klucz : klucze) texts.push_back(T(klucz));
    return texts;
}

std::optional<std::size_t> chosen(std::span<const std::string_view> words, std::string_view question,
                                  std::size_t domyslny) {
    const auto answer = host::gcedGetKword(support::join(words, " "), question);
    if (answer.status == host::RTNONE) return domyslny;
    if (!answer) return {};
    return std::ranges::find(words, *answer) - words.begin();
}

// What was typed, trimmed; nothing after Escape.
std::optional<std::string> pytaj(std::string_view prompt, std::string_view domyslny) {
    if (!host::hostPresent()) return {};
    auto answer = host::gcedGetString(false, fill("\n%s <%s>: ", prompt, domyslny));
    if (!answer) return {};
    return std::string(support::trim(*answer));
}

void add(const Command& command, bool isQuiet) {
    host::command({command.local_name, command.global_name, "ORVE", [command, isQuiet] {
                       try {
                           if (!isQuiet) orve_boot::zdarzenie(command.local_name);
                           command.run();
                       } catch (const std::exception& error) {
                           host::commandFailed();
                           if (!isQuiet) orve_boot::blad(command.local_name, error);
                           const auto kind = support::kindOf(error);
                           if (command.blad.empty())
                               gcutPrintf(fill("\n[%s BLAD] %s: %s", command.local_name, kind, error.what()));
                           else
                               say(command.blad, {kind, error.what()});
                       }
                   }});
}

}  // namespace

void say(std::string_view klucz, std::initializer_list<support::Value> wartosci) {
    const auto text = T(klucz);
    gcutPrintf(wartosci.size() == 0 ? std::string(text) : fill(text, std::span(wartosci)));
}

void sayFailed(std::string_view klucz, std::initializer_list<support::Value> wartosci) {
    host::commandFailed();
    say(klucz, wartosci);
}

void add(const Command& command) { add(command, false); }
void addQuiet(const Command& command) { add(command, true); }

std::string fmt(double x) { return support::trimmed(std::abs(x) < 1e-6 ? 0 : x, 2); }

std::optional<double> pytaj_float(std::string_view prompt, double domyslny) {
    auto typed = pytaj(prompt, fmt(domyslny));
    if (!typed) return {};
    if (typed->empty()) return domyslny;
    if (auto value = support::readReal(support::replaceAll(*typed, ",", "."))) return value;
    gcutPrintf(fill("\n  (niepoprawna liczba — uzyto %s)", fmt(domyslny)));
    return domyslny;
}

std::optional<double> pytaj_int(std::string_view prompt, Whole whole) {
    auto shown = support::fixed(std::trunc(whole.domyslny) + 0.0, 0);
    auto typed = pytaj(prompt, shown);
    if (!typed) return {};
    if (typed->empty()) return whole.domyslny;
    auto value = support::readReal(*typed);
    if (!value || !std::isfinite(*value)) {
        gcutPrintf(fill("\n  (niepoprawna liczba — uzyto %s)", shown));
        return whole.domyslny;
    }
    double number = std::trunc(*value) + 0.0;
    return number >= (whole.allow_zero ? 0 : 1) ? number : whole.domyslny;
}

std::optional<std::string> pytaj_wybor(std::string_view prompt, std::span<const std::string_view> opcje,
                                       std::string_view domyslny) {
    auto typed = pytaj(prompt, domyslny);
    if (!typed) return {};
    if (typed->empty()) return std::string(domyslny);
    auto wanted = support::lower(*typed);
    auto found = std::ranges::find_if(opcje, [&](auto option) { return option.starts_with(wanted); });
    if (found != opcje.end()) return std::string(*found);
    gcutPrintf(fill("\n  (nieznana opcja — uzyto %s)", domyslny));
    return std::string(domyslny);
}

std::optional<std::size_t> askKeyword(std::string_view form, std::span<const std::string_view> slowa) {
    if (!host::hostPresent()) return {};
    const auto words = textsOf(slowa);
    return chosen(words, fill(T(form), support::join(words, "/"), words.front()), 0);
}

std::optional<std::size_t> askKeyword(std::string_view question, std::span<const std::string_view> slowa,
                                      std::size_t domyslny) {
    if (!host::hostPresent()) return {};
    return chosen(textsOf(slowa), T(question), domyslny);
}

std::optional<std::string> askForFile(const FileQuestion& file) {
    try {
        auto chosen = host::gcedGetFileD(file.title, file.extensions, file.these, file.all);
        if (!chosen) return {};
        if (!chosen->empty()) return *chosen;
    } catch (const support::Error&) {
        // No dialog here: the path is typed.
    }
    const auto typed = host::gcedGetString(true, file.question);
    return typed ? support::typedPath(*typed).string() : "";
}

std::optional<host::GcGePoint3d> pytaj_punkt(std::string_view prompt, std::optional<host::GcGePoint3d> baza) {
    if (!host::hostPresent()) return {};
    auto answer = host::gcedGetPoint(fill("\n%s", prompt), baza);
    return answer ? std::optional(*answer) : std::nullopt;
}

std::optional<host::GcGePoint3d> pytaj_naroznik(std::string_view prompt, host::GcGePoint3d baza) {
    if (!host::hostPresent()) return {};
    try {
        auto answer = host::gcedGetCorner(baza, fill("\n%s", prompt));
        return answer ? std::optional(*answer) : std::nullopt;
    } catch (const std::exception&) {
        return pytaj_punkt(prompt, baza);  // a host that cannot drag a rectangle
    }
}

double kat_interakcyjny(std::string_view prompt, host::GcGePoint3d baza, double kat_deg_dom) {
    auto question = fill("%s — wskaz kierunek (Enter = %s st):", prompt, fmt(kat_deg_dom));
    auto point = pytaj_punkt(question, baza);
    if (point && point->distanceTo(baza) > 1e-6) return std::atan2(point->y - baza.y, point->x - baza.x);
    return kat_deg_dom * std::numbers::pi / 180;
}

}  // namespace orve_ui_core
