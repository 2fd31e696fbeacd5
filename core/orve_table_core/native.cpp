#include "drawing.h"
#include "host/table.h"
#include "layout.h"
#include "orve_boot.h"
#include "orve_downcast_core.h"
#include "orve_reactive_core.h"

namespace orve_table_core {

using namespace host;

namespace {

enum class Right { kDecimals, kAllNumbers };  // which columns of numbers stand on the right of their cells

bool isRight(const Column& column, Right which) {
    bool decimals = false;
    for (std::size_t i = 1; i < column.size(); ++i) {
        const auto text = cellText(column[i]);
        if (!liczbowe(text)) return false;
        decimals = decimals || text.find_first_of(".,") != text.npos;
    }
    return decimals || (which == Right::kAllNumbers && column.size() > 1);
}

void writeColumn(GcDbTable& native, int j, const Column& column, bool right) {
    for (int row = 0; const auto& cell : column) {
        native.setTextString(row, j, cellText(cell));
        native.setAlignment(row, j, right && row > 0 ? GcDb::kMiddleRight : GcDb::kMiddleCenter);
        ++row;
    }
}

Gcad::ErrorStatus putBlock(GcDbTable& native, int row, std::string_view nazwa, double side) {
    const auto blocks = gcdbWorkingDatabase()->getBlockTable(GcDb::kForRead);
    if (!blocks) return blocks.status;
    auto block = blocks.value->getAt(nazwa, GcDb::kForRead);
    if (!block) return block.status;
    GcDbExtents box;
    if (const auto status = box.addBlockExt(**block); status != Gcad::eOk) return status;
    const auto low = box.minPoint(), high = box.maxPoint();
    if (const auto status = native.setBlockTableRecordId(row, 0, block->objectId()); status != Gcad::eOk) return status;
    const auto scale = skala_do_komorki(high.x - low.x, high.y - low.y, side, side);
    return scale ? native.setBlockScale(row, 0, *scale) : Gcad::eOk;
}

void writeBlocks(GcDbTable& native, const Table& table) {
    const double side = 5 * table.h;
    native.setColumnWidth(0, side);
    writeColumn(native, 0, Column(table.kolumny.front().size()), false);
    for (int row = 1; const auto& nazwa : table.bloki) {
        if (!nazwa.empty()) native.setRowHeight(row, side);
        if (!nazwa.empty() && !nazwa.starts_with('*'))  // an anonymous block shows what the program made of another one
            orve_boot::attempt(kModule, "komorka bez podgladu bloku",
                               [&] { return putBlock(native, row, nazwa, side); });
        ++row;
    }
}

void colour(GcDbTable& native, const Table& table) {
    GcCmColor ground, headings;
    ground.setRGB(224, 231, 243);
    headings.setRGB(20, 40, 90);
    for (int j = 0; j < native.numColumns(); ++j) {
        native.setBackgroundColor(0, j, ground);
        native.setContentColor(0, j, headings);
        for (int row = 1; const auto& texts : table.kolory) native.setContentColor(row++, j, texts);
    }
}

int firstColumn(const Table& table) { return table.bloki.empty() ? 0 : 1; }  // behind that of the blocks
int columnsOf(const Table& table) { return firstColumn(table) + static_cast<int>(table.kolumny.size()); }

// Gives a native table all but its place.
bool write(GcDbTable& native, const Table& table, Right right) {
    const auto& kolumny = table.kolumny;
    const int rows = static_cast<int>(kolumny.front().size());
    if (native.setSize(rows, columnsOf(table)) != Gcad::eOk) return false;
    native.setTextHeight(table.h);
    orve_cad_core::nadaj_styl_pl(native);
    for (int row = 0; row < rows; ++row) native.setRowHeight(row, 2 * table.h);

    if (!table.bloki.empty()) writeBlocks(native, table);
    const bool given = table.bloki.empty() && table.szer_kol.size() == kolumny.size();
    for (std::size_t i = 0; i < kolumny.size(); ++i) {
        const int j = firstColumn(table) + static_cast<int>(i);
        native.setColumnWidth(j, given ? table.szer_kol[i]
                                       : szerokosc_kolumny(kolumny[i], table.h, limitOf(table.min_znaki, i),
                                                           limitOf(table.max_znaki, i)));
        writeColumn(native, j, kolumny[i], isRight(kolumny[i], right));
    }
    colour(native, table);
    return true;
}

}  // namespace

Drawn rysuj_tabele_natywna(GcGePoint2d corner, const Table& table) {
    const auto space = orve_cad_core::otworz_model_space();
    if (!space) return {};
    const auto native = GcDbTable::make();
    if (!native || !write(*native, table, Right::kDecimals)) return {};
    if (native->setPosition({corner.x, corner.y, 0}) != Gcad::eOk) return {};
    const auto added = space->appendGcDbEntity(*native);
    if (!added) return {};

    Drawn drawn{.ok = true, .table = added.value};
    if (!table.tytul.empty())
        orve_boot::attempt(kModule, "tabela zostala bez tytulu", [&] {
            const auto title =
                orve_cad_core::addText(*space, above(corner, table.h), norm_jedn(table.tytul), {.height = table.h});
            if (title) {
                drawn.title = title.value;
                orve_reactive_core::zapisz_sygnature(title.value, "TABTITLE", "1");
            }
            return title.status;
        });
    return drawn;
}

bool aktualizuj_tabele(GcDbObjectId oid, const Table& table) {
    if (!hostPresent() || !isComplete(table)) return false;
    bool written = false;
    orve_boot::attempt(kModule, "nie udalo sie otworzyc tabeli do aktualizacji — zestawienie zostalo stare", [&] {
        const auto opened = gcdbOpenGcDbEntity(oid, GcDb::kForWrite);
        if (!opened) return opened.status;
        auto native = orve_downcast_core::as_klasa<GcDbTable>(*opened.value);
        written = native && native->numColumns() == columnsOf(table) && write(*native, table, Right::kAllNumbers);
        if (written)
            orve_boot::attempt(kModule, "nie rozdzielilem naglowka po odswiezeniu",
                               [&] { return native->unmergeCells(0, 0, 0, native->numColumns() - 1); });
        return Gcad::eOk;
    });
    return written;
}

bool rysuj_tabele_obiekt(GcGePoint2d corner, const Table& table) {
    const auto u = uklad(table);
    const auto space = orve_cad_core::otworz_model_space();
    if (!space || u.n_rows == 0) return false;
    const auto native = GcDbTable::make();
    native->setSize(u.n_rows + 1, static_cast<int>(u.szer.size()));
    native->setPosition({corner.x, corner.y, 0});
    native->setTextHeight(table.h);
    native->setTextString(0, 0, norm_jedn(table.tytul));
    for (int j = 0; const auto& column : table.kolumny) {
        native->setColumnWidth(j, u.szer[j]);
        for (int row = 1; const auto& cell : column) native->setTextString(row++, j, cellText(cell));
        ++j;
    }
    return space->appendGcDbEntity(*native).status == Gcad::eOk;
}

}  // namespace orve_table_core
