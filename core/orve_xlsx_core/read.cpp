#include <algorithm>
#include <array>
#include <fstream>

#include "orve_xlsx_core.h"
#include "support/error.h"
#include "support/number.h"
#include "support/xml.h"
#include "support/zip.h"

namespace orve_xlsx_core {
namespace {

constexpr std::string_view NS = "http://schemas.openxmlformats.org/spreadsheetml/2006/main";
constexpr std::string_view kStrict = "http://purl.oclc.org/ooxml/spreadsheetml/main";
constexpr std::size_t kLastColumn = 16384;
constexpr std::size_t kMostMemory = std::size_t{256} << 20;

// A small file can unfold to a large sheet: gaps between columns are filled, and a shared text may stand in every cell.
class Allowance {
public:
    void spend(std::string_view text = {}) {
        const std::size_t size = sizeof(std::string) + text.size();
        if (size > left_) throw support::ValueError("the sheet is too large");
        left_ -= size;
    }

private:
    std::size_t left_ = kMostMemory;
};

void readPart(const support::ZipReader& archive, std::string_view part, support::XmlHandler handler) {
    support::XmlReader reader(std::move(handler));
    archive.readPieces(part, [&](std::string_view piece) { reader.feed(piece); });
    reader.finish();
}

bool isSheet(std::string_view space, Place place) {
    return space == NS || (space == kStrict && place == Place::kAddress);
}

Texts sharedTexts(const support::ZipReader& archive, Place place) {
    constexpr std::string_view kPart = "xl/sharedStrings.xml";
    Texts texts;
    if (!archive.has(kPart)) return texts;
    bool inText = false;
    Allowance allowance;
    readPart(archive, kPart,
             {.begin =
                  [&](auto space, auto name, const auto&) {
                      if (!isSheet(space, place)) return;
                      if (name == "si") allowance.spend(), texts.emplace_back();
                      inText = name == "t" && !texts.empty();
                  },
              .end = [&](auto...) { inText = false; },
              .text =
                  [&](auto characters) {
                      if (inText) texts.back() += characters;
                  }});
    return texts;
}

// The number of the column in an address such as "AB12", counted from 1; 0 when it names none.
std::size_t columnOf(std::string_view address) {
    std::size_t column = 0;
    for (char c : address) {
        if (c >= 'a' && c <= 'z') c = static_cast<char>(c - 'a' + 'A');
        if (c < 'A' || c > 'Z') continue;
        column = column * 26 + (c - 'A' + 1);
        if (column > kLastColumn) throw support::ValueError("a cell lies beyond the last column of a sheet");
    }
    return column;
}

class Sheet {
public:
    Sheet(const Texts& shared, Place place) : shared_(shared), place_(place) {}

    std::vector<Texts> read(const support::ZipReader& archive, std::string_view part) {
        readPart(archive, part,
                 {.begin = [this](auto space, auto name, const auto& its) { begin(space, name, its); },
                  .end = [this](auto space, auto name) { end(space, name); },
                  .text =
                      [this](auto characters) {
                          if (inValue_) value_ += characters;
                      }});
        return std::move(rows_);
    }

private:
    void begin(std::string_view space, std::string_view name, support::XmlAttributes attributes) {
        ++depth_;
        if (!isSheet(space, place_)) return;
        if (name == "row") {
            allowance_.spend();
            const auto width = rows_.empty() ? 0 : rows_.back().size();
            rows_.emplace_back().reserve(width);
        } else if (name == "c") {
            cell_ = depth_;
            column_ = columnOf(attributes["r"]);
            type_ = attributes["t"];
            value_.clear();
            hasValue_ = false;
        } else if (name == "t") {
            inValue_ = cell_ && type_ == "inlineStr";
        } else if (name == "v" && cell_ && depth_ == cell_ + 1 && type_ != "inlineStr" && !hasValue_) {
            inValue_ = hasValue_ = true;
        }
    }

    void end(std::string_view space, std::string_view name) {
        --depth_;
        inValue_ = false;
        if (!isSheet(space, place_)) return;
        if (name == "c" && !rows_.empty()) {
            put(rows_.back(), type_ == "s" ? sharedText() : value_);
            cell_ = 0;
        }
        if (name == "row" && place_ == Place::kAddress && rows_.back().empty()) rows_.pop_back();
    }

    std::string_view sharedText() const {
        const auto index = support::readWhole(value_);
        return index && *index >= 0 && static_cast<std::size_t>(*index) < shared_.size() ? shared_[*index]
                                                                                         : std::string_view();
    }

    void put(Texts& row, std::string_view text) {
        if (place_ == Place::kAddress && column_ == 0) return;
        allowance_.spend(text);
        for (; row.size() + 1 < column_; row.emplace_back()) allowance_.spend();
        if (place_ == Place::kAddress && column_ <= row.size())
            row[column_ - 1] = text;
        else
            row.emplace_back(text);
    }

    const Texts& shared_;
    Place place_;
    Allowance allowance_;
    std::vector<Texts> rows_;
    std::string type_, value_;
    std::size_t depth_ = 0, cell_ = 0, column_ = 0;
    bool hasValue_ = false, inValue_ = false;
};

}  // namespace

std::vector<Texts> czytaj(const std::filesystem::path& sciezka, int nr, Place place) {
    const support::ZipReader archive(sciezka);
    const auto shared = sharedTexts(archive, place);
    auto parts = archive.names();
    std::erase_if(parts, [](const auto& name) { return !name.starts_with("xl/worksheets/sheet"); });
    std::ranges::sort(parts);
    if (nr < 1 || static_cast<std::size_t>(nr) > parts.size()) return {};
    return Sheet(shared, place).read(archive, parts[nr - 1]);
}

std::string asShown(std::string cell) {
    if (cell.size() <= 16 || cell.find('.') == cell.npos) return cell;
    const auto value = support::readReal(cell);
    return value ? support::general(*value, 15) : cell;
}

bool isWorkbook(const std::filesystem::path& sciezka) {
    std::error_code missing;
    if (!is_regular_file(sciezka, missing)) return false;  // what is read from a pipe here would be gone
    std::array<char, 4> begin = {};
    std::ifstream(sciezka, std::ios::binary).read(begin.data(), begin.size());
    const std::string_view mark(begin.data(), begin.size());
    if (mark != "PK\3\4" && mark != "PK\5\6") return false;
    return std::ranges::any_of(support::ZipReader(sciezka).names(), [](auto& name) { return name.starts_with("xl/"); });
}

Texts arkusze(const std::filesystem::path& sciezka) {
    Texts names;
    const auto collect = [&](auto space, auto name, const auto& attributes) {
        if (space == NS && name == "sheet") names.emplace_back(attributes["name"]);
    };
    readPart(support::ZipReader(sciezka), "xl/workbook.xml", {.begin = collect});
    return names;
}

}  // namespace orve_xlsx_core
