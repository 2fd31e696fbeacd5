#include "host/variables.h"

#include <pwd.h>
#include <unistd.h>

#include <algorithm>
#include <cmath>
#include <vector>

#include "host/classes/opening.h"
#include "host/classes/switches.h"
#include "support/text.h"

namespace host {

namespace {

// Variables that belong to the drawing and are kept in its file, with their group code there.
struct Kept {
    std::string_view name;
    int code;
    SysValue atFirst;
};
const std::vector<Kept>& keptVariables() {
    static const std::vector<Kept> all{{"CLAYER", 8, "0"},  {"LTSCALE", 40, 1.0},  {"PDMODE", 70, 0},
                                       {"PDSIZE", 40, 0.0}, {"TEXTSIZE", 40, 2.5}, {"TEXTSTYLE", 7, "Standard"},
                                       {"TILEMODE", 70, 1}};
    return all;
}

const Kept* findKept(std::string_view name) {
    auto& all = keptVariables();
    auto found = std::ranges::find_if(all, [&](auto& kept) { return support::sameIgnoringCase(kept.name, name); });
    return found == all.end() ? nullptr : &*found;
}

std::string loginName() {
    auto* user = getpwuid(getuid());
    return user ? user->pw_name : "";
}

// Variables that tell about the program.
std::optional<SysValue> fixedVariable(std::string_view name) {
    auto upper = support::upper(name);
    if (upper == "PRODUCT") return "Orve";
    if (upper == "ACADVER") return "25.0s";
    if (upper == "LOCALE") return "PLK";
    if (upper == "PKSER") return "";
    if (upper == "LOGINNAME") return loginName();
    if (upper == "VERNUM" && switches().build) return "R27.1 (BUILD " + std::to_string(*switches().build) + " - 64Bit)";
    return {};
}

}  // namespace

bool canBeSet(std::string_view variable) { return findKept(variable) != nullptr; }

std::optional<SysValue> gcedGetVar(std::string_view name) {
    auto& drawing = store();
    if (fault("gcedGetVar") != Gcad::eOk) return {};
    auto* kept = findKept(name);
    if (!kept) return fixedVariable(name);
    auto* groups = drawing.variable("$" + std::string(kept->name));
    if (!groups || groups->empty() || groups->front().value.index() != kept->atFirst.index()) return kept->atFirst;
    auto& group = groups->front();
    switch (kept->atFirst.index()) {
        case 0: return group.rstring();
        case 1: return group.rreal();
        default: return group.rint();
    }
}

AdsStatus gcedSetVar(std::string_view name, const SysValue& value) {
    auto& drawing = store();
    if (fault("gcedSetVar") != Gcad::eOk) return RTFAIL;
    auto* kept = findKept(name);
    if (!kept || value.index() != kept->atFirst.index()) return RTFAIL;

    resbuf group{kept->code, {}};
    if (auto* text = std::get_if<std::string>(&value)) {
        auto* record = drawing.named(kept->name == "CLAYER" ? "LAYER" : "STYLE", *text);
        if (!record) return RTFAIL;
        group.value = nameOf(*record);
    } else if (auto* real = std::get_if<double>(&value)) {
        const bool anySign = kept->name == "PDSIZE";  // below zero: a share of the screen
        if (!std::isfinite(*real) || (*real <= 0 && !anySign)) return RTFAIL;
        group.value = *real;
    } else {
        auto whole = std::get<std::int64_t>(value);
        if (kept->name == "TILEMODE" && whole != 0 && whole != 1) return RTFAIL;
        group.value = whole;
    }
    drawing.setVariable("$" + std::string(kept->name), {std::move(group)});
    return RTNORM;
}

}  // namespace host
