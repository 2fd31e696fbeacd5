#include "picture.h"

#include <fstream>
#include <string>
#include <string_view>

#include "host/geometry.h"
#include "support/bytes.h"
#include "support/error.h"
#include "support/file.h"
#include "support/number.h"
#include "support/text.h"

namespace orve_wms_impl {

using support::numberAt;

namespace {

std::string extensionOf(const std::filesystem::path& path) { return support::lower(path.extension().string()); }

std::string_view world_ext_for(const std::filesystem::path& raster) {
    const auto extension = extensionOf(raster);
    if (extension == ".png") return ".pgw";
    if (extension == ".jpg" || extension == ".jpeg") return ".jgw";
    return extension == ".tif" ? ".tfw" : ".wld";
}

// A PNG counts pixels per metre, in a piece that stands before the pixels.
std::optional<double> dpiOfPng(std::string_view file) {
    for (std::size_t at = 8; at + 12 <= file.size(); at += 12 + numberAt(file, at, 4)) {
        const auto piece = file.substr(at + 4, 4);
        if (piece == "IDAT" || piece == "IEND") break;
        if (piece != "pHYs") continue;
        const auto perMetre = static_cast<double>(numberAt(file, at + 8, 4));
        return perMetre > 0 && numberAt(file, at + 16, 1) == 1 ? std::optional(perMetre * 0.0254) : std::nullopt;
    }
    return {};
}

std::optional<double> dpiOfJpeg(std::string_view file) {
    const auto at = file.find(std::string_view("JFIF\0", 5));
    if (at == file.npos) return {};
    const auto unit = numberAt(file, at + 7, 1);
    const auto density = static_cast<double>(numberAt(file, at + 8, 2));
    if (density == 0 || unit < 1 || unit > 2) return {};
    return density * (unit == 1 ? 1 : 2.54);  // per inch or per centimetre
}

}  // namespace

// Six numbers: a step to the next column, then to the next row, each as x and y; then the centre of the first pixel,
// which is the upper left one.
std::filesystem::path zapisz_world_file(const std::filesystem::path& raster, const orve_raster_core::Placement& geo,
                                        int px) {
    if (px <= 0) throw support::ZeroDivisionError("a picture without pixels");
    const auto column = geo.u * (1.0 / px), row = geo.v * (-1.0 / px);
    const auto first = geo.origin + geo.v + (column + row) * 0.5;
    std::string lines;
    for (const double value : {column.x, column.y, row.x, row.y, first.x, first.y})
        lines += support::fixed(value + 0.0, 10) + "\n";  // never "-0"
    auto path = raster;
    path.replace_extension(world_ext_for(raster));
    support::replaceFile(path, lines);
    return path;
}

std::optional<double> dpi_obrazu(const std::filesystem::path& path) {
    std::string head(65536, '\0');
    std::ifstream file(path, std::ios::binary);
    file.read(head.data(), static_cast<std::streamsize>(head.size()));
    head.resize(static_cast<std::size_t>(file.gcount()));
    const auto extension = extensionOf(path);
    if (extension == ".png" && head.starts_with("\x89PNG\r\n\x1a\n")) return dpiOfPng(head);
    if (extension == ".jpg" || extension == ".jpeg") return dpiOfJpeg(head);
    return {};
}

}  // namespace orve_wms_impl
