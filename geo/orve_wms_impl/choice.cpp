#include "choice.h"

#include <algorithm>
#include <array>

#include "host/commandline.h"
#include "host/commands.h"
#include "orve_texts.h"
#include "orve_ui_core.h"
#include "support/error.h"
#include "support/format.h"
#include "support/number.h"
#include "support/text.h"

namespace orve_wms_impl {

using orve_market::Market;
using orve_texts::T;

namespace {

std::optional<Fields> askForPolish() {
    constexpr std::array<std::string_view, 3> slowa{"wms.kw_ortofoto", "wms.kw_dzialki", "wms.kw_oba"};
    const auto chosen = orve_ui_core::askKeyword("wms.cli_usluga_tpl", slowa);
    if (!chosen) return {};
    Fields fields;
    if (*chosen != 1) fields.ticked.push_back(usluga("ortofoto"));
    if (*chosen != 0) fields.ticked.push_back(usluga("dzialki"));
    return fields;
}

// The service that Enter chooses is named first.
std::optional<Fields> askForOneOf(Services offered, const Service* usual) {
    std::ranges::stable_partition(offered, [&](auto* usluga) { return usluga == usual; });
    std::vector<std::string_view> klucze;
    for (const auto* usluga : offered) klucze.push_back(usluga->klucz);
    const auto chosen = orve_ui_core::askKeyword("wms.cli_usluga_tpl", klucze);
    if (!chosen) return {};
    return Fields{.ticked = {offered[*chosen]}};
}

std::optional<Fields> askForAddress() {
    const auto ask = [](std::string_view label) { return host::gcedGetString(true, support::fill("\n%s ", T(label))); };
    const auto base = ask("wms.checkbox_wlasny_url");
    if (!base || support::trim(base.value).empty()) return {};
    const auto layers = ask("wms.etyk_warstwy");
    if (!layers) return {};
    return Fields{.own = true, .base = base.value, .layers = layers.value};
}

std::optional<Fields> askForFields() {
    const auto rynek = orve_market::rynek();
    const auto offered = uslugi_rynku(rynek);
    try {
        return panel(offered);
    } catch (const support::Error& error) {
        orve_ui_core::say("wms.tkinter_niedostepny", {error.kind()});
    }
    if (rynek == Market::PL) return askForPolish();
    return offered.empty() ? askForAddress() : askForOneOf(offered, domyslna(rynek));
}

}  // namespace

bool czy_zakladka_widoku(std::string_view address) {
    const auto lower = support::lower(address);
    const auto holds = [&](std::string_view part) { return lower.find(part) != lower.npos; };
    return (holds(GEOPORTAL) || holds("mapa.php")) && (holds("link=") || holds("/map/www/"));
}

std::optional<ServiceChoice> choiceOf(const Fields& fields) {
    const auto px = support::readWhole(fields.px).value_or(2048);
    ServiceChoice choice{.wybor = {fields.ticked}, .px = static_cast<int>(std::clamp<std::int64_t>(px, 256, MAX_PX))};
    const std::string base(support::trim(fields.base)), layers(support::trim(fields.layers));
    const bool isAddress = fields.own && base.starts_with("http");
    if (isAddress && czy_zakladka_widoku(base)) {
        choice.zakladka = base;
        if (const auto* usual = domyslna(orve_market::rynek()); usual && choice.wybor.services.empty())
            choice.wybor.services = {usual};
    } else if (isAddress) {
        choice.wybor.own = {base, layers.empty() ? "0" : layers};
    }
    if (choice.wybor.services.empty() && !choice.wybor.own) return {};
    return choice;
}

std::optional<ServiceChoice> okno() {
    const auto fields = askForFields();
    if (!fields) return {};
    auto choice = choiceOf(*fields);
    if (!choice) host::commandFailed();  // what was typed is no address
    return choice;
}

}  // namespace orve_wms_impl
