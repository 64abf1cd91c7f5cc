// What a program may do while it hears of a layout, or goes through what a view shows.
#include "veltramond/base/unicode.h"
#include "veltramond/editor/editing/editor_commands.h"
#include "veltramond/editor/tests/typing_fixture.h"

#include <gtest/gtest.h>
#include <utility>

namespace veltramond::editor {
namespace {

std::u16string Lines(int count) {
    std::u16string text;
    for (int i = 0; i < count; ++i) text += u"line\n";
    return text;
}

TEST(LayoutListeners, HearOfItOnceACommandIsDone) {
    TypingFixture editor(Lines(100), {300, 200});
    bool isDue = false;
    auto listening = editor.View().TextAreaLayout().Subscribe([&](auto&, auto&) {
        // Cleared before the edit, since the edit leads to another layout that would otherwise
        // come back here and insert again.
        if (!std::exchange(isDue, false)) return;
        editor.Document().InsertText(text::TextChangeTypes::Typing, 0, u"new\n");
        editor.Selection().AddRange(text::TextPositionRange({0, 1}), false);
    });
    for (const auto& command : {EditorCommands::MovePageUp(), EditorCommands::MovePageDown(), EditorCommands::SelectPageUp(),
                                EditorCommands::MoveDown(), EditorCommands::MoveToVisibleTop()}) {
        editor.Selection().SetCaretPosition({50, 2});
        editor.host.RunUntilIdle();
        isDue = true;
        // Leaves a layout outstanding when the command runs. isDue is still set afterwards, which
        // shows that no listener ran in the middle of the command; the second range appears once
        // the host runs on.
        editor.Document().InsertText(text::TextChangeTypes::Typing, 0, u"waits for its layout\n");
        text::TextPosition former = editor.Selection().CaretPosition();
        EXPECT_TRUE(editor.View().ExecuteEditAction(*command));
        EXPECT_NE(editor.Selection().CaretPosition(), former) << base::ToUtf8(command->Key());
        EXPECT_TRUE(isDue);
        editor.host.RunUntilIdle();
        EXPECT_EQ(editor.Selection().Ranges().Count(), 2);
    }
}

TEST(LayoutListeners, MayChangeWhatTheyGoThrough) {
    TypingFixture editor(u"|a\nb|b\nc|");
    // The offsets of the lines follow the edits made on the way: the second line started at 2, and
    // is at 4 once the first "> " is in.
    for (const auto& line : editor.View().VisibleViewLines())
        editor.Document().InsertText(text::TextChangeTypes::Typing, line->StartOffset(), u"> ");
    EXPECT_EQ(editor.Document().Text(), u"> a\r\n> bb\r\n> c");

    editor.SetText(u"|a\nb|b\nc|");
    int carets = 0;
    // Setting the caret leaves a single range, yet the loop visits the three it began with, and
    // the caret ends where the last one was.
    for (const auto& range : editor.Selection().Ranges()) {
        editor.Selection().SetCaretPosition(range.endPosition);
        editor.View().VisibleViewLines();
        ++carets;
    }
    EXPECT_EQ(carets, 3);
    EXPECT_EQ(editor.Text(), u"a\nbb\nc|");
}

}  // namespace
}  // namespace veltramond::editor
