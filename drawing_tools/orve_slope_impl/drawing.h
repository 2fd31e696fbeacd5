#pragma once

#include <optional>
#include <string_view>

#include "host/commandline.h"
#include "host/database.h"
#include "slope.h"

// What slopes have to do with the drawing.
namespace orve_slope_impl {

// Of any curve; nothing when it is none. `withHeights`: nor of an arrow, which covers the line that it shows, but lies
// on the ground.
std::optional<Ends> konce(host::gds_name en, bool withHeights = false);

// An arrow with the label along it, which one click selects as a whole. `h` is the height of the label, and all else
// grows with it. False: nothing was drawn.
bool rysuj(host::GcDbBlockTableRecord& space, const Slope&, double h, std::string_view etykieta);

// Lets the user pick the lower end of a slope, with an arrow that follows the pointer.
class ArrowPreview : public host::GcEdJig {
public:
    ArrowPreview(host::GcGePoint3d gora, double h);
    host::GcGePoint3d wynik() const { return low_; }

protected:
    DragStatus sampler() override;
    bool update() override;
    host::GcDbEntity* entity() override { return &*arrow_; }

private:
    host::Open<host::GcDbPolyline> nowa() const;

    host::GcGePoint3d high_;
    double h_;
    host::GcGePoint3d low_;
    host::Open<host::GcDbPolyline> arrow_;
};

}  // namespace orve_slope_impl
