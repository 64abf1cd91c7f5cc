/*
 * Counts how often the condition runs, to show that the macro evaluates it once where
 * ChecksInvariants holds and not at all where it doesn't.
 */
#include "veltramond/base/invariant.h"

#include <gtest/gtest.h>

namespace veltramond::base {
namespace {

TEST(Invariants, EndTheProgramOnlyWhereTheyAreChecked) {
    int calls = 0;
    auto holds = [&calls](bool value) { return ++calls, value; };
    INVARIANT(holds(true));
    EXPECT_EQ(calls, ChecksInvariants ? 1 : 0);
    if constexpr (ChecksInvariants) {
        // The expected message is a regular expression, hence the escaped parentheses.
        EXPECT_DEATH(INVARIANT(holds(1 > 2)), "invariant_test.cpp:[0-9]+: broken invariant: holds\\(1 > 2\\)");
    } else {
        INVARIANT(holds(false));
        EXPECT_EQ(calls, 0);
    }
}

}  // namespace
}  // namespace veltramond::base
