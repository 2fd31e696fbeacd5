#include "support/selftest.h"

#include <gtest/gtest.h>

namespace {

// Whoever runs the self-tests of all modules goes by the status alone.
TEST(SelfTest, ThatFailsSaysSoInEveryForm) {
    support::SelfTest test;
    test.check(true, "one");
    test.check(false, "two", "3");
    testing::internal::CaptureStdout();
    EXPECT_EQ(test.printLog(), 1);
    EXPECT_EQ(test.printTotal(), 1);
    EXPECT_EQ(test.printSummary("m"), 1);
    EXPECT_EQ(test.printVerdict("m"), 1);
    EXPECT_EQ(test.printCounts("m"), 1);
    EXPECT_EQ(testing::internal::GetCapturedStdout(),
              "FAIL: two  -> 3\n"
              "FAIL: two  -> 3\n\n1/2 OK\n"
              "FAIL: two  -> 3\nm selftest: 1 OK / 1 FAIL\n"
              "m selftest: FAIL\nFAIL: two  -> 3\n"
              "m self-test: 1/2 OK  [FAIL: two  -> 3]\n");
}

}  // namespace
