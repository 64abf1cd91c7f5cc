/*
 * Drives a document through edits, undo and redo, and compares its text, modified flag, selections
 * and line marks with what the history should give. The fixture edits at the end of the text,
 * either one character at a time, so that steps can merge, or in one paste. Most tests then walk
 * the undo and redo stacks and look at the text after each move. Saving is simulated by clearing
 * the modified flag, which also sets the point that line marks are measured against. The last test
 * does the same at random and compares the marks with a plain copy of the saved lines.
 */
#include "veltramond/text/model/text_document.h"
#include "veltramond/text/model/undo_history.h"

#include <gtest/gtest.h>
#include <random>

namespace veltramond::text {
namespace {

class UndoHistoryTest : public testing::Test {
protected:
    // Makes a change of its own for each character, as a keyboard would. That several characters
    // end up in one step is therefore the work of the history, not of this helper.
    void Type(std::u16string_view text) {
        for (char16_t character : text) {
            document->InsertText(TextChangeTypes::Typing, document->CurrentSnapshot()->Length(),
                                 std::u16string_view(&character, 1));
        }
    }
    void Paste(std::u16string_view text, const TextChangeOptions& options = {}) {
        document->InsertText(TextChangeTypes::Paste, document->CurrentSnapshot()->Length(), text, options);
    }
    void Save() { document->SetIsModified(false); }
    std::u16string Text() { return document->CurrentSnapshot()->GetText(LineTerminator::Newline); }

