#include "orve_downcast_core.h"

#include <gtest/gtest.h>

#include "host/testing.h"

namespace orve_downcast_core {
namespace {

TEST(Gate, IsOpenOnlyOnABuildThatIsKnownToBeSafe) {
    for (const std::optional<int> build : {260627, 260813, 260827, 270101}) {
        host::test::setBuild(build);
        EXPECT_EQ(build_num(), build);
        EXPECT_EQ(cast_safe(), build >= 260827) << *build;
    }
    host::test::setBuild({});
    EXPECT_EQ(build_num(), std::nullopt);
    EXPECT_FALSE(cast_safe());
}

}  // namespace
}  // namespace orve_downcast_core
