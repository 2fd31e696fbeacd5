#include "support/selftest.h"

#include <iostream>

#include "support/text.h"

namespace support {

int SelfTest::printLog() const {
    for (const auto& line : log) std::cout << line << '\n';
    return failed ? 1 : 0;
}

int SelfTest::printTotal() const {
    const int status = printLog();
    std::cout << '\n' << passed << '/' << passed + failed << " OK\n";
    return status;
}

int SelfTest::printSummary(std::string_view module) const {
    const int status = printLog();
    std::cout << module << " selftest: " << passed << " OK / " << failed << " FAIL\n";
    return status;
}

int SelfTest::printVerdict(std::string_view module) const {
    std::cout << module << " selftest: " << (failed ? "FAIL" : "PASS") << '\n';
    return printLog();
}

int SelfTest::printCounts(std::string_view module) const {
    std::cout << module << " self-test: " << passed << '/' << passed + failed << " OK";
    if (!log.empty()) std::cout << "  [" << join(log, "; ") << ']';
    std::cout << '\n';
    return failed ? 1 : 0;
}

}  // namespace support