    base::Ref<TextDocument> document = base::Make<TextDocument>();
    // Must stay behind `document`, as members are initialized in the order of their declaration
    // and this one is taken from it.
    UndoHistory& history = document->UndoHistory();
};

TEST_F(UndoHistoryTest, TakesBackTypingInOneStep) {
    Type(u"abc");
    ASSERT_EQ(history.UndoStack().Count(), 1);
    EXPECT_EQ(history.UndoStack().GetTextChange(0)->Description(), u"Typing \"abc\"");
    EXPECT_TRUE(history.Undo());
    EXPECT_EQ(Text(), u"");
    EXPECT_FALSE(history.Undo());
    EXPECT_TRUE(history.Redo());
    EXPECT_EQ(Text(), u"abc");
    // Typing after a redo still merges into the redone step. The step now holds 25 letters, of
    // which the description shows the first 20 and three dots.
    Type(u"defghijklmnopqrstuvwxy");
    EXPECT_EQ(history.UndoStack().GetTextChange(0)->Description(), u"Typing \"abcdefghijklmnopqrst...\"");
    Type(u"\n");
    EXPECT_EQ(history.UndoStack().Count(), 2) << "a new line is a step of its own";
}

TEST_F(UndoHistoryTest, TakesBackWritingSentenceBySentence) {
    // A full stop ends a sentence only with a space behind it, so "3.50" and "x.y" stay whole. The
    // spaces belong to the sentence before them, both of them in the first one.
    const std::u16string sentences[] = {u"It costs 3.50 or less.  ", u"Really? ", u"Yes\u2026 ", u"no! ", u"x.y"};
    std::u16string text;
    for (const auto& sentence : sentences) text += sentence;
    Type(text);
    // Goes from the last sentence to the first: the expected text loses one sentence, then one
    // undo must do the same, until both are empty.
    for (size_t index = std::size(sentences); index-- > 0;) {
        text.resize(text.size() - sentences[index].size());
        history.Undo();
        EXPECT_EQ(Text(), text);
    }
}

TEST_F(UndoHistoryTest, TakesBackTypingAtSeveralCaretsInOneStep) {
    const std::u16string original = u"a, b\n\nc";
    document->SetText(original);
    // These select "a", "b\n" and "c", so the second one joins two lines.
    std::vector<TextRange> carets{{0, 1}, {3, 5}, {6, 7}};
    auto type = [&](std::u16string_view text) {
        // The ranges are offsets in the text before the change, and each is shifted by what the
        // operations before it added or removed. For the letter "o" the carets are 1, 4 and 6; the
        // second inserts at 5 and the third at 8, since one and two letters were added before
        // them.
        auto change =
            document->CreateTextChange(TextChangeTypes::Typing, {.offsetDelta = TextChangeOffsetDelta::SequentialOnly});
        for (TextRange& caret : carets) {
            change->ReplaceText(caret, text);
            // The end of the insertion is already an offset in the new text, so it serves both as
            // the selection passed to Apply and as the place of the next letter.
            caret = TextRange(change->Operations().back().InsertionEndOffset());
        }
        EXPECT_TRUE(change->Apply(carets, 0, std::nullopt));
    };
    for (auto letter : {u"w", u"o", u"r", u"d"}) type(letter);
    EXPECT_EQ(Text(), u"word, word\nword");
    ASSERT_EQ(history.UndoStack().Count(), 1);
    const auto& operations = history.UndoStack().GetTextChange(0)->Operations();
    EXPECT_EQ(operations[1].StartPosition(), (TextPosition{0, 6}));
    EXPECT_EQ(operations[1].DeletionEndPosition(), (TextPosition{1, 0}));
    EXPECT_EQ(operations[1].InsertionEndPosition(), (TextPosition{0, 10}));
    history.Undo();
    EXPECT_EQ(Text(), original);
    base::Ref<ITextPositionRangeCollection> restored;
    // Subscribed after the undo, so that only the redo sets `restored`.
    auto changed = document->TextChanged().Subscribe(
        [&](auto&, const auto& arguments) { restored = arguments.textChange->PostSelectionPositionRanges(); });
    history.Redo();
    EXPECT_EQ(Text(), u"word, word\nword");
    EXPECT_EQ((*restored)[2].startPosition, (TextPosition{1, 4}));
    carets.pop_back();
    type(u"s");
    EXPECT_EQ(history.UndoStack().Count(), 2) << "fewer carets";
}

TEST_F(UndoHistoryTest, KnowsTheSavedText) {
    Type(u"a");
    Save();
    Type(u"b");
    EXPECT_EQ(history.UndoStack().Count(), 2) << "what was saved is a step of its own";
    history.Undo();
    EXPECT_FALSE(document->IsModified());
    history.Undo();
    EXPECT_TRUE(document->IsModified());
    history.Redo();
    EXPECT_FALSE(document->IsModified());
    // The paste drops the undone "b" and joins the step of "a". One undo now leads from "ac"
    // straight to the empty text and never stops at the saved "a".
    Paste(u"c", {.canMergeIntoPreviousChange = true});
    EXPECT_EQ(history.UndoStack().Count(), 1);
    history.Undo();
    EXPECT_TRUE(document->IsModified()) << "the saved text lay inside the merged step";

    document->SetText(u"from a copy");
    // Declares the new text itself unsaved, so that returning to it by undo must not clear the
    // flag.
    document->SetIsModified(true);
    Type(u"x");
    history.Undo();
    EXPECT_TRUE(document->IsModified()) << "no file holds this text";
}

TEST_F(UndoHistoryTest, StartsAfreshWithANewText) {
    Type(u"a");
    document->SetText(u"loaded");
    EXPECT_FALSE(history.CanUndo());
    Type(u"x");
    // SetText has also made "loaded" the unmodified state, so undoing the one step behind it
    // clears the flag.
    history.Undo();
    EXPECT_FALSE(document->IsModified());
    EXPECT_EQ(Text(), u"loaded");
}

TEST_F(UndoHistoryTest, ForgetsTheOldestSteps) {
    // With room for two steps, the third paste pushes out that of "a". The loop below takes back
    // "c" and "b" and then gets false.
    history.UndoStack().SetCapacity(2);
    for (auto text : {u"a", u"b", u"c"}) Paste(text);
    while (history.Undo()) {
    }
    EXPECT_EQ(Text(), u"a");
    EXPECT_TRUE(document->IsModified()) << "the text that it started with is out of reach";
    Paste(u"d");
    EXPECT_FALSE(history.CanRedo());
}

TEST_F(UndoHistoryTest, GivesAMergedStepTheLastSelection) {
    // Inserts at the start and passes the caret as the selection after the change, which a redo is
    // to restore.
    auto apply = [&](std::u16string_view text, int32_t caret, bool merges) {
        auto change = document->CreateTextChange(TextChangeTypes::Paste, {.canMergeIntoPreviousChange = merges});
        change->InsertText(0, text);
        const TextRange selection[] = {TextRange(caret)};
        change->Apply(selection, 0, std::nullopt);
    };
    apply(u"ab", 1, false);
    // The text is "cdab" now, in one step. Its redo must give the caret 4 of this second part, not
    // the 1 of the first.
    apply(u"cd", 4, true);
    history.Undo();
    EXPECT_EQ(Text(), u"");
    base::Ref<ITextPositionRangeCollection> restored;
    auto changed = document->TextChanged().Subscribe(
        [&](auto&, const auto& arguments) { restored = arguments.textChange->PostSelectionPositionRanges(); });
    history.Redo();
    EXPECT_EQ(restored->Primary().startPosition, (TextPosition{0, 4}));
    // A correction leaves the caret where it is.
    document->InsertText(TextChangeTypes::AutoCorrect, 0, u"_",
                         {.canMergeIntoPreviousChange = true, .retainSelection = true});
    history.Undo();
    history.Redo();
    ASSERT_TRUE(restored);
    // The "_" put in at the start moves the retained caret from 4 to 5.
    EXPECT_EQ(restored->Primary().startPosition, (TextPosition{0, 5}));
}

TEST_F(UndoHistoryTest, KeepsItsOrderWhenHandlersEdit) {
    Paste(u"a");
    Paste(u"b");
    auto changed = document->TextChanged().Subscribe([&](TextDocument& sender, const auto& arguments) {
        // Reacts to undo only. The insertion raises the same event again, and without this
        // condition it would call itself without end.
        if (arguments.textChange->IsUndo()) sender.InsertText(TextChangeTypes::AutoCorrect, 0, u"!");
    });
    history.Undo();
    EXPECT_EQ(Text(), u"!a");
    EXPECT_FALSE(history.CanRedo()) << "what was undone does not fit the new text";
    changed.End();
    // The handler's "!" has become a step of its own on top of that of "a", so two more undos are
    // needed to empty the text.
    history.Undo();
    EXPECT_EQ(Text(), u"a");
    history.Undo();
    EXPECT_EQ(Text(), u"");
}

TEST_F(UndoHistoryTest, MayBeClearedWhileAStepIsPending) {
    for (bool isUndo : {true, false}) {
        document->SetText(u"");
        Paste(u"a");
        Paste(u"b", {.canMergeIntoPreviousChange = true});
        if (!isUndo) history.Undo();
        std::u16string former = Text();
        // Clears both stacks after the step was chosen but before it is applied. The step must
        // still be carried out, and then be the only one in the history.
        auto changing =
            document->AddTextChangingEventHandler([&](auto&, auto&) { history.Clear(); }, EventHandlerPriority::Medium);
        EXPECT_TRUE(isUndo ? history.Undo() : history.Redo());
        // Without this, the next undo would run the handler too and clear the history once more.
        changing.End();
        EXPECT_EQ(Text(), isUndo ? u"" : u"ab");
        // Takes back the pending step even if that was an undo: in the first pass the text goes
        // from "ab" to "" and here to "ab" again.
        EXPECT_TRUE(history.Undo());
        EXPECT_EQ(Text(), former);
        EXPECT_FALSE(history.CanUndo());
    }
}

TEST_F(UndoHistoryTest, MarksChangedLines) {
    using enum SavePointChangeType;
    auto marks = [&] {
        std::vector<SavePointChangeType> result;
        for (int32_t line = 0; line < document->CurrentSnapshot()->Lines().Count(); ++line) {
            result.push_back(history.GetChangeTypeForLineRange(line, line));
        }
        return result;
    };
    using Marks = std::vector<SavePointChangeType>;
    document->SetText(u"one\ntwo\nthree");
    EXPECT_EQ(marks(), (Marks{None, None, None}));
    // Offset 5 lies behind the "t" of "two", so the line becomes "t" and "wo", and both halves
    // count as changed.
    document->InsertText(TextChangeTypes::Paste, 5, u"\n");
    EXPECT_EQ(marks(), (Marks{None, UnsavedChanges, UnsavedChanges, None}));
    Save();
    EXPECT_EQ(marks(), (Marks{None, SavedChanges, SavedChanges, None}));
    document->InsertText(TextChangeTypes::Paste, 0, u"x");
    EXPECT_EQ(marks(), (Marks{UnsavedChanges, SavedChanges, SavedChanges, None}));
    EXPECT_EQ(history.GetChangeTypeForLineRange(1, 3), SavedChanges);
    history.Undo();
    EXPECT_EQ(marks(), (Marks{None, SavedChanges, SavedChanges, None}));
    history.Undo();
    EXPECT_EQ(marks(), (Marks{None, RevertedChanges, None})) << "the text is that of the start, and another one was saved";
    history.Redo();
    EXPECT_EQ(marks(), (Marks{None, SavedChanges, SavedChanges, None}));
    history.Redo();
    EXPECT_EQ(marks(), (Marks{UnsavedChanges, SavedChanges, SavedChanges, None}));
}

TEST_F(UndoHistoryTest, MarksExactlyTheLinesThatDifferFromTheSavedText) {
    constexpr int32_t LineCount = 6;
    const auto seed = std::random_device()();
    // Prints the seed with any failure, so that the run can be repeated with it.
    SCOPED_TRACE(seed);
    std::mt19937 random(seed);
    auto lines = [this] {
        std::vector<std::u16string> texts;
        for (const auto& line : document->CurrentSnapshot()->Lines()) texts.push_back(line.Text());
        return texts;
    };
    document->SetText(std::u16string(LineCount - 1, u'\n'));
    // Far fewer than the edits made, so the oldest steps drop out during the run and the marks
    // must hold without them.
    history.UndoStack().SetCapacity(20);
    auto saved = lines();
    for (int32_t step = 0; step < 3000; ++step) {
        switch (random() % 6) {
            case 0:
            case 1: {
                // No two edits write the same.
                int32_t offset = document->CurrentSnapshot()->Lines()[int32_t(random() % LineCount)].StartOffset();
                document->InsertText(TextChangeTypes::Paste, offset, std::u16string(1, char16_t(u'A' + step)));
                break;
            }
            case 2:
            case 3:
                history.Undo();
                break;
            case 4:
                history.Redo();
                break;
            default:
                // Saves in about one step of eighteen, which leaves time for edits and undos to
                // pass over a save point.
                if (random() % 3) break;
                Save();
                saved = lines();
        }
        auto now = lines();
        for (int32_t line = 0; line < LineCount; ++line) {
            auto type = history.GetChangeTypeForLineRange(line, line);
            // The other two types, unsaved and reverted, both mean that the line differs from the
            // saved one.
            bool isAsSaved = type == SavePointChangeType::None || type == SavePointChangeType::SavedChanges;
            ASSERT_EQ(isAsSaved, now[line] == saved[line]) << "step " << step << ", line " << line;
        }
    }
}

}  // namespace
}  // namespace veltramond::text
