#include "browser.h"

#include <span>
#include <utility>

#include "host/commands.h"
#include "orve_texts.h"
#include "orve_ui_core.h"
#include "support/error.h"
#include "support/format.h"
#include "support/number.h"
#include "support/text.h"
#include "support/window.h"

namespace orve_blocks_impl {

using orve_cad_core::Names;
using orve_texts::T;
using orve_ui_core::powiedz;
using support::fill;

namespace {

// The references that are lit up in the drawing, for as long as the window is open.
class Podswietlenie {
public:
    Podswietlenie() = default;
    ~Podswietlenie() { orve_cad_core::podswietl_wprost(zapalone_, false); }
    Podswietlenie(const Podswietlenie&) = delete;
    Podswietlenie& operator=(const Podswietlenie&) = delete;

    void pokaz(Names enames) {
        orve_cad_core::podswietl_wprost(zapalone_, false);
        zapalone_.assign(enames.begin(), enames.end());
        orve_cad_core::podswietl_wprost(zapalone_, true);
    }
    Names zapalone() const { return zapalone_; }

private:
    std::vector<host::gds_name> zapalone_;
};

class Okno {
public:
    Okno(support::Window& okno, Stan& stan) : tk(okno), stan_(stan), odtwarzam_(stan.typ.has_value()) {
        tk("ttk::frame", ".f", "-padding", 10);
        tk("pack", ".f", "-fill", "both", "-expand", true);
        wyszukiwanie();
        lista();
        opisy();
        przyciski();
        klawisze();
        odswiez_liste();
        odtworz();
        tk("focus", ".");
    }

