#pragma once

#include <filesystem>
#include <random>

#include "support/file.h"
#include "support/zip.h"

namespace orve_uilayout_core {

// Writes a package of menus as the drawing program makes them. Each number gives another content, which is noise, since
// anything else would be packed to less than the size of a real one.
inline void makePackage(const std::filesystem::path& cuix, unsigned number) {
    std::mt19937 noise(number);
    std::string ribbon = "<Ribbon/>";
    while (ribbon.size() < 61440) ribbon += static_cast<char>(noise());
    support::replaceFile(
        cuix, support::ZipWriter().add("RibbonRoot.cui", ribbon).add("[Content_Types].xml", "<Types/>").finish());
}

}  // namespace orve_uilayout_core
