#include "host/file.h"

#include <algorithm>
#include <cmath>

#include "host/classes/opening.h"
#include "host/commandline/selection.h"
#include "host/drawing/extents.h"
#include "host/dxf/build.h"
#include "host/dxf/encoding.h"
#include "host/dxf/write.h"
#include "support/error.h"
#include "support/file.h"
#include "support/text.h"

namespace host {

namespace {

constexpr std::size_t kLargestFile = 2'000'000'000;  // that is opened; it takes some five times the memory

// Other programs begin with the view that the file names, which would else be an empty corner far from a plan.
void noteView(Store& drawing) {
    const bool inModel = drawing.currentSpace() == drawing.modelSpace();
    auto all = extents(drawing, *drawing.find(drawing.modelSpace())).value_or(GcDbExtents());
    if (!finite(all.minPoint()) || !finite(all.maxPoint())) all = {};
    auto variables = drawing.variables();
    std::erase_if(variables, [](auto& variable) { return variable.first == "$EXTMIN" || variable.first == "$EXTMAX"; });
    variables.push_back({"$EXTMIN", {{10, all.minPoint()}}});
    variables.push_back({"$EXTMAX", {{10, all.maxPoint()}}});
    drawing.setVariables(std::move(variables));

    auto* viewport = drawing.named("VPORT", "*Active");
    const auto low = inModel ? view().minPoint() : all.minPoint(), high = inModel ? view().maxPoint() : all.maxPoint();
    if (!viewport || low.x > high.x) return;
    const double aspect = std::max(0.1, realOf(*viewport, 41, 1));
    const double height = 1.05 * std::max({high.y - low.y, (high.x - low.x) / aspect, 1.0});
    if (!std::isfinite(height)) return;
    for (auto& group : std::vector<resbuf>{{12, GcGePoint2d{(low.x + high.x) / 2, (low.y + high.y) / 2}},
                                           {16, GcGePoint3d{0, 0, 1}},  // from above
                                           {17, GcGePoint3d{}},
                                           {40, height},
                                           {51, 0.0}})
        putGroup(*viewport, "AcDbViewportTableRecord", group);
}

}  // namespace

void newDrawing() { replaceStore(dxf::emptyStore()); }

bool unsavedChanges() { return store().modified; }

std::filesystem::path withEnding(std::filesystem::path path) {
    if (!support::sameIgnoringCase(path.extension().string(), ".dxf")) path += ".dxf";
    return path;
}

std::filesystem::path findDrawing(const std::filesystem::path& typed) {
    std::error_code ignored;  // whoever may not look there is told when the file is opened
    return exists(withEnding(typed), ignored) ? withEnding(typed) : typed;
}

std::vector<std::string> openDrawing(const std::filesystem::path& path) {
    store();  // there must be a program that opens it
    const auto stamp = stampOf(path);
    const auto text = dxf::decoded(support::readFile(path, kLargestFile));
    auto [drawing, remarks] = dxf::build(dxf::read(text));
    drawing->file = std::filesystem::absolute(path).lexically_normal();
    drawing->fileStamp = stamp;
    replaceStore(std::move(drawing));
    return remarks;
}

bool changedByOthers() {
    const auto now = stampOf(store().file);
    return now != FileStamp() && now != store().fileStamp;
}

std::vector<std::string> saveDrawing(const std::filesystem::path& path) {
    auto& drawing = store();
    std::error_code missing, ignored;
    const auto linked = std::filesystem::canonical(path, missing);  // a link stays, and what it leads to is replaced
    // The network drive may be gone; in place of the link the drawing would look as if it were saved there.
    if (missing && is_symlink(path, ignored))
        throw support::OSError(missing.message() + ": " + read_symlink(path).string());
    noteView(drawing);
    const auto file = dxf::write(drawing);
    support::replaceFile(missing ? path : linked, file);
    drawing.file = std::filesystem::absolute(path).lexically_normal();
    drawing.fileStamp = stampOf(path);
    drawing.markSaved();
    if (file.size() <= kLargestFile) return {};
    return {"The file is so large that it cannot be opened here again; other programs may open it"};
}

}  // namespace host
