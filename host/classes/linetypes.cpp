#include <algorithm>
#include <array>
#include <cmath>

#include "host/database.h"
#include "host/drawing/store.h"
#include "support/text.h"

// The linetypes that a drawing can load, lengths in millimetres: a dash, a gap below zero, a dot as 0.
namespace host {

namespace {

struct Pattern {
    std::string_view name, description;
    std::array<double, 12> lengths;  // of dashes and gaps in turn; the rest is 0
};

// Each of these comes with a half ("CENTER2") and a double form ("CENTERX2").
constexpr std::array kUsual{
    Pattern{"HIDDEN", "__ __ __ __ __ __", {6, -3}},
    Pattern{"DASHED", "____ ____ ____ ____", {12, -6}},
    Pattern{"CENTER", "____ _ ____ _ ____", {30, -6, 6, -6}},
    Pattern{"PHANTOM", "____ _ _ ____ _ _ ____", {30, -6, 6, -6, 6, -6}},
    Pattern{"DOT", ". . . . . . . . .", {0, -6}},
    Pattern{"DASHDOT", "__ . __ . __ . __", {12, -6, 0, -6}},
    Pattern{"DIVIDE", "__ . . __ . . __", {12, -6, 0, -6, 0, -6}},
    Pattern{"BORDER", "__ __ . __ __ . __", {12, -6, 12, -6, 0, -6}},
};

// Lines 02 to 15 of ISO 128, for a width of one millimetre.
constexpr std::array kIso{
    Pattern{"ACAD_ISO02W100", "__ __ __ __ __ __", {12, -3}},
    Pattern{"ACAD_ISO03W100", "__    __    __    __", {12, -18}},
    Pattern{"ACAD_ISO04W100", "____ . ____ . ____", {24, -3, 0, -3}},
    Pattern{"ACAD_ISO05W100", "____ .. ____ .. ____", {24, -3, 0, -3, 0, -3}},
    Pattern{"ACAD_ISO06W100", "____ ... ____ ... ____", {24, -3, 0, -3, 0, -3, 0, -3}},
    Pattern{"ACAD_ISO07W100", ". . . . . . . . .", {0, -3}},
    Pattern{"ACAD_ISO08W100", "____ __ ____ __ ____", {24, -3, 6, -3}},
    Pattern{"ACAD_ISO09W100", "____ __ __ ____ __ __", {24, -3, 6, -3, 6, -3}},
    Pattern{"ACAD_ISO10W100", "__ . __ . __ . __", {12, -3, 0, -3}},
    Pattern{"ACAD_ISO11W100", "__ __ . __ __ . __", {12, -3, 12, -3, 0, -3}},
    Pattern{"ACAD_ISO12W100", "__ . . __ . . __", {12, -3, 0, -3, 0, -3}},
    Pattern{"ACAD_ISO13W100", "__ __ . . __ __ . .", {12, -3, 12, -3, 0, -3, 0, -3}},
    Pattern{"ACAD_ISO14W100", "__ . . . __ . . . __", {12, -3, 0, -3, 0, -3, 0, -3}},
    Pattern{"ACAD_ISO15W100", "__ __ . . . __ __ . . .", {12, -3, 12, -3, 0, -3, 0, -3, 0, -3}},
};

struct Found {
    std::string name;
    const Pattern* pattern = nullptr;
    double scale = 1;
};
Found findPattern(std::string_view wanted) {
    for (auto& pattern : kIso)
        if (support::sameIgnoringCase(pattern.name, wanted)) return {std::string(pattern.name), &pattern};
    for (auto& pattern : kUsual)
        for (auto& [form, scale] : {std::pair("", 1.0), std::pair("2", 0.5), std::pair("X2", 2.0)})
            if (const auto name = std::string(pattern.name) + form; support::sameIgnoringCase(name, wanted))
                return {name, &pattern, scale};
    return {};
}

}  // namespace

Gcad::ErrorStatus GcDbDatabase::loadLineTypeFile(std::string_view linetype, std::string_view file) {
    if (auto status = fault("loadLineTypeFile"); status != Gcad::eOk) return status;
    if (file != "gcadiso.lin" && file != "gcad.lin") return Gcad::eNotFound;
    const auto [name, pattern, scale] = findPattern(linetype);
    if (!pattern) return Gcad::eNotFound;
    auto table = getLinetypeTable(GcDb::kForWrite);
    if (!table) return table.status;
    std::vector<Dash> dashes;
    for (std::size_t i = 0; i < pattern->lengths.size() && pattern->lengths[i + 1] < 0; i += 2)
        for (const double length : {pattern->lengths[i], pattern->lengths[i + 1]}) dashes.push_back({length * scale});
    auto record = GcDbLinetypeTableRecord::make();
    record->setName(name);
    record->setAsciiDescription(pattern->description);
    record->setDashes(dashes);
    return table->add(*record);
}

}  // namespace host
