#pragma once

#include <gtest/gtest.h>

#include <cstdlib>

#include "host/database.h"
#include "host/testing.h"
#include "support/file.h"

namespace host::test {

// For tests of what works on a drawing: a new one for each test, with settings, logs and a home folder of its own.
//     using Slopes = host::test::Drawing;
//     TEST_F(Slopes, ...)
struct Drawing : testing::Test {
    support::TemporaryFolder home;

    Drawing() {
        setenv("ORVE_HOME", home.path().c_str(), 1);
        setenv("HOME", home.path().c_str(), 1);
        reset();
    }
    ~Drawing() override { reset(); }
    void TearDown() override { EXPECT_EQ(openObjects(), 0); }

    static GcDbObjectId draw(Open<GcDbEntity> entity) {  // into the current space
        const auto drawn = gcdbWorkingDatabase()->getCurrentSpace(GcDb::kForWrite)->appendGcDbEntity(*entity);
        EXPECT_TRUE(drawn);
        return drawn.value;
    }
    static void lock(std::string_view layer, bool locked = true) {
        const auto layers = gcdbWorkingDatabase()->getLayerTable(GcDb::kForRead);
        EXPECT_EQ(layers.value->getAt(layer, GcDb::kForWrite)->setIsLocked(locked), Gcad::eOk);
    }
};

// Runs each test on objects that are handed out as new ones, and again as if they came from a file:
//     struct Lengths : host::test::AnyDrawing {};
//     INSTANTIATE_TEST_SUITE_P(NewAndOpened, Lengths, testing::Bool());
//     TEST_P(Lengths, ...)
struct AnyDrawing : Drawing, testing::WithParamInterface<bool> {
    AnyDrawing() { treatAsOpened(GetParam()); }
};

}  // namespace host::test
