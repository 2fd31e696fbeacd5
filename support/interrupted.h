#pragma once

#include <csignal>

namespace support {

// Ctrl-C was pressed while a command ran: whoever waits for a server gives up, and the next question is cancelled.
extern volatile std::sig_atomic_t interrupted;

}  // namespace support
