#pragma once

#include <filesystem>
#include <functional>
#include <string>
#include <string_view>

#include "host/values.h"

// Places image files in the current drawing, each in its true place and size.
namespace orve_raster_core {

// The lower left corner of an image, and its whole bottom and left edge from there, in drawing units.
struct Placement {
    host::GcGePoint2d origin;
    host::GcGeVector2d u, v;
};
struct Image {
    std::filesystem::path sciezka;
    Placement geo;
    std::string_view klucz;         // one for each image of a drawing: an earlier image with the same one is replaced
    std::string_view warstwa = {};  // none: the current one
    bool przezroczystosc = false;   // lets what lies below an overlay show through
};
struct Outcome {
    bool ok;
    std::string powod;  // for the user
};
// What an image can do without is told to `log`. Throws HostError when model space refuses; nothing is placed then.
Outcome osadz(const Image&, const std::function<void(std::string_view)>& log = {});

// Older builds of the drawing program keep one image only: a second one takes the place of the first.
inline constexpr int MULTI_RASTER_SAFE_BUILD = 260827;
bool multi_raster_ok();  // false, too, when the build is not known
bool ma_raster();        // whether model space has any image; throws HostError when that cannot be told

}  // namespace orve_raster_core