    void run() {
        const bool dalej = tk.run();
        if (skok_) return przejdz();
        orve_cad_core::podswietl(podswietlenie_.zapalone());
        if (dalej && !host::sendStringToExecute("_.ORVE_ZLICZ\n")) powiedz("bloki.msg_zlicz_recznie");
    }

private:
    void wyszukiwanie() {
        tk("set", "szukaj", stan_.szukaj);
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

    void lista() {
        tk("ttk::frame", ".f.srodek");
        tk("ttk::treeview", kLista, "-columns", "n l", "-show", "headings", "-height", 14, "-selectmode", "browse",
           "-yscrollcommand", ".f.srodek.pasek set");
        tk(kLista, "heading", "n", "-text", T("bloki.kol_nazwa"));
        tk(kLista, "heading", "l", "-text", T("bloki.kol_liczba"));
        tk(kLista, "column", "n", "-width", 300, "-anchor", "w");
        tk(kLista, "column", "l", "-width", 70, "-anchor", "e");
        tk("ttk::scrollbar", ".f.srodek.pasek", "-command", tk.list({kLista, "yview"}));
        tk("pack", ".f.srodek", "-fill", "both", "-expand", true, "-pady", 8);
        tk("pack", ".f.srodek.pasek", "-side", "right", "-fill", "y");
        tk("pack", kLista, "-side", "left", "-fill", "both", "-expand", true);
        tk("bind", kLista, "<<TreeviewSelect>>", tk.on([this] { wybrano(); }));
        tk("bind", kLista, "<Double-1>", tk.on([this] { wszystkie(); }));
    }

    void opisy() {
        tk("ttk::label", ".f.stan", "-text", T("bloki.stan_start"), "-wraplength", 560);
        tk("ttk::label", ".f.hint", "-text", T("bloki.hint"), "-wraplength", 440, "-foreground", "#555555");
        tk("pack", ".f.stan", "-fill", "x");
        tk("pack", ".f.hint", "-fill", "x", "-pady", "4 0");
    }

    void przyciski() {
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

    // An Escape that was still meant for the drawing does not close the window, and in the filter the arrows move in
    // its text.
    void klawisze() {
        const auto arrow = [this](int o) {
            return tk.on([this, o] {
                if (tk("focus") != ".f.gora.szukaj") krok(o);
            });
        };
        tk("bind", ".", "<Left>", arrow(-1));
        tk("bind", ".", "<Right>", arrow(1));
        const auto escape = tk("bind", ".", "<Escape>");
        tk("bind", ".", "<Escape>", "");
        tk("after", 500, tk.list({"bind", ".", "<Escape>", escape}));
    }

    void odswiez_liste() {
        stan_.szukaj = tk("set", "szukaj");
        const auto wanted = support::lower(support::trim(stan_.szukaj));
        tk(kLista, "delete", tk(kLista, "children", ""));
        std::size_t types = 0, references = 0;
        for (std::size_t i = 0; i < stan_.dane.size(); ++i) {
            const auto& [name, its] = stan_.dane[i];
            if (support::lower(name).find(wanted) == std::string::npos) continue;
            tk(kLista, "insert", "", "end", "-id", i, "-values", tk.list({name, std::to_string(its.size())}));
            ++types;
            references += its.size();
        }
        tk(".f.gora.podsumowanie", "configure", "-text", fill(T("bloki.podsumowanie"), types, references));
    }

    // Chooses the block again from which a zoom led away, unless the filter hides it.
    void odtworz() {
        if (!odtwarzam_) return;
        odtwarzam_ = tk(kLista, "exists", *stan_.typ) == "1";
        if (!odtwarzam_) {
            stan_.typ.reset();
            return;
        }
        tk(kLista, "selection", "set", *stan_.typ);
        tk(kLista, "see", *stan_.typ);
    }

    void wybrano() {
        const auto row = support::readWhole(tk(kLista, "selection"));
        if (!row) return;  // the list was filled anew
        if (!std::exchange(odtwarzam_, false)) stan_.idx.reset();
        stan_.typ = static_cast<std::size_t>(*row);
        podswietlenie_.pokaz(pokazane());
        const auto& [name, all] = stan_.dane[*stan_.typ];
        const auto opis = stan_.idx ? fill(T("bloki.stan_egzemplarz"), name, *stan_.idx + 1, all.size())
                                    : fill(T("bloki.stan_typ"), name, all.size());
        tk(".f.stan", "configure", "-text", opis + o_blokadzie());
    }

    // One reference of the chosen block, or all.
    Names pokazane() const {
        const Names all = stan_.dane[*stan_.typ].references;
        return stan_.idx ? all.subspan(*stan_.idx, 1) : all;
    }

    std::string o_blokadzie() const {
        auto layers = orve_cad_core::warstwy_zablokowane(podswietlenie_.zapalone());
        if (layers.empty()) return {};
        if (layers.size() > 3) layers.resize(3);
        return "   " + fill(T("bloki.warstwa_zablokowana"), support::join(layers, ", "));
    }

    void krok(int o) {
        if (!stan_.typ) return;
        const auto last = stan_.dane[*stan_.typ].references.size() - 1;
        if (o > 0)
            stan_.idx = stan_.idx && *stan_.idx < last ? *stan_.idx + 1 : 0;
        else
            stan_.idx = stan_.idx && *stan_.idx > 0 ? *stan_.idx - 1 : last;
        skok();
    }
    void wszystkie() {
        if (!stan_.typ) return;
        stan_.idx.reset();
        skok();
    }
    void skok() {
        skok_ = orve_cad_core::ramka_obiektow(pokazane());
        if (skok_) return tk.accept();
        podswietlenie_.pokaz(pokazane());  // without extents there is nothing to zoom to
    }
    void przejdz() {
        host::thisRun<Stan>() = std::move(stan_);
        if (!orve_cad_core::pokaz_obszar(*skok_) || !host::sendStringToExecute("ORVE_BLOKI_DALEJ\n"))
            powiedz("bloki.msg_blad", {"sendStringToExecute", "kolejka"});
    }

    static constexpr const char* kLista = ".f.srodek.lista";

    support::Window& tk;
    Stan& stan_;
    Podswietlenie podswietlenie_;
    bool odtwarzam_;                           // until the selection that a zoom interrupted is shown again
    std::optional<orve_cad_core::Area> skok_;  // where the view is to go
};

}  // namespace

void przegladaj(Stan stan) {
    auto window = support::Window::open(T("bloki.tytul"));
    if (!window) throw support::NoDisplay();
    Okno(*window, stan).run();
}

}  // namespace orve_blocks_impl
