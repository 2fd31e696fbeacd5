#include "host/drawing/linetypes.h"

#include <array>

#include "support/text.h"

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

UsualLinetype linetype(const Pattern& pattern, std::string_view form = "", double scale = 1) {
    UsualLinetype made{std::string(pattern.name).append(form), pattern.description};
    for (std::size_t i = 0; i < pattern.lengths.size() && pattern.lengths[i + 1] < 0; i += 2)
        made.lengths.insert(made.lengths.end(), {pattern.lengths[i] * scale, pattern.lengths[i + 1] * scale});
    return made;
}

}  // namespace

std::optional<UsualLinetype> usualLinetype(std::string_view name) {
    for (auto& pattern : kIso)
        if (support::sameIgnoringCase(pattern.name, name)) return linetype(pattern);
    for (auto& pattern : kUsual)
        for (auto& [form, scale] : {std::pair("", 1.0), std::pair("2", 0.5), std::pair("X2", 2.0)})
            if (support::sameIgnoringCase(std::string(pattern.name) + form, name))
                return linetype(pattern, form, scale);
    return {};
}

}  // namespace host
