#pragma once

#include <string>

#include "host/drawing/store.h"

namespace host::dxf {

std::string write(Store&);  // the drawing as the text of a file

}  // namespace host::dxf
