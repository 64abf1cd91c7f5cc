/*
 * Starts real programs to check how arguments, input, output and exit code pass between them and
 * the caller.
 */
#include "veltramond/base/process.h"

#include <gtest/gtest.h>

namespace veltramond::base {
namespace {

TEST(Processes, TakeTheirInputAndAnswer) {
    // The shell takes "name" as $0 and a 'b' as $1, so the quotes and the space must arrive
    // untouched.
    auto process = Process::Start({"sh", "-c", "read line; echo \"$1 $line\"; exit 3", "name", "a 'b'"}, "c\n", true);
    ASSERT_TRUE(process);
    EXPECT_EQ(process->ReadOutput(), "a 'b' c\n");
    EXPECT_EQ(process->Wait(), 3);
    EXPECT_TRUE(process->HasEnded());
}

TEST(Processes, AreNoneWithoutAProgram) {
    EXPECT_FALSE(Process::Start({"no-such-program"}));
    EXPECT_FALSE(HasProgram("no-such-program"));
    EXPECT_TRUE(HasProgram("sh"));
}

}  // namespace
}  // namespace veltramond::base
