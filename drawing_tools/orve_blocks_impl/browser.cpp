#include "browser.h"

#include <utility>

#include "host/commands.h"
#include "orve_texts.h"
#include "orve_ui_core.h"
#include "support/format.h"
#include "support/number.h"
#include "support/text.h"
#include "support/window.h"

namespace orve_blocks_impl {

using orve_cad_core::Names;
using orve_texts::T;
using orve_ui_core::say;
using support::fill;

namespace {

// The references that are lit up in the drawing, for as long as the window is open.
class Highlight {
public:
    Highlight() = default;
    ~Highlight() { putOut(); }
    Highlight(const Highlight&) = delete;
    Highlight& operator=(const Highlight&) = delete;

    void pokaz(Names enames) {
        putOut();
        lit_.assign(enames.begin(), enames.end());
        orve_cad_core::podswietl_wprost(lit_, true);
    }
    Names zapalone() const { return lit_; }
    std::vector<host::gds_name> putOut() {  // answers what was lit up
        orve_cad_core::podswietl_wprost(lit_, false);
        return std::exchange(lit_, {});
    }

private:
    std::vector<host::gds_name> lit_;
};

class BrowserWindow {
public:
    BrowserWindow(support::Window& window, BrowserState& state)
        : tk(window), state_(state), isRestoring_(state.typ.has_value()) {
        tk("ttk::frame", ".f", "-padding", 10);
        tk("pack", ".f", "-fill", "both", "-expand", true);
        placeSearch();
        placeList();
        placeNotes();
        placeButtons();
        bindKeys();
        odswiez_liste();
        odtworz();
        tk("focus", ".");
    }

    void run() {
        const bool goesOn = tk.run();
        if (target_) return goToTarget();
        orve_cad_core::podswietl(highlight_.putOut());
        if (goesOn && !host::sendStringToExecute("_.ORVE_ZLICZ\n")) say("bloki.msg_zlicz_recznie");
    }

private:
    void placeSearch() {
        tk("set", "szukaj", state_.szukaj);
        tk("ttk::frame", ".f.gora");
        tk("ttk::label", ".f.gora.opis", "-text", T("bloki.szukaj"));
        tk("ttk::entry", ".f.gora.szukaj", "-textvariable", "szukaj", "-width", 28);
        tk("ttk::label", ".f.gora.podsumowanie");
        tk("pack", ".f.gora", "-fill", "x");
        tk("pack", ".f.gora.opis", "-side", "left");
        tk("pack", ".f.gora.szukaj", "-side", "left", "-padx", 6);
        tk("pack", ".f.gora.podsumowanie", "-side", "right");
        tk("trace", "add", "variable", "szukaj", "write", tk.on([this] { odswiez_liste(); }));
    }

    void placeList() {
        tk("ttk::frame", ".f.srodek");
        tk("ttk::treeview", kList, "-columns", "n l", "-show", "headings", "-height", 14, "-selectmode", "browse",
           "-yscrollcommand", ".f.srodek.pasek set");
        tk(kList, "heading", "n", "-text", T("bloki.kol_nazwa"));
        tk(kList, "heading", "l", "-text", T("bloki.kol_liczba"));
        tk(kList, "column", "n", "-width", 300, "-anchor", "w");
        tk(kList, "column", "l", "-width", 70, "-anchor", "e");
        tk("ttk::scrollbar", ".f.srodek.pasek", "-command", tk.list({kList, "yview"}));
        tk("pack", ".f.srodek", "-fill", "both", "-expand", true, "-pady", 8);
        tk("pack", ".f.srodek.pasek", "-side", "right", "-fill", "y");
        tk("pack", kList, "-side", "left", "-fill", "both", "-expand", true);
        tk("bind", kList, "<<TreeviewSelect>>", tk.on([this] { wybrano(); }));
        tk("bind", kList, "<Double-1>", tk.on([this] { wszystkie(); }));
    }

    void placeNotes() {
        tk("ttk::label", ".f.stan", "-text", T("bloki.stan_start"), "-wraplength", 560);
        tk("ttk::label", ".f.hint", "-text", T("bloki.hint"), "-wraplength", 440, "-foreground", "#555555");
        tk("pack", ".f.stan", "-fill", "x");
        tk("pack", ".f.hint", "-fill", "x", "-pady", "4 0");
    }

