/*
 * Types into blocks of no width over word-wrapped text, where each letter can move the line breaks
 * and so the rows under the block. Whatever the wrapping does, taking the typed letters out again
 * must give the original text, also after undoing and redoing everything.
 */
#include "veltramond/editor/tests/typing_fixture.h"
#include "veltramond/text/model/undo_history.h"

#include <algorithm>
#include <gtest/gtest.h>

namespace veltramond::editor {
namespace {

// What is typed into a block makes its rows wrap anew.
TEST(TypingWrappedBlocks, NothingButLettersIsAdded) {
    std::u16string words, letters;
    // Both texts have at least 300 code units, so the largest end offset used, 296, is within each
    // of them. One breaks at blanks, the other has none and must be broken inside a word.
    for (int i = 0; i < 60; ++i) words += i % 3 == 0 ? u"ab \U0001F600 " : u"cdef ";
    for (int i = 0; i < 300; ++i) letters += static_cast<char16_t>(u'a' + i % 20);
    for (const std::u16string& line : {words, letters, letters + u"\n" + words + u"\nshort\n" + words}) {
        for (int32_t last = 20; last < 300; last += 23) {
            SCOPED_TRACE(last);
            TypingFixture editor(line, {210, 300});
            editor.corvanta->SetIsWordWrapEnabled(true);
            editor.host.RunUntilIdle();
            auto& view = editor.View();
            text::TextPositionRange block(view.OffsetToPosition(3), view.OffsetToPosition(last));
            editor.Selection().SelectRange(text::TextPositionRange(block.startPosition));
            // A block without width.
            double x = view.GetCharacterHorizontalLocation(block.startPosition);
            // The end is moved within its row to the x of the start, which makes both edges of the
            // block meet.
            block.endPosition =
                view.GetViewLine(block.endPosition)->LocationToPosition(x, LocationToPositionAlgorithm::BestFit);
            editor.Selection().SelectRange(block, SelectionModes::Block);
            // Counted before typing, since later wrapping may not change how many rows get
            // letters.
            size_t rows = editor.Selection().GetTextRanges().size();

            constexpr int Letters = 30;
            for (int i = 0; i < Letters; ++i) editor.host.Type(u"X");
            std::u16string text = view.CurrentSnapshot()->GetText(text::LineTerminator::Newline);
            // None of the texts has a capital X, so the count and the erasing see only what was
            // typed.
            EXPECT_EQ(std::ranges::count(text, u'X'), static_cast<long>(rows) * Letters);
            std::erase(text, u'X');
            EXPECT_EQ(text, line);
            while (editor.Document().UndoHistory().Undo()) continue;
            EXPECT_EQ(editor.Selection().PositionRange(), block);
            while (editor.Document().UndoHistory().Redo()) continue;
            // Typing must also go on correctly from the state that redo restored.
            editor.host.Type(u"X");
            text = view.CurrentSnapshot()->GetText(text::LineTerminator::Newline);
            std::erase(text, u'X');
            EXPECT_EQ(text, line);
        }
    }
}

}  // namespace
}  // namespace veltramond::editor
