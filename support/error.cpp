#include "support/error.h"

#include <new>
#include <system_error>

namespace support {

std::string kindOf(const std::exception& error) {
    if (auto* own = dynamic_cast<const Error*>(&error)) return own->kind();
    if (dynamic_cast<const std::bad_alloc*>(&error)) return "MemoryError";
    if (dynamic_cast<const std::system_error*>(&error)) return "OSError";
    if (dynamic_cast<const std::invalid_argument*>(&error)) return "ValueError";
    if (dynamic_cast<const std::out_of_range*>(&error)) return "IndexError";
    return "RuntimeError";
}

}  // namespace support
