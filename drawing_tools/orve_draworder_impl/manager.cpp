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
class Manager {
public:
    Manager(support::Window& window, Layers& kolej)
        : tk(window), order_(kolej), list_(window, ".lista", 40, std::clamp<std::size_t>(kolej.size(), 6, 18)) {
        tk("ttk::label", ".wskazowka", "-text", T("kol.hint_gora"));
        tk("grid", ".wskazowka", "-columnspan", 2, "-sticky", "w", "-padx", 12, "-pady", "12 4");
        placeButtons();
        tk("grid", ".lista", ".przyciski_listy", "-sticky", "nsew", "-padx", "12 4");
        tk("grid", "configure", ".przyciski_listy", "-padx", "4 12");
        tk("ttk::label", ".podglad", "-font", "TkHeadingFont", "-foreground", "#00aa55");
        tk("grid", ".podglad", "-columnspan", 2, "-sticky", "w", "-padx", 12, "-pady", "8 0");
        przerysuj(0);
    }

private:
    void placeButtons() {
        tk("ttk::frame", ".przyciski_listy");
        const auto add = [&](const char* name, const char* klucz, int below, void (Manager::*run)()) {
            const auto button = std::string(".przyciski_listy.") + name;
            tk("ttk::button", button, "-text", T(klucz), "-width", -14, "-command",
               tk.on([this, run] { (this->*run)(); }));
            tk("pack", button, "-fill", "x", "-pady", fill("0 %d", below));
        };
        add("gora", "kol.btn_gora", 4, &Manager::gora);
        add("dol", "kol.btn_dol", 10, &Manager::dol);
        add("sortuj", "kol.btn_sortuj", 10, &Manager::sortuj);
        add("zapisz", "kol.btn_zapisz", 4, &Manager::zapisz);
        add("odtworz", "kol.btn_odtworz", 4, &Manager::odtworz);
    }

    void przerysuj(std::size_t sel) {
        Layers rows;
        for (const auto& name : order_) rows.push_back(fill("%2d. %s", rows.size() + 1, name));
        list_.show(rows, sel);
        tk(".podglad", "configure", "-text",
           order_.empty() ? std::string(T("kol.podglad_brak")) : fill(T("kol.podglad_wierzch"), order_.front()));
    }

    void gora() {
        if (const auto i = list_.selected(); i && *i > 0) swapRows(*i, *i - 1);
    }
    void dol() {
        if (const auto i = list_.selected(); i && *i + 1 < order_.size()) swapRows(*i, *i + 1);
    }
    void swapRows(std::size_t i, std::size_t sel) {
        std::swap(order_[i], order_[sel]);
        przerysuj(sel);
    }
    void sortuj() {
        const auto i = list_.selected();
        const auto biezaca = i ? order_[*i] : "";
        orve_draworder_impl::sortuj(order_);
        przerysuj(i ? std::ranges::find(order_, biezaca) - order_.begin() : 0);
    }

    void zapisz() {
        const auto file = tk("tk_getSaveFile", "-title", T("kol.dialog_zapisz_title"), "-defaultextension", ".json",
                             "-filetypes", tk.list({fileType("kol.filetype_uklad", ".json")}));
        if (file.empty()) return;
        try {
            writeLayout(file, order_);
        } catch (const std::exception& error) {
            return notify("error", fill(T("kol.nie_zapisano"), error.what()));
        }
        notify("info", fill(T("kol.zapisano"), order_.size()));
    }
    void odtworz() {
        const auto file =
            tk("tk_getOpenFile", "-title", T("kol.dialog_odtworz_title"), "-filetypes",
               tk.list({fileType("kol.filetype_uklad", ".json"), fileType("kol.filetype_wszystkie", "*")}));
        if (file.empty()) return;
        RestoredOrder restored;
        try {
            restored = orve_draworder_impl::odtworz(order_, readLayout(file));
        } catch (const std::exception& error) {
            return notify("error", fill(T("kol.nie_odczytano"), error.what()));
        }
        order_ = std::move(restored.kolej);
        przerysuj(0);
        if (restored.pominiete > 0) notify("warning", fill(T("kol.odtworzono"), restored.pominiete));
    }
    std::string fileType(const char* klucz, const char* pattern) { return tk.list({std::string(T(klucz)), pattern}); }
    void notify(const char* icon, const std::string& tekst) {
        tk("tk_messageBox", "-title", "ORVE", "-icon", icon, "-message", tekst);
    }

    support::Window& tk;
    Layers& order_;
    ListBox list_;
};

}  // namespace

support::Shown panel_menedzer(Layers& kolej) try {
    auto window = support::Window::open(T("kol.tytul_menedzer"));
    if (!window) throw support::NoDisplay();
    const Manager manager(*window, kolej);
    return orve_cad_core::askOptions(*window, {.ok = T("kol.btn_zastosuj"), .okFirst = true});
} catch (const support::Error& error) {
    orve_ui_core::say("kol.menedzer_brak_tkinter", {error.kind()});
    return support::Shown::kNoDisplay;
}

}  // namespace orve_draworder_impl
