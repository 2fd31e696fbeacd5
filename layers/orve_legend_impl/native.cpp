#include <algorithm>

#include "host/table.h"
#include "legend.h"
#include "orve_boot.h"
#include "orve_cad_core.h"
#include "orve_downcast_core.h"
#include "orve_reactive_core.h"
#include "orve_table_core.h"
#include "orve_texts.h"
#include "support/digest.h"
#include "support/format.h"
#include "support/text.h"

namespace orve_legend_impl {

using namespace host;
using orve_legend_core::Kind;
using orve_legend_core::KOLUMNY_DEF;
using orve_texts::T;

namespace {

// The columns of a legend, with one for squares in front of the colours.
constexpr int kSquares = 1, kColours = 2, kLines = 3;
static_assert(KOLUMNY_DEF[kColours - 1].typ == Kind::kColour && KOLUMNY_DEF[kLines - 1].typ == Kind::kLine);

orve_table_core::Table tableOf(const Legend& legend, const Layers& warstwy) {
    orve_table_core::Table table{.tytul = support::fill(T("legw.legenda_tytul"), warstwy.size()),
                                 .kolumny = {},
                                 .h = legend.th,
                                 .tylko_natywna = true};
    const auto add = [&](orve_table_core::Column column, double width) {
        table.kolumny.push_back(std::move(column));
        table.szer_kol.push_back(width);
    };
    for (const auto& type : KOLUMNY_DEF) {
        if (type.typ == Kind::kColour) add(orve_table_core::Column(warstwy.size() + 1), 2.4 * legend.th);
        orve_table_core::Column column{T(type.naglowek)};
        for (const auto& w : warstwy) column.emplace_back(orve_legend_core::wartosc_txt(type.klucz, w));
        const double width = type.typ == Kind::kLine ? orve_legend_core::PROBKA_LINII_TH * legend.th
                                                     : orve_table_core::szerokosc_kolumny(column, legend.th);
        add(std::move(column), width);
    }
    return table;
}

struct Sample {
    GcDbObjectId block;
    double scale;  // all legends share a definition, which is as wide as the first one needed it
};

// Puts what is in a definition on the layer that has the name now. Answers how wide it is.
double settled(std::string_view warstwa, std::string_view block) {
    auto record = gcdbWorkingDatabase()->getBlockTable(GcDb::kForRead)->getAt(block, GcDb::kForRead);
    for (const auto& part : record->entities())
        if (part->layer() != warstwa)
            orve_reactive_core::zapisz_obiekt(part->objectId(), [&](GcDbObject& object) {
                orve_downcast_core::as_klasa<GcDbEntity>(object)->setLayer(warstwa);
            });
    GcDbExtents box;
    box.addBlockExt(**record);
    return box.maxPoint().x - box.minPoint().x;
}

// A block definition on the layer that it shows, whose colour and linetype it takes.
std::optional<Sample> sample(const Layer& w, std::string_view rodzaj, const orve_cad_core::Op& content, double width,
                             std::string_view co) {
    std::optional<Sample> made;
    orve_boot::attempt(kModule, support::fill(co, w.nazwa), [&] {
        const auto nazwa = nazwa_blok_probki(w.nazwa, rodzaj);
        const auto block = orve_cad_core::zapewnij_blok(nazwa, {content}, {.warstwa_geom = w.nazwa});
        if (block) made = {*block, width / settled(w.nazwa, nazwa)};
        return block ? Gcad::eOk : Gcad::eFailed;
    });
    return made;
}

struct Samples {
    std::optional<Sample> line, square;
};
Samples samplesOf(const Layer& w, double th) {
    const double length = 0.8 * orve_legend_core::PROBKA_LINII_TH * th, side = 1.2 * th;
    return {sample(w, "", orve_cad_core::Line{{-length / 2, 0}, {length / 2, 0}, patternScale(w, length, 1)}, length,
                   "nie udalo sie zbudowac probki typu linii dla warstwy %s"),
            sample(w, "K_", orve_cad_core::Poly{{{-side / 2, 0}, {side / 2, 0}}, side}, side,
                   "nie udalo sie zbudowac kwadracika koloru dla warstwy %s")};
}

void decorate(GcDbTable& native, int row, const Layer& w, const Samples& samples) {
    const auto put = [&](int column, const std::optional<Sample>& sample, std::string_view co) {
        if (!sample) return;
        orve_boot::attempt(kModule, co, [&] {
            const auto status = native.setBlockTableRecordId(row, column, sample->block);
            return status == Gcad::eOk ? native.setBlockScale(row, column, sample->scale) : status;
        });
    };
    put(kLines, samples.line, "nie udalo sie wstawic probki typu linii do komorki");
    put(kSquares, samples.square, "nie udalo sie wstawic kwadracika koloru do komorki");
    orve_boot::attempt(kModule, "nie udalo sie pokolorowac komorki koloru warstwy",
                       [&] { return native.setContentColor(row, kColours, w.kolor); });
}

}  // namespace

std::string nazwa_blok_probki(std::string_view nazwa_warstwy, std::string_view rodzaj) {
    std::string readable(support::cut(nazwa_warstwy, 40));
    constexpr std::string_view kForbidden = "<>/\\\":;?*|=,`'";
    const auto isForbidden = [&](unsigned char c) { return c < 32 || kForbidden.find(c) != kForbidden.npos; };
    std::ranges::replace_if(readable, isForbidden, '_');
    // Names that look the same now are told apart by their digests.
    return support::fill("ORVE_LEGW_%s%s_%s", rodzaj, readable, support::md5(nazwa_warstwy).substr(0, 6));
}

Pieces rysuj_legende_natywna(const Legend& legend, const Layers& warstwy) {
    const auto drawn = orve_table_core::rysuj_tabele(legend.pt, tableOf(legend, warstwy));
    if (!drawn.table) return {};
    std::vector<Samples> samples;  // made before the table is opened
    for (const auto& w : warstwy) samples.push_back(samplesOf(w, legend.th));

    const auto decorated = orve_reactive_core::zapisz_obiekt(*drawn.table, [&](GcDbObject& object) {
        auto native = orve_downcast_core::as_klasa<GcDbTable>(object).value();
        for (int row = 1; const auto& w : warstwy) {
            decorate(native, row, w, samples[row - 1]);
            ++row;
        }
    });
    if (!decorated) orve_boot::slad(kModule, "tabela legendy weszla, ale nie dala sie otworzyc do uzupelnienia probek");

    Pieces pieces{*drawn.table};
    if (drawn.title) pieces.push_back(*drawn.title);
    return pieces;
}

}  // namespace orve_legend_impl
