/*
 * Runs the edit actions for copying, cutting and pasting on a small editor and compares both the
 * clipboard and the marked text of the editor. In such a text a bar is a caret and brackets
 * enclose a selection. Cases travel from a marked text through an action to the clipboard or back,
 * and several end with an undo that must restore text and carets. The clipboard outlives a single
 * editor, so tests put known text on it before they rely on what it holds. The kind stored with a
 * text decides how a paste places it.
 */
#include "veltramond/editor/editing/clipboard_actions.h"

#include "veltramond/base/log.h"
#include "veltramond/editor/editing/data_store.h"
#include "veltramond/editor/tests/typing_fixture.h"
#include "veltramond/platform/native/clipboard.h"
#include "veltramond/text/model/undo_history.h"

#include <gtest/gtest.h>

namespace veltramond::editor {
namespace {

using Kind = DataStoreTextKind;

// The kind goes along with the text because a paste depends on it. A failed ASSERT_TRUE leaves
// only this helper, and the calling test goes on.
void PutOnClipboard(std::u16string text, Kind kind = Kind::Default) {
    DataStore dataStore;
    dataStore.SetText(std::move(text), kind);
    ASSERT_TRUE(ClipboardAccessor::SetDataStore(dataStore));
}

// Reads through the accessor, as a paste would have to, and expects that the clipboard holds text.
std::u16string ClipboardText() {
    return ClipboardAccessor::GetDataStore()->GetText().value();
}

// The action type is given by the caller and made anew for each run, so no state passes from one
// run to the next.
template <class Action>
void Execute(TypingFixture& editor) {
    editor.View().ExecuteEditAction(*Make<Action>());
}

TEST(Clipboard, TakesTheSelectionOrTheCaretsLine) {
    // Editor texts use \n, while the clipboard gets \r\n. Two selections are joined by a line
    // break, as in "ab\r\ne". With no selection the caret's line is taken with its end and marked
    // FullLine, but the last line, which has no end, is taken as Default.
    struct {
        std::u16string text;
        std::u16string taken;
        Kind kind;
        std::u16string afterCut;
    } const cases[] = {
        {u"a[b\nc|]d", u"b\r\nc", Kind::Default, u"a|d"},        {u"[|ab]c\nd[e|]f", u"ab\r\ne", Kind::Default, u"|c\nd|f"},
        {u"ab\nc|d\nef", u"cd\r\n", Kind::FullLine, u"ab\n|ef"}, {u"ab\nc|d", u"cd", Kind::Default, u"ab\n|"},
        {u"ab\n|\nef", u"\r\n", Kind::FullLine, u"ab\n|ef"},
    };
    for (const auto& each : cases) {
        TypingFixture editor(each.text);
        Execute<CopyToClipboardAction>(editor);
        EXPECT_EQ(editor.Text(), each.text);
        EXPECT_EQ(ClipboardText(), each.taken);
        EXPECT_EQ(ClipboardAccessor::GetDataStore()->TextKind(), each.kind);

        // Replaces what the copy left behind. Otherwise the next check would pass even if the cut
        // had put nothing on the clipboard.
        PutOnClipboard(u"other");
        Execute<CutToClipboardAction>(editor);
        EXPECT_EQ(ClipboardText(), each.taken);
        EXPECT_EQ(editor.Text(), each.afterCut);
        // A cut is one undo step, even with several selections, and brings back the selections
        // too.
        editor.Document().UndoHistory().Undo();
        EXPECT_EQ(editor.Text(), each.text);
    }
}

TEST(Clipboard, TakesBlocksWithTheirShortLines) {
    TypingFixture editor(u"abcd\n\nefgh\nij");
    editor.SelectBlock({0, 1}, {2, 3});
    Execute<CutToClipboardAction>(editor);
    EXPECT_EQ(ClipboardText(), u"bc\r\n\r\nfg");
    EXPECT_EQ(ClipboardAccessor::GetDataStore()->TextKind(), Kind::Block);
    EXPECT_EQ(editor.Document().Text(), u"ad\r\n\r\neh\r\nij");

    // The block is still on the clipboard. Its three rows go to three lines at the caret's column,
    // so the empty row leaves "34" as it is.
    editor.SetText(u"|12\n34\n56");
    Execute<PasteFromClipboardAction>(editor);
    EXPECT_EQ(editor.Document().Text(), u"bc12\r\n34\r\nfg56");
}

TEST(Clipboard, TakesWholeLinesAndAppends) {
    // The selection only touches "two" and "three", but both lines are taken whole, with their
    // ends.
    TypingFixture editor(u"one\nt[wo\nth|]ree\nfour");
    Execute<CutLineToClipboardAction>(editor);
    EXPECT_EQ(ClipboardText(), u"two\r\nthree\r\n");
    EXPECT_EQ(editor.Text(), u"one\n|four");

    // A single selection is joined directly to the old text: "old" and "a" become "olda".
    PutOnClipboard(u"old");
    editor.SetText(u"[a|]b");
    Execute<CopyAndAppendToClipboardAction>(editor);
    EXPECT_EQ(ClipboardText(), u"olda");
    // With two selections a line break also goes between the old text and the new one, unlike in
    // the single case above.
    editor.SetText(u"[a|]b[c|]");
    Execute<CutAndAppendToClipboardAction>(editor);
    EXPECT_EQ(ClipboardText(), u"olda\r\na\r\nc");
    EXPECT_EQ(editor.Text(), u"|b|");

    // With nothing on the clipboard, appending is the same as copying.
    platform::Clipboard::SetContent(nullptr);
    editor.SetText(u"[a|]b");
    Execute<CopyAndAppendToClipboardAction>(editor);
    EXPECT_EQ(ClipboardText(), u"a");
}

// The option concerns the clipboard only. With the caret in a blank line, neither action replaces
// "kept", but the cut still removes the line from the text.
TEST(Clipboard, CanLeaveBlankLinesAlone) {
    TypingFixture editor(u"a\n  |\nb");
    editor.corvanta->SetCanCutCopyBlankLineWhenNoSelection(false);
    PutOnClipboard(u"kept");
    Execute<CopyToClipboardAction>(editor);
    Execute<CutToClipboardAction>(editor);
    EXPECT_EQ(editor.Text(), u"a\n|b");
    EXPECT_EQ(ClipboardText(), u"kept");
}

TEST(Clipboard, KeepsTheTextAsItWasCopied) {
    {
        // The editor and its document are gone after this block, so the last check shows that the
        // clipboard text depends on neither of them, nor on later changes.
        TypingFixture editor(u"a[b\nc|]d");
        Execute<CopyToClipboardAction>(editor);
        editor.SetText(u"changed|");
        EXPECT_EQ(ClipboardText(), u"b\r\nc");
    }
    EXPECT_EQ(ClipboardText(), u"b\r\nc");
}

TEST(Clipboard, OnlyWhatItHasTakenIsCut) {
    base::LogListener silence([](auto&) {});
    // One text has a selection and one only a caret, because the two take different amounts of
    // text and both must stay unchanged.
    for (const char16_t* text : {u"a[b|]c", u"a|bc\nd"}) {
        TypingFixture editor(text);
        // The listener adds a number under a format of its own before the data reaches the
        // clipboard. The subscription is held in a variable so that it lasts through the cut.
        auto spoil = editor.corvanta->CutCopyDrag().Subscribe([](auto&, CutCopyDragEventArgs& arguments) {
            EXPECT_EQ(arguments.action, CutCopyDragAction::Cut);
            arguments.dataStore.SetData(u"Unreadable", 5);
        });
        Execute<CutToClipboardAction>(editor);
        EXPECT_EQ(editor.Text(), text);
    }
}

TEST(Clipboard, PastesEachKindInItsOwnWay) {
    // Three lines for two carets cannot be shared out, so each caret gets the whole text. In the
    // longest case five carets lead to only three new lines, because carets on the same lines
    // share one. A block keeps its column: "1" and "2" both go in at character 1, and the break at
    // its end adds no row.
    struct {
        std::u16string before;
        std::u16string pasted;
        Kind kind;
        std::u16string after;
    } const cases[] = {
        {u"a[b|]c", u"1\r\n2", Kind::Default, u"a1\n2|c"},
        // As many lines as carets are shared among them.
        {u"a|b\n[cd|]", u"1\r\n2", Kind::Default, u"a1|b\n2|"},
        {u"a|b\n[cd|]", u"1\r\n2", Kind::Block, u"a1|b\n2|"},
        {u"a|b\n[|cd]", u"1", Kind::Default, u"a1|b\n1|"},
        {u"a|b\nc|d", u"1\n2\n3", Kind::Default, u"a1\n2\n3|b\nc1\n2\n3|d"},
        // Lines go above those of the carets, once for each.
        {u"x\na|b", u"1\r\n", Kind::FullLine, u"x\n1\na|b"},
        {u"x\n|ab", u"1\r\n", Kind::FullLine, u"x\n1\n|ab"},
        {u"a|b|\nc[d\ne|]f|\ng|", u"1\r\n", Kind::FullLine, u"1\na|b|\n1\nc|f|\n1\ng|"},
        {u"a|b\ncd", u"1\r\n2\r\n", Kind::Block, u"a1b\nc2|d"},
    };
    for (const auto& each : cases) {
        TypingFixture editor(each.before);
        PutOnClipboard(each.pasted, each.kind);
        Execute<PasteFromClipboardAction>(editor);
        EXPECT_EQ(editor.Text(), each.after);
        // One undo must take back the paste at all carets and restore the selections it replaced.
        editor.Document().UndoHistory().Undo();
        EXPECT_EQ(editor.Text(), each.before);
    }
}

TEST(Clipboard, PastesLinesAboveTheRowsOfABlock) {
    TypingFixture editor(u"abcd\nefgh\nijkl");
    // The block covers characters 1 to 3 of two lines. Each row gets a line above it, and the
    // selected "bc" and "fg" go.
    editor.SelectBlock({0, 1}, {1, 3});
    PutOnClipboard(u"new\r\n", Kind::FullLine);
    Execute<PasteFromClipboardAction>(editor);
    EXPECT_EQ(editor.Text(), u"new\na|d\nnew\ne|h\nijkl");
}

TEST(Clipboard, PastesLinesAboveAWrappedLine) {
    TypingFixture editor(u"one two three four five six seven eight nine ten| eleven", {300, 200});
    editor.corvanta->SetIsWordWrapEnabled(true);
    // The text is wrapped during layout, so the view must run before its lines are asked for.
    editor.host.RunUntilIdle();
    // Makes sure that the caret is in a later row of the wrapped line. In the first row, a paste
    // above the row and one above the whole line would look the same.
    ASSERT_GT(editor.View().CurrentViewLine()->StartOffset(), 0);
    PutOnClipboard(u"new\r\n", Kind::FullLine);
    Execute<PasteFromClipboardAction>(editor);
    EXPECT_EQ(editor.Text(), u"new\none two three four five six seven eight nine ten| eleven");
    // Without a selection the cut takes the document line with all its rows, not just the row of
    // the caret.
    Execute<CutToClipboardAction>(editor);
    EXPECT_EQ(ClipboardText(), u"one two three four five six seven eight nine ten eleven");
}

TEST(Clipboard, PastesLinesBelowTheDocument) {
    TypingFixture editor(u"ab");
    editor.corvanta->SetIsVirtualSpaceAtDocumentEndEnabled(true);
    editor.Selection().SetCaretPosition({2, 0});
    PutOnClipboard(u"new\r\n", Kind::FullLine);
    Execute<PasteFromClipboardAction>(editor);
    EXPECT_EQ(editor.Text(), u"ab\n\nnew\n|");

    // What is selected above the end of the document goes, and nothing else.
    editor.SetText(u"abcd");
    // The range runs from character 2 of the only line to a place below the text, so just "cd" is
    // removed. The clipboard still holds the full line from before.
    editor.Selection().SelectRanges({text::TextPositionRange(0, 2, 1, 1)});
    Execute<PasteFromClipboardAction>(editor);
    EXPECT_EQ(editor.Text(), u"new\nab|");

    // A line for each caret lands at the caret, whatever has to be filled before it.
    editor.corvanta->SetIsVirtualSpaceAtLineEndEnabled(true);
    editor.SetText(u"ab");
    editor.Selection().SelectRanges({text::TextPositionRange(0, 4, 0, 4), text::TextPositionRange(2, 1, 2, 1)});
    PutOnClipboard(u"1\n2", Kind::Default);
    Execute<PasteFromClipboardAction>(editor);
    EXPECT_EQ(editor.corvanta->Document()->CurrentSnapshot()->Text(), u"ab  1\r\n\r\n 2");
}

TEST(Clipboard, ListenersHaveASayInWhatComesIn) {
    TypingFixture editor(u"|");
    std::vector<PasteDragDropAction> actions;
    std::optional<std::u16string> replacement = u"other  \nend";
    auto change = editor.corvanta->PasteDragDrop().Subscribe([&](auto&, PasteDragDropEventArgs& arguments) {
        // The event comes twice for a paste that goes through, first with Paste and then with
        // PasteComplete. Only the first may change the text.
        actions.push_back(arguments.action);
        if (arguments.action == PasteDragDropAction::Paste) arguments.text = replacement;
    });
    // Trimming applies to what the listener has put in: the two blanks after "other" are gone in
    // the result.
    editor.Document().SetWhitespaceTrimModes(WhitespaceTrimModes::TrailingOnPaste);
    PutOnClipboard(u"text");
    Execute<PasteFromClipboardAction>(editor);
    EXPECT_EQ(editor.Text(), u"other\nend|");
    EXPECT_EQ(actions, (std::vector{PasteDragDropAction::Paste, PasteDragDropAction::PasteComplete}));

    // No text at all calls the paste off. The listener is asked a third time, but no PasteComplete
    // follows.
    replacement = std::nullopt;
    Execute<PasteFromClipboardAction>(editor);
    EXPECT_EQ(editor.Text(), u"other\nend|");
    EXPECT_EQ(actions.size(), 3u);
}

TEST(Clipboard, AnEmptyTextReplacesNothing) {
    TypingFixture editor(u"[a|]b");
    // The clipboard does hold text here, only an empty one. The paste must not delete the
    // selection in exchange for it.
    PutOnClipboard(u"");
    Execute<PasteFromClipboardAction>(editor);
    EXPECT_EQ(editor.Text(), u"[a|]b");
}

TEST(Clipboard, ASingleLineTakesTheFirstLineAtTheCaret) {
    TypingFixture editor(u"a|b");
    // A single-line editor has no room for a line above, so the FullLine kind has no effect and
    // everything after "1" is dropped.
    editor.corvanta->SetIsMultiLine(false);
    PutOnClipboard(u"1\r\n2\r\n", Kind::FullLine);
    Execute<PasteFromClipboardAction>(editor);
    EXPECT_EQ(editor.Text(), u"a1|b");
}

TEST(Clipboard, TheMiddleButtonPutsDownWhatIsSelected) {
    TypingFixture editor(u"|");
    editor.SetText(u"[ab|] cd");
    // Character 4 of "ab cd" lies between c and d. The selected "ab" is inserted there and also
    // stays where it was.
    editor.host.MovePointer(editor.PlaceOf(0, 4));
    editor.host.PressPointer(platform::PointerUpdateKind::MiddleButtonPressed);
    EXPECT_EQ(editor.Text(), u"ab cab|d");
}

TEST(Clipboard, ReadOnlyTextCanOnlyBeCopied) {
    TypingFixture editor(u"[a|]b");
    editor.Document().SetIsReadOnly(true);
    PutOnClipboard(u"old");
    // The cut must not fall back to a copy: after both actions the clipboard still holds "old".
    Execute<CutToClipboardAction>(editor);
    Execute<PasteFromClipboardAction>(editor);
    EXPECT_EQ(editor.Text(), u"[a|]b");
    EXPECT_EQ(ClipboardText(), u"old");
    Execute<CopyToClipboardAction>(editor);
    EXPECT_EQ(ClipboardText(), u"a");
}

}  // namespace
}  // namespace veltramond::editor
