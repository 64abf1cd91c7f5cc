/*
 * Tests that a command runs its action only while its condition allows it and its owner lives.
 * Execute checks both itself, so a caller that doesn't ask CanExecute first still can't run a
 * refused command.
 */
#include "veltramond/ui/input/delegate_command.h"

#include "veltramond/ui/input/key_binding.h"

#include <gtest/gtest.h>

namespace veltramond::ui {
namespace {

TEST(DelegateCommand, RunsOnlyWhatCanBeExecuted) {
    std::vector<int> runs;
    bool isAllowed = false;
    auto add = [&](const base::Value& parameter) { runs.push_back(parameter.As<int32_t>()); };
    DelegateCommand(add).Execute(1);
    DelegateCommand guarded(add, [&](auto&) { return isAllowed; });
    guarded.Execute(2);
    EXPECT_FALSE(guarded.CanExecute());
    isAllowed = true;
    guarded.Execute(3);
    EXPECT_EQ(runs, (std::vector{1, 3}));
    // The condition is true by now, so the text reaches add, where As throws and Execute lets the
    // exception through.
    EXPECT_THROW(guarded.Execute(u"four"), base::InvalidCastException);
    EXPECT_THROW(DelegateCommand(nullptr), base::ArgumentNullException);
    EXPECT_THROW(KeyBinding(nullptr, platform::VirtualKey::A, platform::VirtualKeyModifiers::None),
                 base::ArgumentNullException);
}

TEST(DelegateCommand, CannotBeExecutedOnceItsOwnerIsGone) {
    class Owner : public base::Object {
    public:
        int runs = 0;
    };
    auto owner = base::Make<Owner>();
    auto command = base::Make<DelegateCommand>(owner, [&runs = owner->runs](auto&) { ++runs; });
    command->Execute();
    EXPECT_EQ(owner->runs, 1);
    // The command doesn't keep its owner alive. The last Execute must not run the action, which
    // holds a reference into the destroyed owner.
    owner.reset();
    EXPECT_FALSE(command->CanExecute());
    command->Execute();
}

}  // namespace
}  // namespace veltramond::ui
