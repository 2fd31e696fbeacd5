#pragma once

#include <memory>
#include <string>
#include <vector>

#include "host/drawing/store.h"
#include "host/dxf/read.h"

namespace host::dxf {

// Makes a drawing of what a file holds, puts right what would be wrong in it, and adds what every drawing has.
struct Built {
    std::unique_ptr<Store> drawing;
    std::vector<std::string> remarks;  // what was left out or repaired, one sentence each
};
Built build(Content file);

std::unique_ptr<Store> emptyStore();  // what a new drawing holds

}  // namespace host::dxf
