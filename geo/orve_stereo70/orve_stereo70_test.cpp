#include <gtest/gtest.h>

extern "C" int orve_stereo70_selftest();

TEST(Stereo70, AgreesWithItsReferencePoints) {
    testing::internal::CaptureStdout();
    EXPECT_EQ(orve_stereo70_selftest(), 0);
    EXPECT_TRUE(testing::internal::GetCapturedStdout().ends_with("\n\n26/26 OK\n"));
}
