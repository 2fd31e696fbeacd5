#include "record.h"

#include <algorithm>
#include <array>

#include "host/database.h"
#include "orve_ui_core.h"
#include "support/text.h"

namespace orve_line_impl {

using namespace host;
using orve_ui_core::say;

namespace {

constexpr std::array<std::string_view, 8> STYLE_STANDARDOWE = {"standard", "iso",     "iso-25", "romans",
                                                               "txt",      "simplex", "gbcbig", "arial"};

struct TextStyle {
    GcDbObjectId id;
    std::string nazwa;
    double height;  // 0: each text has its own
};
// The preferred one, else the standard one, else any.
std::optional<TextStyle> findTextStyle(const std::string& preferowany) {
    auto styles = gcdbWorkingDatabase()->getTextStyleTable(GcDb::kForRead);
    if (!styles) return {};
    auto names = styles->names();
    names.insert(names.begin(), {preferowany, "Standard"});
    for (const auto& name : names)
        if (auto style = styles->getAt(name, GcDb::kForRead))
            return TextStyle{style->objectId(), name, style->textSize()};
    return {};
}

void warnAboutStyle(const std::string& wanted, const std::string& used) {
    if (!wanted.empty() && !support::sameIgnoringCase(wanted, used)) say("linia.msg_styl_nie_istnieje", {wanted, used});
    if (std::ranges::count(STYLE_STANDARDOWE, support::lower(used)) == 0) say("linia.msg_przenoscnosc", {used});
}

std::string unikalna_nazwa(const GcDbLinetypeTable& tab, const std::string& nazwa) {
    auto free = nazwa;
    for (int i = 2; tab.has(free); ++i) free = nazwa + "_" + std::to_string(i);
    return free;
}

// A dash, then the text in the middle of a gap. Its scale is its height, or a factor when the style has one of its own.
std::array<Dash, 3> dashesOf(const LinetypeSpec& par, const TextStyle& styl) {
    const double margin = (par.przerwa - szer_tekstu(par.txt, par.skala)) / 2;
    const GcGeVector2d offset{std::max(margin, 0.0), -par.skala / 2};
    const double scale = styl.height > 0 ? par.skala / styl.height : par.skala;
    return {{{.length = par.kreska},
             {.text = par.txt, .style = styl.id, .scale = scale, .offset = offset},
             {.length = -par.przerwa}}};
}

std::nullopt_t refuse(std::string_view klucz) {
    say(klucz);
    return std::nullopt;
}

}  // namespace

std::optional<std::string> utworz_rodzaj(const LinetypeSpec& par) {
    const auto styl = findTextStyle(par.styl);
    if (!styl) return refuse("linia.msg_brak_stylu");
    warnAboutStyle(par.styl, styl->nazwa);
    auto tab = gcdbWorkingDatabase()->getLinetypeTable(GcDb::kForWrite);
    if (!tab) return refuse("linia.msg_brak_tabeli");

    const auto nazwa = unikalna_nazwa(**tab, par.nazwa);
    const auto opis = "----" + par.txt + "----" + par.txt + "----";
    auto record = GcDbLinetypeTableRecord::make();
    record->setName(nazwa);
    record->setAsciiDescription(support::cut(opis, 47));  // as much as a file of linetypes holds
    const auto set = record->setDashes(dashesOf(par, *styl));
    if (set != Gcad::eOk || tab->add(*record) != Gcad::eOk) return refuse("linia.msg_nie_dodano");
    return nazwa;
}

}  // namespace orve_line_impl
