#include "host/values.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "host/classes/opening.h"
#include "host/classes/switches.h"
#include "host/database.h"
#include "host/drawing/extents.h"

namespace host {

std::string statusText(Gcad::ErrorStatus status) {
    static constexpr std::array names{"eOk",       "eOnLockedLayer", "eDrawingLocked", "eErased",
                                      "eInUse",    "eReadOnly",      "eNotFound",      "eTaken",
                                      "eBadValue", "eWrongKind",     "eNoExtents",     "eFailed"};
    return names.at(static_cast<std::size_t>(status));
}

std::string reason(Gcad::ErrorStatus status) {
    switch (status) {
        case Gcad::eOnLockedLayer: return "its layer is locked";
        case Gcad::eDrawingLocked: return "the drawing is locked";
        case Gcad::eReadOnly: return "it cannot be changed";
        case Gcad::eTaken: return "that name is taken";
        case Gcad::eBadValue: return "the name is too long or has a character that is not allowed";
        case Gcad::eWrongKind: return "it can have no such value";
        default: return statusText(status);
    }
}

bool hostPresent() { return switches().present; }
std::uint32_t runNumber() { return switches().run; }

std::optional<GcDb::LineWeight> lineWeight(int hundredths) {
    static constexpr std::array widths{0,  5,  9,  13, 15, 18,  20,  25,  30,  35,  40,  50,
                                       53, 60, 70, 80, 90, 100, 106, 120, 140, 158, 200, 211};
    if (std::ranges::find(widths, hundredths) == widths.end()) return {};
    return static_cast<GcDb::LineWeight>(hundredths);
}

std::optional<GcDb::LineWeight> lineWeightOf(double millimetres) {
    if (!(std::abs(millimetres) < 100)) return {};
    return lineWeight(static_cast<int>(std::nearbyint(millimetres * 100)));
}

void GcDbExtents::addPoint(const GcGePoint3d& point) {
    low_ = {std::min(low_.x, point.x), std::min(low_.y, point.y), std::min(low_.z, point.z)};
    high_ = {std::max(high_.x, point.x), std::max(high_.y, point.y), std::max(high_.z, point.z)};
}

Gcad::ErrorStatus GcDbExtents::addBlockExt(const GcDbBlockTableRecord& block) {
    auto box = extents(store(), block.read());
    if (!box) return Gcad::eNoExtents;
    addPoint(box->minPoint());
    addPoint(box->maxPoint());
    return Gcad::eOk;
}

void GcCmColor::setRGB(int red, int green, int blue) {
    auto fits = [](int part) { return part >= 0 && part <= 255; };
    if (!fits(red) || !fits(green) || !fits(blue)) return;
    trueColor_ = true;
    rgb_ = red << 16 | green << 8 | blue;
}

void GcCmColor::setColorIndex(int index) {
    if (index < 0 || index > 256) return;
    trueColor_ = false;
    rgb_ = 0;
    index_ = index;
}

}  // namespace host
