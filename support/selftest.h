#pragma once

#include <cstddef>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace support {

// What a module's built-in self-test records: the counts, and a line for each failed check.
struct SelfTest {
    int passed = 0, failed = 0;
    std::vector<std::string> log = {};
    std::string_view mark = "FAIL: ";  // begins the line of a failed check
    std::string_view passMark = {};    // begins that of a passed one; without it there is none

    // `found` is shown behind a failed check.
    bool check(bool holds, std::string_view what, std::string_view found = {}) {
        ++(holds ? passed : failed);
        if (!holds || !passMark.empty()) log.push_back(std::string(holds ? passMark : mark).append(what));
        if (!holds && !found.empty()) log.back().append("  -> ").append(found);
        return holds;
    }
    void settled(std::size_t checks) { passed += static_cast<int>(checks); }  // what the compiler has already proved

    // For a module that is run by itself: all print, and give the exit status.
    int printLog() const;                             // line by line
    int printTotal() const;                           // the log, an empty line, then "11/12 OK"
    int printSummary(std::string_view module) const;  // the log, then "MODULE selftest: 11 OK / 1 FAIL"
    int printVerdict(std::string_view module) const;  // "MODULE selftest: PASS" or "FAIL", then the log
    int printCounts(std::string_view module) const;   // "MODULE self-test: 11/12 OK  [the failure]"
};

// Puts back, at the end of the scope, what a self-test plays with.
template <class State> class Restored {
public:
    explicit Restored(State& state) : state_(state), before_(state) {}
    ~Restored() { state_ = std::move(before_); }
    Restored(const Restored&) = delete;
    Restored& operator=(const Restored&) = delete;

private:
    State& state_;
    State before_;
};

}  // namespace support
