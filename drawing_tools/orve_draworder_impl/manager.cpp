#include <algorithm>
#include <utility>

#include "choice.h"
#include "list_box.h"
#include "orve_cad_core.h"
#include "orve_texts.h"
#include "orve_ui_core.h"
#include "support/error.h"
#include "support/format.h"

namespace orve_draworder_impl {

using orve_texts::T;
using support::fill;

namespace {

// The list, and what the buttons beside it do.
class Menedzer {
public:
    Menedzer(support::Window& okno, Warstwy& kolej)
        : tk(okno), kolej_(kolej), lista_(okno, ".lista", 40, std::clamp<std::size_t>(kolej.size(), 6, 18)) {
        tk("ttk::label", ".wskazowka", "-text", T("kol.hint_gora"));
        tk("grid", ".wskazowka", "-columnspan", 2, "-sticky", "w", "-padx", 12, "-pady", "12 4");
        przyciski();
        tk("grid", ".lista", ".przyciski_listy", "-sticky", "nsew", "-padx", "12 4");
        tk("grid", "configure", ".przyciski_listy", "-padx", "4 12");
        tk("grid", "columnconfigure", ".", 0, "-weight", 1);
        tk("ttk::label", ".podglad", "-font", "TkHeadingFont", "-foreground", "#00aa55");
        tk("grid", ".podglad", "-columnspan", 2, "-sticky", "w", "-padx", 12, "-pady", "8 0");
        przerysuj(0);
    }

private:
    void przyciski() {
        tk("ttk::frame", ".przyciski_listy");
        const auto add = [&](const char* name, const char* klucz, int below, void (Menedzer::*run)()) {
            const auto button = std::string(".przyciski_listy.") + name;
            tk("ttk::button", button, "-text", T(klucz), "-width", -14, "-command",
               tk.on([this, run] { (this->*run)(); }));
            tk("pack", button, "-fill", "x", "-pady", fill("0 %d", below));
        };
        add("gora", "kol.btn_gora", 4, &Menedzer::gora);
        add("dol", "kol.btn_dol", 10, &Menedzer::dol);
        add("sortuj", "kol.btn_sortuj", 10, &Menedzer::sortuj);
        add("zapisz", "kol.btn_zapisz", 4, &Menedzer::zapisz);
        add("odtworz", "kol.btn_odtworz", 4, &Menedzer::odtworz);
    }

    void przerysuj(std::size_t sel) {
        Warstwy rows;
        for (const auto& name : kolej_) rows.push_back(fill("%2d. %s", rows.size() + 1, name));
        lista_.show(rows, sel);
        tk(".podglad", "configure", "-text",
           kolej_.empty() ? std::string(T("kol.podglad_brak")) : fill(T("kol.podglad_wierzch"), kolej_.front()));
    }

    void gora() {
        if (const auto i = lista_.selected(); i && *i > 0) zamien(*i, *i - 1);
    }
    void dol() {
        if (const auto i = lista_.selected(); i && *i + 1 < kolej_.size()) zamien(*i, *i + 1);
    }
    void zamien(std::size_t i, std::size_t sel) {
        std::swap(kolej_[i], kolej_[sel]);
        przerysuj(sel);
    }
    void sortuj() {
        const auto i = lista_.selected();
        const auto biezaca = i ? kolej_[*i] : "";
        orve_draworder_impl::sortuj(kolej_);
        przerysuj(i ? std::ranges::find(kolej_, biezaca) - kolej_.begin() : 0);
    }

    void zapisz() {
        const auto plik = tk("tk_getSaveFile", "-title", T("kol.dialog_zapisz_title"), "-defaultextension", ".json",
                             "-filetypes", tk.list({rodzaj("kol.filetype_uklad", ".json")}));
        if (plik.empty()) return;
        try {
            zapisz_uklad(plik, kolej_);
        } catch (const std::exception& error) {
            return powiadom("error", fill(T("kol.nie_zapisano"), error.what()));
        }
        powiadom("info", fill(T("kol.zapisano"), kolej_.size()));
    }
    void odtworz() {
        const auto plik = tk("tk_getOpenFile", "-title", T("kol.dialog_odtworz_title"), "-filetypes",
                             tk.list({rodzaj("kol.filetype_uklad", ".json"), rodzaj("kol.filetype_wszystkie", "*")}));
        if (plik.empty()) return;
        Odtworzona odtworzona;
        try {
            odtworzona = orve_draworder_impl::odtworz(kolej_, czytaj_uklad(plik));
        } catch (const std::exception& error) {
            return powiadom("error", fill(T("kol.nie_odczytano"), error.what()));
        }
        kolej_ = std::move(odtworzona.kolej);
        przerysuj(0);
        if (odtworzona.pominiete > 0) powiadom("warning", fill(T("kol.odtworzono"), odtworzona.pominiete));
    }
    std::string rodzaj(const char* klucz, const char* pattern) { return tk.list({std::string(T(klucz)), pattern}); }
    void powiadom(const char* icon, const std::string& tekst) {
        tk("tk_messageBox", "-title", "ORVE", "-icon", icon, "-message", tekst);
    }

    support::Window& tk;
    Warstwy& kolej_;
    ListBox lista_;
};

}  // namespace

support::Shown panel_menedzer(Warstwy& kolej) try {
    auto window = support::Window::open(T("kol.tytul_menedzer"));
    if (!window) throw support::NoDisplay();
    const Menedzer menedzer(*window, kolej);
    return orve_cad_core::askOptions(*window, T("kol.btn_zastosuj"));
} catch (const support::Error& error) {
    orve_ui_core::powiedz("kol.menedzer_brak_tkinter", {error.kind()});
    return support::Shown::kNoDisplay;
}

}  // namespace orve_draworder_impl
