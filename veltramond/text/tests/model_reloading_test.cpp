/*
 * Compares texts with FindDifferences and lets a document take over a newly read text with
 * ReloadText. The comparisons expect pairs of an old and a new range, in the order of the text.
 * The reloads are judged by their effects: the resulting text, the steps on the undo stack, the
 * modified flag, and the places that a former snapshot can still translate into the current one. A
 * former snapshot therefore has to be taken before the reload whose effect on places is measured.
 */
#include "veltramond/base/number_text.h"
#include "veltramond/base/unicode.h"
#include "veltramond/text/model/text_difference.h"
#include "veltramond/text/model/undo_history.h"
#include "veltramond/text/tests/model_fixture.h"

#include <gtest/gtest.h>
#include <random>

namespace veltramond::text {
namespace {

std::u16string Numbered(int32_t count) {
    std::u16string text;
    for (int32_t line = 0; line < count; ++line) text += u"line " + base::ToText(line) + u"\n";
    return text;
}

TEST(DifferencesTest, LeaveOutWhatStayed) {
    struct {
        std::u16string_view oldText;
        std::u16string_view newText;
        // The old range comes first, then the new one, and an empty range marks a bare insertion
        // or deletion. In "a\nb\n" the lines x and y go in at 1 rather than 2, so that offset 2,
        // where b starts, lies behind the insertion and moves with b to 6.
        std::vector<TextDifference> expected;
    } cases[] = {
        {u"a\nb", u"a\nb", {}},
        {u"", u"a\nb", {{{0, 0}, {0, 3}}}},
        {u"a\nb", u"", {{{0, 3}, {0, 0}}}},
        // Parts of two lines.
        {u"one two\nsame\nthree four", u"one 2\nsame\nthree 4", {{{4, 7}, {4, 5}}, {{19, 23}, {17, 18}}}},
        // Lines that come before others leave a caret at the start of those.
        {u"a\nb\n", u"a\nx\ny\nb\n", {{{1, 1}, {1, 5}}}},
        {u"a\n", u"x\na\n", {{{0, 0}, {0, 2}}}},
        {u"a\n", u"a\nx\n", {{{2, 2}, {2, 4}}}},
        // Lines that are wrapped in a block and indented.
        {u"a;\nb;\n", u"if {\n  a;\n  b;\n}\n", {{{0, 0}, {0, 7}}, {{3, 3}, {10, 12}}, {{6, 6}, {15, 17}}}},
        // No half of a character.
        {u"\U0001F600", u"\U0001F601", {{{0, 2}, {0, 2}}}},
    };
    // The two characters of the last case share the first of their two UTF-16 units. Their
    // difference must still cover 0 to 2, as a range from 1 would cut a pair in half.
    for (const auto& [oldText, newText, expected] : cases) {
        EXPECT_EQ(FindDifferences(StringTree(oldText), StringTree(newText)), expected) << base::ToUtf8(newText);
    }
}

TEST(DifferencesTest, LeaveOutWhatStayedWhereMuchDiffers) {
    // Every third line is another one, which is too much to find the shortest way.
    std::u16string oldText = Numbered(6000);
    std::u16string newText;
    for (int32_t start = 0, line = 0; start < static_cast<int32_t>(oldText.size()); ++line) {
        int32_t end = static_cast<int32_t>(oldText.find(u'\n', start)) + 1;
        newText += line % 3 == 0 ? std::u16string(u"else\nwhere\n") : oldText.substr(start, end - start);
        start = end;
    }
    auto differences = FindDifferences(StringTree(oldText), StringTree(newText));
    ASSERT_EQ(differences.size(), 2000);
    for (const auto& difference : differences) EXPECT_LE(difference.oldRange.Length(), 10);
}

TEST(DifferencesTest, JoinNeighboursWhereMoreDiffersThanAnybodyCanFollow) {
    std::u16string oldText = Numbered(50'000);
    std::u16string newText;
    // Doubling the one space in each line changes all 50,000 lines but keeps their number, so a
    // line should be found again under its old index.
    for (char16_t character : oldText) newText += character == u' ' ? std::u16string(u"  ") : std::u16string(1, character);
    auto document = DocumentOf(oldText);
    auto former = document->CurrentSnapshot();
    ASSERT_TRUE(document->ReloadText(StringTree(newText)));
    EXPECT_EQ(TextOf(*document), newText);
    // Joined differences make places less exact, so the translated line may be off by up to 2, but
    // not by more, even near the end.
    for (int32_t line : {0, 20'000, 40'000, 49'999}) {
        auto place = document->CurrentSnapshot()->TranslatePositionRange(TextPositionRange(line, 0, line, 0), *former,
                                                                         TextRangeTrackingModes::Default);
        EXPECT_NEAR(place.startPosition.line, line, 2);
    }
}

TEST(DifferencesTest, LeadFromOneTextToTheOther) {
    // The fixed seed repeats the same sequence of random numbers in each run.
    std::mt19937 random(7);
    auto pick = [&](int32_t count) { return static_cast<int32_t>(random() % count); };
    for (int32_t round = 0; round < EditCount(3000); ++round) {
        std::u16string oldText;
        // Line feed stands twice among the five characters, which makes short and empty lines
        // frequent.
        for (int32_t length = pick(60); length > 0; --length) oldText += u"ab \n\n"[pick(5)];
        std::u16string newText = oldText;
        for (int32_t edits = pick(6); edits > 0; --edits) {
            // The start may equal the size, which appends. The number of characters to remove may
            // reach past the end, where replace cuts it off.
            int32_t start = pick(static_cast<int32_t>(newText.size()) + 1);
            newText.replace(start, pick(4), std::u16string(pick(4), u"ab \n"[pick(4)]));
        }
        auto document = DocumentOf(oldText);
        // With no edits both texts are equal, and ReloadText must return true for that as well.
        ASSERT_TRUE(document->ReloadText(StringTree(newText)));
        ASSERT_EQ(TextOf(*document), newText) << base::ToUtf8(oldText);
        document->UndoHistory().Undo();
        ASSERT_EQ(TextOf(*document), oldText);
    }
}

TEST(ReloadingTest, IsOneStepThatLeavesThePlacesInTheText) {
    auto document = DocumentOf(u"one\ntwo\nthree\n");
    document->InsertText(TextChangeTypes::Typing, 0, u"// ");
    auto former = document->CurrentSnapshot();
    std::vector<bool> modified;
    auto listening =
        document->IsModifiedChanged().Subscribe([&](auto&, auto&) { modified.push_back(document->IsModified()); });
    // The typing before the subscription has already set the modified flag. The first reload
    // clears it and raises the one expected event, and the second finds it clear.
    document->ReloadText(StringTree(u"zero\n// one\n2\nthree\n"));
    document->ReloadText(StringTree(u"zero\n// one\n2\nthree\nfour\n"));
    EXPECT_EQ(modified, std::vector<bool>{false});
    // Offsets 11 to 16 are "three" in the former text, behind "// one\n" with 7 characters and
    // "two\n" with 4. The range must survive both reloads.
    auto three = TextRange::Translate(*former->Version(), *document->CurrentSnapshot()->Version(), {11, 16});
    EXPECT_EQ(document->CurrentSnapshot()->GetSubstring(three), u"three");

    auto& history = document->UndoHistory();
    // One step is the typing, the other holds both reloads, as nothing was changed between them. A
    // single Undo therefore leads back to the text before the first reload.
    ASSERT_EQ(history.UndoStack().Count(), 2);
    history.Undo();
    EXPECT_EQ(TextOf(*document), u"// one\ntwo\nthree\n");
    EXPECT_TRUE(document->IsModified());
    history.Redo();
    EXPECT_EQ(TextOf(*document), u"zero\n// one\n2\nthree\nfour\n");
    EXPECT_FALSE(document->IsModified());
    // What is typed between two readings is a step of its own, and a text that is in the file already is saved.
    document->InsertText(TextChangeTypes::Typing, 0, u"x");
    document->ReloadText(document->CurrentSnapshot()->TextData());
    EXPECT_FALSE(document->IsModified());
    document->ReloadText(StringTree(u"y"));
    // The four steps are the first typing, the two joined reloads, the typed x and the reload to
    // y. Reloading the same text cleared the modified flag but added no step.
    EXPECT_EQ(history.UndoStack().Count(), 4);
}

/// Whoever undoes only to look back must not lose the rest when another program writes the file meanwhile.
TEST(ReloadingTest, LeavesWhatWasUndoneWithinReach) {
    auto document = DocumentOf(u"one\ntwo\n");
    document->InsertText(TextChangeTypes::Typing, 0, u"// ");
    document->InsertText(TextChangeTypes::Paste, 7, u"and ");
    auto& history = document->UndoHistory();
    history.Undo();
    history.Undo();
    // Both typed steps are undone at this point, so the reloads meet steps that wait to be redone
    // and must not discard them.
    document->ReloadText(StringTree(u"zero\none\ntwo\n"));
    document->ReloadText(StringTree(u"zero\none\nthree\n"));
    EXPECT_FALSE(document->IsModified());
    // Redo leaves the reloaded text and returns to the undone steps, so "zero" is absent from both
    // texts. They differ from what was read last, hence modified.
    for (const char16_t* text : {u"// one\ntwo\n", u"// one\nand two\n"}) {
        EXPECT_TRUE(history.Redo());
        EXPECT_EQ(TextOf(*document), text);
        EXPECT_TRUE(document->IsModified());
        EXPECT_TRUE(history.HasLeftReading());
    }
    EXPECT_EQ(history.GetChangeTypeForLineRange(0, 0), SavePointChangeType::UnsavedChanges);
    history.Undo();
    history.Undo();
    EXPECT_EQ(TextOf(*document), u"zero\none\nthree\n");
    EXPECT_FALSE(document->IsModified());
    EXPECT_FALSE(history.HasLeftReading());
    // One more Undo goes behind both reloads at once, to the text from before them.
    history.Undo();
    EXPECT_EQ(TextOf(*document), u"one\ntwo\n");
    EXPECT_TRUE(history.HasLeftReading());
    // Declaring the present text unmodified makes it the new reference, so the reading no longer
    // counts as left.
    document->SetIsModified(false);
    EXPECT_FALSE(history.HasLeftReading());
}

}  // namespace
}  // namespace veltramond::text
