#pragma once

#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "host/entities.h"
#include "host/values.h"

namespace host {

// Prints one finished text as it is: "%" is an ordinary character, and no line break is added.
void gcutPrintf(std::string_view text);

// Prompts answer RTNORM with a value, RTNONE for Enter alone (a text prompt: RTNORM with an empty text), RTCANCEL for
// Escape. When the typed input has run out they answer as after Escape, for ever. Points are world points.
Answer<std::string> gcedGetString(bool blanksAllowed, std::string_view prompt);
Answer<GcGePoint3d> gcedGetPoint(std::string_view prompt, std::optional<GcGePoint3d> base = {});
Answer<GcGePoint3d> gcedGetCorner(GcGePoint3d base, std::string_view prompt);

// One of the words, separated by single blanks, spelled as listed. Typed may be the whole word, the capitals of one
// ("PR" for "PRomille") or the beginning of just one; what fits none or several is asked again.
Answer<std::string> gcedGetKword(std::string_view words, std::string_view prompt);

// A file chosen in a dialog; `extensions` as in "xlsx;csv;txt", `these` and `all` name the kinds of files to choose
// from. Throws HostError when there is no dialog.
Answer<std::string> gcedGetFileD(std::string_view title, std::string_view extensions, std::string_view these = {},
                                 std::string_view all = {});

Answer<gds_name> gcedEntSel(std::string_view prompt);  // one entity; RTFAIL when the pick hits nothing

// "": the user selects; Escape or nothing selected is not RTNORM. "_X": every entity of model space and all layouts.
Answer<std::vector<gds_name>> gcedSSGet(std::string_view mode = "");
int gcedSSSetFirst(std::span<const gds_name>);  // makes the living ones the pick-first selection; how many there are
AdsStatus gcedRedraw(gds_name, int mode);       // 3: highlight on; 4: off

// A preview that follows the pointer while the user picks a point.
class GcEdJig {
public:
    enum DragStatus { kNormal, kNoChange, kCancel, kNull };  // kCancel: Escape; kNull: Enter
    GcEdJig() = default;
    GcEdJig(const GcEdJig&) = delete;
    GcEdJig& operator=(const GcEdJig&) = delete;
    virtual ~GcEdJig() = default;
    DragStatus drag();

protected:
    virtual DragStatus sampler() = 0;  // takes a point through acquirePoint
    virtual bool update() = 0;         // renews the preview
    virtual GcDbEntity* entity() = 0;  // asked for anew each time, never kept
    DragStatus acquirePoint(GcGePoint3d& point, const GcGePoint3d& base);
    void setDispPrompt(std::string_view);

private:
    std::string prompt_;
};

}  // namespace host
