#include "host/image.h"

#include "host/classes/opening.h"
#include "host/classes/switches.h"
#include "host/database.h"
#include "support/bytes.h"
#include "support/error.h"
#include "support/file.h"

namespace host {

using support::numberAt;

namespace {

constexpr std::string_view kDefinition = "AcDbRasterImageDef", kImage = "AcDbRasterImage";

struct Pixels {
    std::size_t wide = 0, high = 0;
};

Pixels inJpeg(std::string_view file) {
    for (std::size_t at = 2; at + 9 < file.size(); at += 2 + numberAt(file, at + 2, 2)) {
        const auto marker = numberAt(file, at, 2);
        const bool frame =
            marker >= 0xffc0 && marker <= 0xffcf && marker != 0xffc4 && marker != 0xffc8 && marker != 0xffcc;
        if (frame) return {numberAt(file, at + 7, 2), numberAt(file, at + 5, 2)};
        if (marker < 0xff00) break;
    }
    return {};
}

Pixels inTiff(std::string_view file, bool lowFirst) {
    Pixels found;
    const std::size_t directory = numberAt(file, 4, 4, lowFirst);
    for (std::size_t i = 0; i < numberAt(file, directory, 2, lowFirst); ++i) {
        const auto entry = directory + 2 + 12 * i;
        const bool isShort = numberAt(file, entry + 2, 2, lowFirst) == 3;
        const auto value = numberAt(file, entry + 8, isShort ? 2 : 4, lowFirst);
        if (const auto tag = numberAt(file, entry, 2, lowFirst); tag == 256)
            found.wide = value;
        else if (tag == 257)
            found.high = value;
    }
    return found;
}

// By the content: a server may send another kind than the name says.
Pixels pixelsOf(std::string_view file) {
    if (file.starts_with("\x89PNG\r\n\x1a\n")) return {numberAt(file, 16, 4), numberAt(file, 20, 4)};
    if (file.starts_with("\xff\xd8")) return inJpeg(file);
    if (file.starts_with(std::string_view("II*\0", 4))) return inTiff(file, true);
    if (file.starts_with(std::string_view("MM\0*", 4))) return inTiff(file, false);
    return {};
}

}  // namespace

Open<GcDbRasterImageDef> GcDbRasterImageDef::make() {
    return makeNew<GcDbRasterImageDef>({.type = "IMAGEDEF",
                                        .groups = {{100, std::string(kDefinition)},
                                                   {90, 0},
                                                   {1, ""},
                                                   {10, GcGePoint2d{}},
                                                   {11, GcGePoint2d{1, 1}},
                                                   {280, 0},
                                                   {281, 0}}});
}

Gcad::ErrorStatus GcDbRasterImageDef::setSourceFileName(std::string_view path) {
    return change([&](Object& definition) { putGroup(definition, kDefinition, {1, std::string(path)}); });
}

Gcad::ErrorStatus GcDbRasterImageDef::load() {
    Pixels pixels;
    try {
        pixels = pixelsOf(support::readFile(textOf(read(), 1)));
    } catch (const support::OSError&) {
        return Gcad::eNotFound;
    }
    if (pixels.wide == 0 || pixels.high == 0) return Gcad::eBadValue;
    return change([&](Object& definition) {
        putGroup(definition, kDefinition, {10, GcGePoint2d{double(pixels.wide), double(pixels.high)}});
        putGroup(definition, kDefinition, {280, 1});
    });
}

bool GcDbRasterImageDef::isLoaded() const { return wholeOf(read(), 280) != 0; }

GcDbObjectId GcDbRasterImageDef::imageDictionary(GcDbDatabase*) { return idOf(*store().dictionary("ACAD_IMAGE_DICT")); }

// Shown, also when it is turned: without the second of the two flags other programs hide it then.
Open<GcDbRasterImage> GcDbRasterImage::make() {
    return makeNew<GcDbRasterImage>(newEntity("IMAGE", {{100, std::string(kImage)},
                                                        {90, 0},
                                                        {10, GcGePoint3d{}},
                                                        {11, GcGePoint3d{1, 0, 0}},
                                                        {12, GcGePoint3d{0, 1, 0}},
                                                        {13, GcGePoint2d{1, 1}},
                                                        {340, "0"},
                                                        {70, 3},
                                                        {280, 0},
                                                        {281, 50},
                                                        {282, 50},
                                                        {283, 0}}));
}

Gcad::ErrorStatus GcDbRasterImage::setImageDefId(GcDbObjectId id) {
    auto* definition = living(id, "IMAGEDEF");
    if (!definition) return Gcad::eNotFound;
    return change([&](Object& image) {
        putGroup(image, kImage, {340, handleText(id.handle)});
        putGroup(image, kImage, {13, findGroup(*definition, 10)->value});
    });
}

// The file holds the edges of a single pixel.
Gcad::ErrorStatus GcDbRasterImage::setOrientation(GcGePoint3d origin, GcGeVector3d u, GcGeVector3d v) {
    const auto pixels = pointOf(read(), 13);
    const GcGePoint3d across{u.x / pixels.x, u.y / pixels.x, u.z / pixels.x};
    const GcGePoint3d up{v.x / pixels.y, v.y / pixels.y, v.z / pixels.y};
    if (!finite(origin) || !finite(across) || !finite(up)) return Gcad::eBadValue;
    return change([&](Object& image) {
        for (auto& [code, point] : {std::pair(10, origin), std::pair(11, across), std::pair(12, up)})
            putGroup(image, kImage, {code, point});
    });
}

Gcad::ErrorStatus GcDbRasterImage::setDisplayOpt(ImageDisplayOpt option, bool on) {
    if (auto status = fault("setDisplayOpt"); status != Gcad::eOk) return status;
    const auto flag = static_cast<std::int64_t>(option), all = wholeOf(read(), 70, 0, kImage);
    return change([&](Object& image) { putGroup(image, kImage, {70, on ? all | flag : all & ~flag}); });
}

Gcad::ErrorStatus GcDbRasterImage::setImageTransparency(bool on) {
    if (auto status = fault("setImageTransparency"); status != Gcad::eOk) return status;
    return setDisplayOpt(kTransparent, on);
}

}  // namespace host
