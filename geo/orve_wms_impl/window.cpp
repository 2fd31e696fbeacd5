#include <array>

#include "choice.h"
#include "orve_texts.h"
#include "support/error.h"
#include "support/format.h"
#include "support/text.h"
#include "support/window.h"

namespace orve_wms_impl {

using orve_texts::T;

namespace {

constexpr auto kPaper = "#F6F8FC", kInk = "#1B2430", kHeader = "#0B1F44", kWhite = "#FFFFFF", kHint = "#5B6470";

struct Quality {
    std::string_view opis;
    int px;
};
constexpr std::array JAKOSC = {Quality{"wms.jakosc_szybka", 1024}, Quality{"wms.jakosc_standard", 2048},
                               Quality{"wms.jakosc_wysoka", 4096}};

std::string font(int size, std::string_view weight = "normal") {
    return support::fill("TkDefaultFont %d %s", size, weight);
}

// The rows of the window stand below each other in the frame `.body`.
class Panel {
public:
    explicit Panel(support::Window& window) : tk(window) {}

    void build(const Services& offered) {
        tk(".", "configure", "-background", kPaper);
        tk("frame", ".top", "-background", kHeader);
        tk("pack", ".top", "-fill", "x");
        tk("label", ".top.opis", "-text", T("wms.naglowek"), "-background", kHeader, "-foreground", kWhite, "-font",
           font(13, "bold"), "-padx", 16, "-pady", 12);
        tk("pack", ".top.opis", "-anchor", "w");
        tk("frame", ".body", "-background", kPaper);
        tk("pack", ".body", "-fill", "both", "-expand", true, "-padx", 16, "-pady", 12);
        services(offered);
        ownAddress();
        quality();
        label(".body.hint", "wms.hint_obszar", font(9), kHint);
        tk("pack", ".body.hint", "-anchor", "w", "-pady", "6 0");
        buttons();
    }

    Fields read(const Services& offered) {
        Fields fields{.own = tk("set", "own") == "1",
                      .base = tk("set", "base"),
                      .layers = tk("set", "layers"),
                      .px = tk("set", "px")};
        for (const auto* usluga : offered)
            if (tk("set", usluga->klucz) == "1") fields.ticked.push_back(usluga);
        return fields;
    }

private:
    void label(std::string_view name, std::string_view key, const std::string& look, std::string_view colour = kInk) {
        tk("label", name, "-text", T(key), "-background", kPaper, "-foreground", colour, "-font", look);
    }
    void toggle(std::string_view kind, const std::string& name, std::string_view text, std::string_view variable,
                const std::string& look) {
        tk(kind, name, "-text", text, "-variable", variable, "-background", kPaper, "-foreground", kInk, "-font", look,
           "-anchor", "w", "-selectcolor", kWhite, "-highlightthickness", 0);
    }

    void services(const Services& offered) {
        label(".body.uslugi", "wms.etyk_usluga", font(10, "bold"));
        tk("pack", ".body.uslugi", "-anchor", "w");
        for (const auto* usluga : offered) {
            const auto name = ".body." + std::string(usluga->klucz);
            tk("set", usluga->klucz, usluga == domyslna(usluga->rynek));
            toggle("checkbutton", name, usluga->opis, usluga->klucz, font(10));
            tk("pack", name, "-anchor", "w", "-padx", 16);
        }
    }

    // A link to a view of the map is taken over from the clipboard.
    void ownAddress() {
        const auto link = copiedLink();
        tk("set", "own", !link.empty());
        tk("set", "base", link.empty() ? T("wms.placeholder_url") : link);
        tk("set", "layers", "");
        toggle("checkbutton", ".body.own", T("wms.checkbox_wlasny_url"), "own", font(10, "bold"));
        tk("pack", ".body.own", "-anchor", "w", "-pady", "8 0");
        tk("entry", ".body.base", "-textvariable", "base", "-width", 54);
        tk("pack", ".body.base", "-anchor", "w", "-padx", 16);
        tk("frame", ".body.rowl", "-background", kPaper);
        tk("pack", ".body.rowl", "-anchor", "w", "-padx", 16, "-pady", "2 0");
        label(".body.rowl.opis", "wms.etyk_warstwy", font(9));
        tk("pack", ".body.rowl.opis", "-side", "left");
        tk("entry", ".body.rowl.layers", "-textvariable", "layers", "-width", 28);
        tk("pack", ".body.rowl.layers", "-side", "left", "-padx", "4 0");
    }

    std::string copiedLink() {
        try {
            const auto copied = tk("clipboard", "get");
            const auto text = support::trim(copied);
            return std::string(czy_zakladka_widoku(text) ? text : "");
        } catch (const support::RuntimeError&) {
            return {};  // there is no text on it
        }
    }

    void quality() {
        tk("frame", ".body.rowp", "-background", kPaper);
        tk("pack", ".body.rowp", "-anchor", "w", "-pady", "10 0", "-fill", "x");
        label(".body.rowp.opis", "wms.etyk_jakosc", font(10, "bold"));
        tk("pack", ".body.rowp.opis", "-anchor", "w");
        tk("set", "px", 2048);
        for (const auto& [opis, px] : JAKOSC) {
            const auto name = ".body.rowp.px" + std::to_string(px);
            toggle("radiobutton", name, T(opis), "px", font(10));
            tk(name, "configure", "-value", px);
            tk("pack", name, "-anchor", "w", "-padx", 16);
        }
    }

    void buttons() {
        tk("frame", ".fr", "-background", kPaper);
        tk("pack", ".fr", "-padx", 12, "-pady", 12);
        tk("ttk::button", ".fr.ok", "-text", T("wms.btn_pobierz"), "-width", 22, "-command",
           tk.on([&] { tk.accept(); }));
        tk("ttk::button", ".fr.anuluj", "-text", T("wspolne.anuluj"), "-width", 10, "-command",
           tk.on([&] { tk.cancel(); }));
        tk("pack", ".fr.ok", ".fr.anuluj", "-side", "left", "-padx", 6);
    }

    support::Window& tk;
};

}  // namespace

std::optional<Fields> panel(const Services& offered) {
    auto window = support::Window::open(T("wms.tytul_okna"));
    if (!window) throw support::NoDisplay();
    Panel form(*window);
    form.build(offered);
    if (!window->run()) return {};
    return form.read(offered);
}

}  // namespace orve_wms_impl
