/*
 * Plays through a longer stretch of editing with the keyboard: typing at several carets, block
 * deletion, indenting, cutting and pasting. The plain text is noted after each stage, and the
 * notes then serve to check that undo and redo pass through all of them in order. A second control
 * in its own host shows the same document throughout, and in the end types into it.
 */
#include "veltramond/editor/tests/typing_fixture.h"
#include "veltramond/text/model/undo_history.h"

#include <gtest/gtest.h>
#include <ranges>

namespace veltramond::editor {
namespace {

using platform::VirtualKey;
constexpr auto None = platform::VirtualKeyModifiers::None;
constexpr auto Ctrl = platform::VirtualKeyModifiers::Control;
constexpr auto Alt = platform::VirtualKeyModifiers::Menu;
constexpr auto Shift = platform::VirtualKeyModifiers::Shift;

/// Works on a text with the keyboard alone, and remembers it after each step.
struct Afternoon : TypingFixture {
    using TypingFixture::TypingFixture;

    void Press(VirtualKey key, platform::VirtualKeyModifiers modifiers = None, int times = 1) {
        while (times-- > 0) host.PressKey(key, modifiers);
    }
    void Expect(std::u16string_view markedText) {
        // Work that the keys left waiting is finished before the marked text is compared. What is
        // noted is the plain document text, without carets, as undo is measured by it.
        host.RunUntilIdle();
        EXPECT_EQ(Text(), markedText);
        texts.push_back(Document().Text());
    }

    // Starts with the untouched text, which is the last that undo has to reach.
    std::vector<std::u16string> texts{Document().Text()};
};

TEST(Afternoon, EveryStepIsRightAndCanBeTakenBack) {
    Afternoon editor(u"|int a;\n|int b;\n|int c;");
    editor.corvanta->Document()->SetAutoConvertTabsToSpaces(true);
    // Another control shows the same document, in a window of its own.
    platform::HeadlessHost otherHost;
    auto other = Make<Corvanta>();
    other->SetDocument(editor.corvanta->Document());
    otherHost.SetContent(other);
    otherHost.RunUntilIdle();
    other->ActiveView()->Selection().SetCaretPosition({2, 4});

    editor.host.Type(u"my ");
    editor.Expect(u"my |int a;\nmy |int b;\nmy |int c;");
    // Goes over "int " to the name, so Delete takes one letter at each caret before the new name
    // is typed.
    editor.Press(VirtualKey::Right, Ctrl);
    editor.Press(VirtualKey::Delete);
    editor.host.Type(u"xy");
    editor.Expect(u"my int xy|;\nmy int xy|;\nmy int xy|;");

    editor.Press(VirtualKey::Escape);
    editor.Press(VirtualKey::Home, Ctrl);
    // Two steps down and three right span "my " in all three lines.
    editor.Press(VirtualKey::Down, Alt | Shift, 2);
    editor.Press(VirtualKey::Right, Alt | Shift, 3);
    editor.Press(VirtualKey::Delete);
    EXPECT_EQ(editor.Document().Text(), u"int xy;\r\nint xy;\r\nint xy;");
    // Noted by hand, as this step is checked without carets.
    editor.texts.push_back(editor.Document().Text());

    editor.Press(VirtualKey::Home, Ctrl);
    // The selection ends at the start of the third line without holding any of it, so Tab indents
    // just the two above.
    editor.Press(VirtualKey::Down, Shift, 2);
    editor.Press(VirtualKey::Tab);
    editor.Expect(u"[    int xy;\n    int xy;\n|]int xy;");
    editor.Press(VirtualKey::X, Ctrl);
    editor.Expect(u"|int xy;");
    editor.Press(VirtualKey::End);
    editor.Press(VirtualKey::Enter);
    editor.Expect(u"int xy;\n|");
    editor.Press(VirtualKey::V, Ctrl);
    editor.Expect(u"int xy;\n    int xy;\n    int xy;\n|");
    EXPECT_EQ(other->ActiveView()->CurrentSnapshot(), editor.View().CurrentSnapshot());

    // Typing and what it replaces may be several steps: each text comes back in its turn.
    auto& history = editor.Document().UndoHistory();
    // Moves on in the list when the text equals the next noted one, and goes on pressing the key
    // over texts in between. It stops when the history has no more steps, and succeeds if all
    // notes were met in order.
    auto passes = [&](auto&& texts, VirtualKey key, auto canGoOn) {
        auto next = texts.begin();
        for (;;) {
            if (next != texts.end() && editor.Document().Text() == *next) ++next;
            if (!canGoOn()) break;
            editor.Press(key, Ctrl);
        }
        return next == texts.end();
    };
    EXPECT_TRUE(passes(editor.texts | std::views::reverse, VirtualKey::Z, [&] { return history.CanUndo(); }));
    // Undo has brought back the three carets as well as the text.
    EXPECT_EQ(editor.Text(), u"|int a;\n|int b;\n|int c;");
    EXPECT_TRUE(passes(editor.texts, VirtualKey::Y, [&] { return history.CanRedo(); }));
    EXPECT_EQ(editor.Document().Text(), editor.texts.back());

    // The other one edits the same text, and the caret here follows it.
    other->ActiveView()->Selection().SetCaretPosition({0, 0});
    other->Focus(platform::FocusState::Keyboard);
    otherHost.Type(u"//\u00E9");
    EXPECT_EQ(editor.Document().Text(), u"//\u00E9" + editor.texts.back());
}

}  // namespace
}  // namespace veltramond::editor
