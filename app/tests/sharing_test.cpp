/*
 * Runs the share command twice on one open file, first with nothing selected and then with a
 * selection, and compares both what the dialog says and what reaches the clipboard.
 */
#include "app/tests/running_program.h"
#include "veltramond/editor/view/selection/editor_view_selection.h"
#include "veltramond/platform/native/clipboard.h"

namespace veltramond::app {
namespace {

class SharingDocuments : public ProgramTest {
protected:
    /// Takes what the dialog suggests, which is the clipboard.
    std::u16string Share() {
        Do(program->Page().ViewModel().ShareCommand);
        if (!RunUntil([&] { return Dialog() != nullptr; })) return u"no dialog";
        auto description = Dialog()->Content();
        Press(platform::VirtualKey::Enter);
        RunUntil([&] { return !Dialog(); });
        // What is compared stands behind the first line break. Without one, find gives npos, and
        // npos + 1 wraps to 0, so the whole description comes back.
        return description.substr(description.find(u'\n') + 1);
    }
    bool HasCopied(std::u16string_view text) {
        return RunUntil([&] { return Copied() == text; });
    }
    std::u16string Copied() {
        platform::ViewContext::Scope scope(program->Window().View());
        auto content = platform::Clipboard::GetContent();
        return content ? content->GetTextAsync().Wait() : u"";
    }
};

TEST_F(SharingDocuments, HandsOnWhatIsSelectedOrAll) {
    Start({Write("notes.txt", "one\ntwo\n")});
    ASSERT_TRUE(RunUntilShown(u"notes.txt"));
    EXPECT_EQ(Share(), u"Complete document text (8 chars).");
    EXPECT_TRUE(HasCopied(u"one\ntwo\n"));
    {
        platform::ViewContext::Scope scope(program->Window().View());
        program->Page().Editor().ActiveView()->Selection().SelectRange({{0, 0}, {0, 3}});
    }
    EXPECT_EQ(Share(), u"Currently-selected text (3 chars).");
    EXPECT_TRUE(HasCopied(u"one"));
}

}  // namespace
}  // namespace veltramond::app
