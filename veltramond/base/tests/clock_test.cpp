/*
 * Checks that a reference from Clock::Current can still be read after the ManualClock that existed
 * when it was taken.
 */
#include "veltramond/base/clock.h"

#include <gtest/gtest.h>
#include <memory>

using namespace veltramond::base;

namespace {

TEST(Clock, StaysReadableWhenAManualOneEnds) {
    auto manual = std::make_unique<ManualClock>(Clock::Wall());
    const Clock& keptByWorker = Clock::Current();
    EXPECT_EQ(keptByWorker.UtcNow(), Clock::Wall());
    manual.reset();
    EXPECT_GT(keptByWorker.UtcNow(), Clock::Wall());
}

}  // namespace
