#pragma once

#include <string_view>

#include "host/entities.h"

namespace host {

class GcDbDatabase;

class GcDbRasterImageDef : public GcDbObject {
public:
    static constexpr std::string_view kClass = "GcDbRasterImageDef";
    static Open<GcDbRasterImageDef> make();
    Gcad::ErrorStatus setSourceFileName(std::string_view path);
    Gcad::ErrorStatus load();  // reads the size from a PNG, JPEG or TIFF; anything else is refused
    bool isLoaded() const;
    static GcDbObjectId imageDictionary(GcDbDatabase*);  // made when the drawing has none
};

class GcDbRasterImage : public GcDbEntity {  // appended first, described afterwards
public:
    static constexpr std::string_view kClass = "GcDbRasterImage";
    static Open<GcDbRasterImage> make();
    enum class ImageDisplayOpt { kShow = 1, kTransparent = 8 };
    using enum ImageDisplayOpt;
    Gcad::ErrorStatus setImageDefId(GcDbObjectId);
    // The lower left corner, and the whole bottom and left edge from there.
    Gcad::ErrorStatus setOrientation(GcGePoint3d origin, GcGeVector3d u, GcGeVector3d v);
    Gcad::ErrorStatus setDisplayOpt(ImageDisplayOpt, bool);
    Gcad::ErrorStatus setImageTransparency(bool);
};

}  // namespace host