    void placeButtons() {
        tk("ttk::frame", ".f.dol");
        tk("pack", ".f.dol", "-fill", "x", "-pady", "8 0");
        const auto add = [&](const char* name, std::string_view text, const char* padx, std::function<void()> run) {
            const auto button = std::string(".f.dol.") + name;
            tk("ttk::button", button, "-text", text, "-command", tk.on(std::move(run)));
            tk("pack", button, "-side", "left", "-padx", padx);
        };
        add("wstecz", "◀", "0", [this] { krok(-1); });
        add("dalej", "▶", "4 10", [this] { krok(1); });
        add("wszystkie", T("bloki.btn_wszystkie"), "0", [this] { wszystkie(); });
        add("zestawienie", T("bloki.btn_zestawienie"), "10", [this] { tk.accept(); });
        add("zamknij", T("bloki.btn_zamknij"), "0", [this] { tk.cancel(); });
        tk(".f.dol.wstecz", "configure", "-width", 4);
        tk(".f.dol.dalej", "configure", "-width", 4);
        tk("pack", "configure", ".f.dol.zamknij", "-side", "right");
    }

    // In the filter the arrows move in its text.
    void bindKeys() {
        const auto arrow = [this](int o) {
            return tk.on([this, o] {
                if (tk("focus") != ".f.gora.szukaj") krok(o);
            });
        };
        tk("bind", ".", "<Left>", arrow(-1));
        tk("bind", ".", "<Right>", arrow(1));
        tk.key("<Escape>", [this] { tk.cancel(); });
    }

    void odswiez_liste() {
        state_.szukaj = tk("set", "szukaj");
        const auto wanted = support::lower(support::trim(state_.szukaj));
        tk(kList, "delete", tk(kList, "children", ""));
        std::size_t types = 0, references = 0;
        for (std::size_t i = 0; i < state_.dane.size(); ++i) {
            const auto& [name, its] = state_.dane[i];
            if (support::lower(name).find(wanted) == std::string::npos) continue;
            tk(kList, "insert", "", "end", "-id", i, "-values", tk.list({name, std::to_string(its.size())}));
            ++types;
            references += its.size();
        }
        tk(".f.gora.podsumowanie", "configure", "-text", fill(T("bloki.podsumowanie"), types, references));
    }

    // Chooses the block again from which a zoom led away, unless the filter hides it.
    void odtworz() {
        if (!isRestoring_) return;
        isRestoring_ = tk(kList, "exists", *state_.typ) == "1";
        if (!isRestoring_) {
            state_.typ.reset();
            return;
        }
        tk(kList, "selection", "set", *state_.typ);
        tk(kList, "focus", *state_.typ);
        tk(kList, "see", *state_.typ);
    }

    void wybrano() {
        const auto row = support::readWhole(tk(kList, "selection"));
        if (!row) return;  // the list was filled anew
        if (!std::exchange(isRestoring_, false)) state_.idx.reset();
        state_.typ = static_cast<std::size_t>(*row);
        highlight_.pokaz(shownReferences());
        const auto& [name, all] = state_.dane[*state_.typ];
        const auto text = state_.idx ? fill(T("bloki.stan_egzemplarz"), name, *state_.idx + 1, all.size())
                                     : fill(T("bloki.stan_typ"), name, all.size());
        tk(".f.stan", "configure", "-text", text + lockNote());
    }

    // One reference of the chosen block, or all.
    Names shownReferences() const {
        const Names all = state_.dane[*state_.typ].references;
        return state_.idx ? all.subspan(*state_.idx, 1) : all;
    }

    std::string lockNote() const {
        auto layers = orve_cad_core::warstwy_zablokowane(highlight_.zapalone());
        if (layers.empty()) return {};
        if (layers.size() > 3) layers.resize(3);
        return "   " + fill(T("bloki.warstwa_zablokowana"), support::join(layers, ", "));
    }

    void krok(int o) {
        if (!state_.typ) return;
        const auto last = state_.dane[*state_.typ].references.size() - 1;
        if (o > 0)
            state_.idx = state_.idx && *state_.idx < last ? *state_.idx + 1 : 0;
        else
            state_.idx = state_.idx && *state_.idx > 0 ? *state_.idx - 1 : last;
        skok();
    }
    void wszystkie() {
        if (!state_.typ) return;
        state_.idx.reset();
        skok();
    }
    void skok() {
        target_ = orve_cad_core::ramka_obiektow(shownReferences());
        if (target_) return tk.accept();
        highlight_.pokaz(shownReferences());  // without extents there is nothing to zoom to
    }
    void goToTarget() {
        host::thisRun<BrowserState>() = std::move(state_);
        if (!orve_cad_core::pokaz_obszar(*target_) || !host::sendStringToExecute("ORVE_BLOKI_DALEJ\n"))
            say("bloki.msg_blad", {"sendStringToExecute", "kolejka"});
    }

    static constexpr const char* kList = ".f.srodek.lista";

    support::Window& tk;
    BrowserState& state_;
    Highlight highlight_;
    bool isRestoring_;                           // until the selection that a zoom interrupted is shown again
    std::optional<orve_cad_core::Area> target_;  // where the view is to go
};

}  // namespace

void browse(BrowserState state) {
    auto window = support::Window::open(T("bloki.tytul"));
    if (!window) throw support::NoDisplay();
    BrowserWindow(*window, state).run();
}

}  // namespace orve_blocks_impl
