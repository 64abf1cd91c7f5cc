/*
 * Starts the program with its window and checks that the introduction goes away at a key, that a
 * typed letter still reaches the text, and that a later start doesn't show it again.
 */
#include "app/ui/tutorials/tutorial.h"

#include "app/tests/running_program.h"
#include "veltramond/platform/elements/visual_tree_helper.h"

namespace veltramond::app {
namespace {

class TutorialTest : public ProgramTest {
protected:
    base::Ref<Tutorial> Introduction() {
        // Searched anew at each call; null means that it isn't shown.
        return platform::VisualTreeHelper::GetDescendant<Tutorial>(*program->Window().Content());
    }
};

TEST_F(TutorialTest, GoesWithTheFirstKeyWhichIsNotLost) {
    auto path = Write("a.txt", "");
    for (auto [key, text] : {std::pair(platform::VirtualKey::Space, u" "), {platform::VirtualKey::X, u"x"}}) {
        Start({path});
        // The round before may have set this already.
        program->Application().UsageData()->SetHasViewedIntroTutorial(false);
        ASSERT_TRUE(RunUntilShown(u"a.txt"));
        ASSERT_TRUE(RunUntil([&] { return Introduction() != nullptr; }));
        program->Window().View().Post(platform::KeyInput{.key = key, .text = text});
        ASSERT_TRUE(RunUntil([&] { return Introduction() == nullptr; }));
        // The blank just closes the introduction, while the letter is typed as well.
        EXPECT_EQ(Text(), key == platform::VirtualKey::X ? u"x" : u"");
    }
    Close();

    Start();
    ASSERT_TRUE(RunUntilShown(u"a.txt"));
    // Gives an introduction that comes late the time to appear.
    RunFor(std::chrono::milliseconds(50));
    EXPECT_EQ(Introduction(), nullptr);
}

}  // namespace
}  // namespace veltramond::app
