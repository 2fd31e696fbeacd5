#pragma once

#include <algorithm>
#include <array>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "host/entities.h"

// Objects of a drawing that came from a file are handed out as their base class. This module gives them their own class
// back, so that a command treats them like those that were drawn a moment ago.
namespace orve_downcast_core {

// Giving a class back could end older builds of the program, and the user's work with them. There, and where the build
// is unknown, objects from files are passed over: everything below answers nothing for them.
inline constexpr int CAST_SAFE_BUILD = 260827;   // the first build on which it is safe
inline constexpr int BUILD_PREMIEROWY = 260729;  // the build that was released first

std::optional<int> build_num();  // of the program that runs; nothing when it does not tell
bool cast_safe();
std::optional<int> build_z_vernum(std::string_view s);  // "R27.1 (BUILD 260827 - 64Bit)": 260827

// The result is a further view of the open object, good until that is closed:
//     for (auto& entity : space->entities())
//         if (auto point = as_klasa<GcDbPoint>(*entity)) use(point->position());
// An empty view gives nothing.

// Any object that is a T, or of a class derived from it.
template <class T> std::optional<T> as_klasa(const host::GcDbObject& obj) {
    if (obj.empty()) return {};
    if (auto typed = obj.typed<T>()) return typed;
    return cast_safe() ? obj.cast<T>() : std::nullopt;
}

// Only what is a T and nothing more: an attribute definition is derived from the text, but it is none.
template <class T> std::optional<T> as_dokladnie(const host::GcDbObject& ent) {
    return !ent.empty() && ent.isA() == T::kClass ? as_klasa<T>(ent) : std::nullopt;
}
inline auto as_text(const host::GcDbObject& ent) { return as_dokladnie<host::GcDbText>(ent); }
inline auto as_punkt(const host::GcDbObject& ent) { return as_dokladnie<host::GcDbPoint>(ent); }
inline auto as_blok(const host::GcDbObject& ent) { return as_dokladnie<host::GcDbBlockReference>(ent); }

// The following are for what the user picked: when the build is too old, they tell so, once.

std::optional<host::GcDbCurve> as_curve(const host::GcDbObject& ent);
// The same for an object of any kind; nothing when it is no curve.
std::optional<host::GcDbCurve> curveIn(const host::GcDbObject& ent);

// What can be measured or read as itself; of what came from a file, only these.
inline constexpr std::array KLASY_TYPOWANE = {
    host::GcDbLine::kClass,   host::GcDbPolyline::kClass, host::GcDbArc::kClass,     host::GcDbCircle::kClass,
    host::GcDbSpline::kClass, host::GcDbEllipse::kClass,  host::GcDbText::kClass,    host::GcDbMText::kClass,
    host::GcDbRegion::kClass, host::GcDbHatch::kClass,    host::GcDbMPolygon::kClass};
std::optional<host::GcDbEntity> as_typed(const host::GcDbObject& ent);
template <class T> std::optional<T> as_typed(const host::GcDbObject& ent) {
    static_assert(std::ranges::count(KLASY_TYPOWANE, T::kClass) == 1, "as_klasa and as_dokladnie take any class");
    const auto typed = as_typed(ent);
    return typed ? as_dokladnie<T>(*typed) : std::nullopt;
}

// A curve in numbers. Points are those of the plan.
struct Geometry {
    std::string typ;                  // "GcDbLine"
    double len = 0;                   // above zero, in space
    std::optional<double> area = {};  // of a closed curve
    bool closed = false;
    std::optional<host::GcGePoint2d> mid = {};  // halfway by parameter, not by length
    double kat = 0;                             // the direction there, in radians
    std::vector<host::GcGePoint2d> verts = {};  // of a GcDbPolyline
};
std::optional<Geometry> geom(const host::GcDbObject& ent);

// The shape of a curve: the corners of a GcDbPolyline, the ends of a line, 65 points along any other. There are at
// least two points. A closed polyline does not repeat its first one.
struct Outline {
    std::vector<host::GcGePoint2d> points;
    bool closed = false;
};
std::optional<Outline> obrys(const host::GcDbObject& ent);

std::optional<double> powierzchnia(const host::GcDbObject& ent);  // above zero; of hatches, too

}  // namespace orve_downcast_core
