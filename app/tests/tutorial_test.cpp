#include "app/ui/tutorials/tutorial.h"

#include "app/tests/running_program.h"
#include "platform/elements/visual_tree_helper.h"

namespace veltramond::app {
namespace {

class TutorialTest : public ProgramTest {
protected:
    base::Ref<Tutorial> Introduction() {
        return platform::VisualTreeHelper::FindDescendant<Tutorial>(*program->Window().Content());
    }
};

TEST_F(TutorialTest, GoesWithTheFirstKeyWhichIsNotLost) {
    Start({Write("a.txt", "")});
    ASSERT_TRUE(RunUntilShown(u"a.txt"));
    ASSERT_TRUE(RunUntil([&] { return Introduction() != nullptr; }));
    platform::KeyInput key;
    key.key = platform::VirtualKey::X;
    key.text = u"x";
    key.isDown = true;
    program->Window().View().Post(key);
    EXPECT_TRUE(RunUntil([&] { return Text() == u"x"; }));
    EXPECT_EQ(Introduction(), nullptr);
    Close();

    Start();
    ASSERT_TRUE(RunUntilShown(u"a.txt"));
    RunFor(std::chrono::milliseconds(50));
    EXPECT_EQ(Introduction(), nullptr);
}

}  // namespace
}  // namespace veltramond::app
