#pragma once

#include "host/drawing/groups.h"

// Bring objects of old and handwritten files to the present form.
namespace host::dxf {

// Some programs write the x of all points before the first y. Puts them together; answers whether no point lacks one.
bool gatherPoints(Object& entity);

void modernizeEntity(Object&);  // class markers, light polylines and so on
void modernizeRecord(Object&);

}  // namespace host::dxf
