#include "support/clock.h"

#include <array>
#include <ctime>
#include <thread>

namespace support {

namespace {
std::optional<std::chrono::system_clock::time_point> held;
}

std::chrono::system_clock::time_point now() { return held.value_or(std::chrono::system_clock::now()); }

std::string localTime(const char* form) {
    auto seconds = std::chrono::system_clock::to_time_t(now());
    std::tm parts = {};
    ::localtime_r(&seconds, &parts);
    std::array<char, 100> text;
    return {text.data(), std::strftime(text.data(), text.size(), form, &parts)};
}

void wait(std::chrono::milliseconds time) {
    if (!held) std::this_thread::sleep_for(time);
}

void holdClock(std::optional<std::chrono::system_clock::time_point> time) { held = time; }

}  // namespace support
