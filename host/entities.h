#pragma once

#include <string>
#include <string_view>

#include "host/object.h"

namespace host {

struct Curve;  // for the host itself; see drawing/curves.h

// Points are in world coordinates, angles at this border in radians. A new entity lies on the current layer, with
// colour, linetype and lineweight by layer.
class GcDbEntity : public GcDbObject {
public:
    static constexpr std::string_view kClass = "GcDbEntity";
    std::string layer() const;
    Gcad::ErrorStatus setLayer(std::string_view name);  // an unknown layer is refused
    Gcad::ErrorStatus setColorIndex(int index);
    Gcad::ErrorStatus setLinetype(std::string_view name);
    Gcad::ErrorStatus setLinetypeScale(double scale);  // above zero
    Result<GcDbExtents> getGeomExtents() const;        // eNoExtents when there is nothing to measure
    GcDbObjectId blockId() const;                      // the space or block definition that it belongs to
};

// Parameters: a line from 0 to 1; polylines from 0 to the number of segments, vertices at whole numbers; arc, circle
// and ellipse by their angle; a spline by its knots. Lengths follow arc segments.
class GcDbCurve : public GcDbEntity {
public:
    static constexpr std::string_view kClass = "GcDbCurve";
    Result<double> getStartParam() const;
    Result<double> getEndParam() const;
    Result<double> getDistAtParam(double parameter) const;
    Result<double> getArea() const;  // only of a closed curve
    Result<GcGePoint3d> getPointAtParam(double parameter) const;
    Result<GcGePoint3d> getPointAtDist(double distance) const;   // the full length is valid, on closed curves too
    Result<GcGeVector3d> getFirstDeriv(double parameter) const;  // only its direction counts
    GcGePoint3d startPoint() const;
    GcGePoint3d endPoint() const;
    bool isClosed() const;

protected:
    const Curve& curve() const;  // valid until the object is changed or closed
};

class GcDbLine : public GcDbCurve {
public:
    static constexpr std::string_view kClass = "GcDbLine";
    static Open<GcDbLine> make(GcGePoint3d from, GcGePoint3d to);
};
class GcDbArc : public GcDbCurve {
public:
    static constexpr std::string_view kClass = "GcDbArc";
    static Open<GcDbArc> make(GcGePoint3d centre, double radius, double from, double to);  // counter-clockwise
};
class GcDbCircle : public GcDbCurve {
public:
    static constexpr std::string_view kClass = "GcDbCircle";
    static Open<GcDbCircle> make(GcGePoint3d centre, GcGeVector3d normal, double radius);
};
class GcDbPolyline : public GcDbCurve {
public:
    static constexpr std::string_view kClass = "GcDbPolyline";
    static Open<GcDbPolyline> make();
    // The present number of vertices as index appends.
    Gcad::ErrorStatus addVertexAt(int index, GcGePoint2d, double bulge = 0, double startWidth = 0, double endWidth = 0);
    Gcad::ErrorStatus setClosed(bool);
    int numVerts() const;  // a closed polyline does not repeat its first vertex
    Result<GcGePoint3d> getPointAt(int index) const;
};

// These come from files only.
class GcDbEllipse : public GcDbCurve {
public:
    static constexpr std::string_view kClass = "GcDbEllipse";
};
class GcDbSpline : public GcDbCurve {
public:
    static constexpr std::string_view kClass = "GcDbSpline";
};
class GcDbRegion : public GcDbEntity {
public:
    static constexpr std::string_view kClass = "GcDbRegion";
    Result<double> getArea() const;
};
class GcDbHatch : public GcDbEntity {
public:
    static constexpr std::string_view kClass = "GcDbHatch";
    Result<double> getArea() const;
};
class GcDbMPolygon : public GcDbEntity {
public:
    static constexpr std::string_view kClass = "GcDbMPolygon";
    Result<double> getArea() const;
};

class GcDbPoint : public GcDbEntity {
public:
    static constexpr std::string_view kClass = "GcDbPoint";
    static Open<GcDbPoint> make(GcGePoint3d);
    GcGePoint3d position() const;
};
class GcDbSolid : public GcDbEntity {  // a filled triangle
public:
    static constexpr std::string_view kClass = "GcDbSolid";
    static Open<GcDbSolid> make(GcGePoint3d, GcGePoint3d, GcGePoint3d);
};

// Stands with the left end of its baseline on its point. May be empty and hold any character.
class GcDbText : public GcDbEntity {
public:
    static constexpr std::string_view kClass = "GcDbText";
    static Open<GcDbText> make(GcGePoint3d, std::string_view text);
    Gcad::ErrorStatus setHeight(double);
    Gcad::ErrorStatus setRotation(double radians);
    Gcad::ErrorStatus setTextStyle(GcDbObjectId);
    std::string textString() const;
};
class GcDbAttributeDefinition : public GcDbText {
public:
    static constexpr std::string_view kClass = "GcDbAttributeDefinition";
};
class GcDbMText : public GcDbEntity {
public:
    static constexpr std::string_view kClass = "GcDbMText";
    Gcad::ErrorStatus setTextStyle(GcDbObjectId);
};

class GcDbBlockReference : public GcDbEntity {
public:
    static constexpr std::string_view kClass = "GcDbBlockReference";
    static Open<GcDbBlockReference> make(GcGePoint3d, GcDbObjectId block);
    Gcad::ErrorStatus setRotation(double radians);  // from the x axis that the normal defines
    Gcad::ErrorStatus setScaleFactors(const GcGeScale3d&);
    Gcad::ErrorStatus setNormal(GcGeVector3d);  // the position stays the same world point
    GcGePoint3d position() const;
};

// Tells which dynamic definition an anonymous variant came from.
class GcDbDynBlockReference {
public:
    explicit GcDbDynBlockReference(GcDbObjectId reference) : reference_(reference) {}
    bool isDynamicBlock() const;
    GcDbObjectId dynamicBlockTableRecord() const;

private:
    GcDbObjectId reference_;
};

}  // namespace host
