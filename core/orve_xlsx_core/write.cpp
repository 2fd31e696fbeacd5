#include <algorithm>
#include <cmath>

#include "orve_xlsx_core.h"
#include "support/file.h"
#include "support/text.h"
#include "support/xml.h"
#include "support/zip.h"

namespace orve_xlsx_core {
namespace {

constexpr std::string_view kContentTypes =
    "<?xml version='1.0' encoding='UTF-8' standalone='yes'?>"
    "<Types xmlns='http://schemas.openxmlformats.org/package/2006/content-types'>"
    "<Default Extension='rels' ContentType='application/vnd.openxmlformats-package.relationships+xml'/>"
    "<Default Extension='xml' ContentType='application/xml'/>"
    "<Override PartName='/xl/workbook.xml'"
    " ContentType='application/vnd.openxmlformats-officedocument.spreadsheetml.sheet.main+xml'/>"
    "<Override PartName='/xl/worksheets/sheet1.xml'"
    " ContentType='application/vnd.openxmlformats-officedocument.spreadsheetml.worksheet+xml'/>"
    "</Types>";
constexpr std::string_view kPackage =
    "<?xml version='1.0' encoding='UTF-8' standalone='yes'?>"
    "<Relationships xmlns='http://schemas.openxmlformats.org/package/2006/relationships'>"
    "<Relationship Id='rId1'"
    " Type='http://schemas.openxmlformats.org/officeDocument/2006/relationships/officeDocument'"
    " Target='xl/workbook.xml'/>"
    "</Relationships>";
constexpr std::string_view kWorkbook =  // with the name of the sheet
    "<?xml version='1.0' encoding='UTF-8' standalone='yes'?>"
    "<workbook xmlns='http://schemas.openxmlformats.org/spreadsheetml/2006/main'"
    " xmlns:r='http://schemas.openxmlformats.org/officeDocument/2006/relationships'>"
    "<sheets><sheet name='%s' sheetId='1' r:id='rId1'/></sheets>"
    "</workbook>";
constexpr std::string_view kWorkbookParts =
    "<?xml version='1.0' encoding='UTF-8' standalone='yes'?>"
    "<Relationships xmlns='http://schemas.openxmlformats.org/package/2006/relationships'>"
    "<Relationship Id='rId1'"
    " Type='http://schemas.openxmlformats.org/officeDocument/2006/relationships/worksheet'"
    " Target='worksheets/sheet1.xml'/>"
    "</Relationships>";

// Programs refuse a workbook whose sheet has no name, one of these characters, or an apostrophe at an end.
std::string sheetName(std::string_view wanted) {
    std::string name(support::cut(wanted, 31));
    std::ranges::replace_if(
        name, [](char c) { return std::string_view(":/\\?*[]").find(c) != std::string_view::npos; }, '_');
    name.erase(0, name.find_first_not_of('\''));
    name.erase(name.find_last_not_of('\'') + 1);
    name = support::xmlAttribute(name);
    return name.empty() ? "ORVE" : name;
}

bool isNumber(const support::Value& value) {
    if (const auto* real = std::get_if<double>(&value.get())) return std::isfinite(*real);
    return std::holds_alternative<std::int64_t>(value.get()) ||
           std::holds_alternative<support::Value::Whole>(value.get());
}

void komorka(std::string& xml, std::string_view column, std::string_view row, const support::Value& value) {
    xml.append("<c r=\"").append(column).append(row);
    if (std::holds_alternative<std::monostate>(value.get())) {
        xml += "\"/>";
    } else if (isNumber(value)) {
        xml.append("\"><v>").append(shown(value)).append("</v></c>");
    } else {
        const auto* flag = std::get_if<bool>(&value.get());
        const auto text = flag ? (*flag ? "TAK" : "NIE") : support::xmlText(shown(value));
        xml.append("\" t=\"inlineStr\"><is><t xml:space=\"preserve\">").append(text).append("</t></is></c>");
    }
}

void worksheet(support::ZipWriter& book, const std::vector<Row>& rows) {
    constexpr std::size_t kPiece = 65536;
    std::vector<std::string> columns;
    std::string xml =
        "<?xml version='1.0' encoding='UTF-8' standalone='yes'?>"
        "<worksheet xmlns='http://schemas.openxmlformats.org/spreadsheetml/2006/main'><sheetData>";
    for (std::size_t n = 0; n < rows.size(); ++n) {
        const auto number = std::to_string(n + 1);
        while (columns.size() < rows[n].size()) columns.push_back(kolumna(columns.size()));
        xml.append("<row r=\"").append(number).append("\">");
        for (std::size_t k = 0; k < rows[n].size(); ++k) komorka(xml, columns[k], number, rows[n][k]);
        xml += "</row>";
        if (xml.size() < kPiece) continue;
        book.write(xml);
        xml.clear();
    }
    book.write(xml += "</sheetData></worksheet>");
}

}  // namespace

std::string kolumna(std::size_t i) {
    std::string letters;
    for (++i; i > 0; i = (i - 1) / 26) letters.insert(letters.begin(), static_cast<char>('A' + (i - 1) % 26));
    return letters;
}

std::vector<Row> z_kolumn(const std::vector<Row>& kolumny) {
    std::size_t count = 0;
    for (const auto& column : kolumny) count = std::max(count, column.size());
    std::vector<Row> rows(count);
    for (std::size_t i = 0; i < count; ++i)
        for (const auto& column : kolumny) rows[i].push_back(i < column.size() ? column[i] : "");
    return rows;
}

void zapisz(const std::filesystem::path& sciezka, const std::vector<Row>& wiersze, std::string_view arkusz) {
    support::ZipWriter book;
    book.add("[Content_Types].xml", kContentTypes)
        .add("_rels/.rels", kPackage)
        .add("xl/workbook.xml", support::fill(kWorkbook, sheetName(arkusz)))
        .add("xl/_rels/workbook.xml.rels", kWorkbookParts)
        .begin("xl/worksheets/sheet1.xml");
    worksheet(book, wiersze);
    support::replaceFile(sciezka, book.finish());
}

}  // namespace orve_xlsx_core
