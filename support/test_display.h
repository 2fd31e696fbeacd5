#pragma once

#include <gtest/gtest.h>

#include <array>
#include <cstdio>
#include <cstdlib>
#include <string>

#include "support/window.h"

namespace support {

// The display at hand, or a private one that ends with the program. False when there can be none.
inline bool displayForTests() {
    if (const char* display = std::getenv("DISPLAY"); display && *display) return true;
    static auto* server =
        popen("exec setpriv --pdeathsig TERM Xvfb -displayfd 1 -screen 0 1280x800x24 2>/dev/null", "r");
    std::array<char, 16> number{};
    if (!server || !std::fgets(number.data(), number.size(), server)) return false;
    return setenv("DISPLAY", (":" + std::to_string(std::atoi(number.data()))).c_str(), 1) == 0;
}

// For tests that open windows: using SlopeWindow = support::WindowTest; TEST_F(SlopeWindow, ...)
class WindowTest : public testing::Test {
protected:
    void SetUp() override {
        if (!displayForTests()) GTEST_SKIP() << "no display, and Xvfb is not installed";
        Window::enable(true);
    }
    void TearDown() override {
        Window::enable(false);
        Window::whenShown({});
    }
};

}  // namespace support
