#pragma once

#include <cstddef>
#include <string>

// Memory that was never used comes page by page, which for large amounts takes longer than filling it. These get it in
// large pages. They are for tens of megabytes; small amounts change nothing.
namespace support {

void reserveLarge(std::string&, std::size_t size);  // as reserve()
void prepareHeap(std::size_t bytes);                // for so much in many small pieces, which are made next

}  // namespace support
