#pragma once

#include <compare>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <utility>

#include "host/geometry.h"
#include "support/error.h"

namespace host {

// The answer of a call that the drawing may refuse. A refusal is a status; what is thrown is a breakdown.
namespace Gcad {
enum class ErrorStatus {
    eOk,
    eOnLockedLayer,
    eDrawingLocked,
    eErased,
    eInUse,
    eReadOnly,
    eNotFound,
    eTaken,
    eBadValue,
    eWrongKind,
    eNoExtents,
    eFailed
};
using enum ErrorStatus;
}  // namespace Gcad
std::string statusText(Gcad::ErrorStatus);  // "eOnLockedLayer": for log lines
std::string reason(Gcad::ErrorStatus);      // "its layer is locked": for people

// The answer of the command line.
enum AdsStatus { RTNORM, RTNONE, RTCANCEL, RTFAIL };

// Something is missing or misused: the host is switched off, an object is used after it was closed.
class HostError : public support::Error {
public:
    explicit HostError(const std::string& text) : Error("HostError", text) {}
};

// A status and, only when that is eOk, a value. One name serves for both:
//     if (!layers) return layers.status;
//     layers->has(name);
template <class T> struct [[nodiscard]] Result {
    Gcad::ErrorStatus status = Gcad::eFailed;
    T value = {};

    Result() = default;
    Result(Gcad::ErrorStatus refusal) : status(refusal) {}
    Result(T given) : status(Gcad::eOk), value(std::move(given)) {}

    explicit operator bool() const { return status == Gcad::eOk; }
    T& operator*() & { return checked(); }
    const T& operator*() const& { return checked(); }
    T operator*() && { return std::move(checked()); }  // a loop may walk it: for (auto name : *gcedSSGet("_X"))
    decltype(auto) operator->() {
        if constexpr (requires { checked().operator->(); })
            return checked().operator->();
        else
            return &checked();
    }

private:
    T& checked() {
        std::as_const(*this).checked();
        return value;
    }
    const T& checked() const {
        if (status != Gcad::eOk) throw HostError("a refused call has no value: " + statusText(status));
        return value;
    }
};

// The same for what the user was asked: the value counts only with RTNORM.
template <class T> struct [[nodiscard]] Answer {
    AdsStatus status = RTFAIL;
    T value = {};

    explicit operator bool() const { return status == RTNORM; }
    T& operator*() & { return value; }
    const T& operator*() const& { return value; }
    T operator*() && { return std::move(value); }
    T* operator->() { return &value; }
};

// Whether there is a drawing and a command line. Tests switch them off, since the cores answer without them too.
bool hostPresent();

// What a module knows, or has told the user, for one run of the program: thisRun<Told>(). A test begins a new run.
std::uint32_t runNumber();
template <class State> State& thisRun() {
    static std::uint32_t run = runNumber();
    static State state;
    if (run != runNumber()) {
        run = runNumber();
        state = State();
    }
    return state;
}

namespace GcDb {
enum class OpenMode { kForRead, kForWrite };
using enum OpenMode;
enum class LineWeight : int {
    kLnWtDefault = -3,
    kLnWtByBlock = -2,
    kLnWtByLayer = -1,
    kLnWt000 = 0,
    kLnWt005 = 5,
    kLnWt009 = 9,
    kLnWt013 = 13,
    kLnWt015 = 15,
    kLnWt018 = 18,
    kLnWt020 = 20,
    kLnWt025 = 25,
    kLnWt030 = 30,
    kLnWt035 = 35,
    kLnWt040 = 40,
    kLnWt050 = 50,
    kLnWt053 = 53,
    kLnWt060 = 60,
    kLnWt070 = 70,
    kLnWt080 = 80,
    kLnWt090 = 90,
    kLnWt100 = 100,
    kLnWt106 = 106,
    kLnWt120 = 120,
    kLnWt140 = 140,
    kLnWt158 = 158,
    kLnWt200 = 200,
    kLnWt211 = 211
};
using enum LineWeight;
enum class CellAlignment { kMiddleCenter = 5, kMiddleRight = 6 };
using enum CellAlignment;
}  // namespace GcDb

// The lineweight of so many hundredths of a millimetre; a width that does not exist gives none, never a neighbour.
std::optional<GcDb::LineWeight> lineWeight(int hundredths);
std::optional<GcDb::LineWeight> lineWeightOf(double millimetres);  // rounded to hundredths; takes any number

inline constexpr std::string_view GCDB_MODEL_SPACE = "*Model_Space";
inline constexpr std::string_view GCDB_PAPER_SPACE = "*Paper_Space";

class GcDbBlockTableRecord;

// A box in world coordinates, empty until a point is added.
class GcDbExtents {
public:
    GcGePoint3d minPoint() const { return low_; }
    GcGePoint3d maxPoint() const { return high_; }
    void addPoint(const GcGePoint3d&);
    Gcad::ErrorStatus addBlockExt(const GcDbBlockTableRecord&);
    bool operator==(const GcDbExtents&) const = default;

private:
    GcGePoint3d low_{1e20, 1e20, 1e20}, high_{-1e20, -1e20, -1e20};
};

// Begins as "by layer" (256); 0 is "by block". Values outside their range change nothing.
class GcCmColor {
public:
    void setRGB(int red, int green, int blue);
    void setColorIndex(int index);
    bool isByColor() const { return trueColor_; }  // a true colour, not one of the indexed colours
    int red() const { return rgb_ >> 16; }
    int green() const { return rgb_ >> 8 & 255; }
    int blue() const { return rgb_ & 255; }
    int colorIndex() const { return index_; }
    bool operator==(const GcCmColor&) const = default;

private:
    bool trueColor_ = false;
    int rgb_ = 0, index_ = 256;
};

// Names of an object that can be kept for ever: after another drawing was opened, every call refuses them.
struct GcDbObjectId {
    std::uint32_t drawing = 0;
    std::uint64_t handle = 0;
    bool isNull() const { return handle == 0; }
    auto operator<=>(const GcDbObjectId&) const = default;
};
struct gds_name {
    std::uint32_t drawing = 0;
    std::uint64_t handle = 0;
    auto operator<=>(const gds_name&) const = default;
};

}  // namespace host
