#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace support {

// What a module's built-in self-test records: the counts, and a line for each failed check.
struct SelfTest {
    int passed = 0, failed = 0;
    std::vector<std::string> log = {};

    bool check(bool holds, std::string_view what, std::string_view failure = "FAIL: ") {
        ++(holds ? passed : failed);
        if (!holds) log.push_back(std::string(failure).append(what));
        return holds;
    }
    void settled(int checks) { passed += checks; }  // what the compiler has already proved
};

}  // namespace support
