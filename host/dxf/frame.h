#pragma once

#include "host/dxf/read.h"
#include "host/dxf/repair.h"

namespace host::dxf {

// What every drawing holds comes from one file, frame.dxf, as far as the drawing has it not already. Variables go into
// the drawing; classes and blocks are added to the file that it is made of.
void addFrame(Store&, Repair&, Content& file);

}  // namespace host::dxf
