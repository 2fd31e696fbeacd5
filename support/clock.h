#pragma once

#include <chrono>
#include <optional>
#include <string>

// The time as commands, logs and file names show it. Tests hold the clock still.
namespace support {

std::chrono::system_clock::time_point now();
std::string localTime(const char* form);  // as strftime: "%Y-%m-%d %H:%M:%S"
void wait(std::chrono::milliseconds);     // not at all while the clock is held still
void holdClock(std::optional<std::chrono::system_clock::time_point>);

}  // namespace support
