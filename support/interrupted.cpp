#include "support/interrupted.h"

namespace support {

volatile std::sig_atomic_t interrupted = 0;

}  // namespace support
